import { Pipe, PipeTransform } from '@angular/core';

/** Sorts texts, or records by a field, whatever their case. Without an order nothing is sorted. */
@Pipe({ name: 'orderBy' })
export class OrderByPipe implements PipeTransform {
  transform<List extends readonly unknown[] | null | undefined>(
    list: List,
    order: 'asc' | 'desc' | '' = '',
    field = '',
  ): List {
    if (!list || list.length < 2 || !order) return list;
    const keyOf = (item: unknown) =>
      String(field ? (item as Record<string, unknown>)[field] : item).toLowerCase();
    const direction = order === 'asc' ? 1 : -1;
    const sorted: unknown = [...list].sort((a, b) => direction * keyOf(a).localeCompare(keyOf(b)));
    return sorted as List;
  }
}
