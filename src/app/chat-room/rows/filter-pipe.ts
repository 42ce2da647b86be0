import { Pipe, PipeTransform } from '@angular/core';

/** The entries whose field has the value, texts whatever their case. Without a value, all of them. */
@Pipe({ name: 'filter' })
export class FilterPipe implements PipeTransform {
  transform<Entry extends object>(
    list: readonly Entry[] | null | undefined,
    value: unknown,
    field = 'displayName',
  ): readonly Entry[] {
    if (!list || !value) return list ?? [];
    return list.filter((entry) => {
      const own = (entry as Record<string, unknown>)[field];
      return typeof own === 'string'
        ? own.toLowerCase() === String(value).toLowerCase()
        : own === value;
    });
  }
}
