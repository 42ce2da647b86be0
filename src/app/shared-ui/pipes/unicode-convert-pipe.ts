import { Pipe, PipeTransform } from '@angular/core';

const threeBytes = /[\u00e0-\u00ef][\u0080-\u00bf]{2}/g;
const twoBytes = /[\u00c0-\u00df][\u0080-\u00bf]/g;

/** Restores letters of which a server has sent every UTF-8 byte as a character of its own. */
export function unicodeConvert(text: string | null | undefined): string {
  const bits = (run: string, at: number, mask: number) => run.charCodeAt(at) & mask;
  return (text ?? '')
    .replace(threeBytes, (run) =>
      String.fromCharCode(
        (bits(run, 0, 0x0f) << 12) | (bits(run, 1, 0x3f) << 6) | bits(run, 2, 0x3f),
      ),
    )
    .replace(twoBytes, (run) =>
      String.fromCharCode((bits(run, 0, 0x1f) << 6) | bits(run, 1, 0x3f)),
    );
}

@Pipe({ name: 'unicodeConvert' })
export class UnicodeConvertPipe implements PipeTransform {
  transform(text: string | null | undefined): string {
    return unicodeConvert(text);
  }
}
