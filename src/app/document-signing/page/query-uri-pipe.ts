import { Pipe, PipeTransform } from '@angular/core';

/** Fetches a picture past every cache: a page's image changes whenever something is stamped. */
@Pipe({ name: 'queryURI' })
export class QueryUriPipe implements PipeTransform {
  transform(url: string): string {
    return `${url}?${Math.floor(Date.now() / 1000)}`;
  }
}
