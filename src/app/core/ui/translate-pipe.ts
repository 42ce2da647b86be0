/*
 * Lets templates look up texts through `TextService`.
 */
import { Pipe, PipeTransform, inject } from '@angular/core';
import { TextParams, TextService } from './text-service';

/**
 * Pure by default, so texts loaded later don't refresh a key already shown.
 */
@Pipe({ name: 'translate' })
export class TranslatePipe implements PipeTransform {
  private readonly texts = inject(TextService);

  transform(key: string | null | undefined, params?: TextParams): string {
    return this.texts.translate(key, params);
  }
}
