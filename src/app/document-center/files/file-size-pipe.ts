/*
 * Writes a byte count in the largest unit that keeps it at 1 or more, up to PB.
 */
import { Pipe, PipeTransform } from '@angular/core';

const units = ['bytes', 'KB', 'MB', 'GB', 'TB', 'PB'] as const;
type Decimals = Record<(typeof units)[number], number>;
const defaultDecimals: Decimals = { bytes: 0, KB: 0, MB: 1, GB: 1, TB: 2, PB: 2 };

@Pipe({ name: 'fileSize' })
export class FileSizePipe implements PipeTransform {
  transform(
    bytes: number | string | null = 0,
    decimals: number | Decimals = defaultDecimals,
  ): string {
    let size = Number(bytes);
    // Both checks are needed: `Number(null)` is 0, which only `parseFloat` rejects, while
    // `Infinity` passes `parseFloat` and fails `isFinite`.
    if (Number.isNaN(parseFloat(String(bytes))) || !Number.isFinite(size)) return '?';
    let step = 0;
    for (; size >= 1024 && step < units.length - 1; step++) size /= 1024;
    const unit = units[step];
    return `${size.toFixed(typeof decimals === 'number' ? decimals : decimals[unit])} ${unit}`;
  }
}
