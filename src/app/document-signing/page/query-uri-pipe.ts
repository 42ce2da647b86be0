import { Pipe, PipeTransform } from '@angular/core';

/** Fetches a picture past every cache: a page's image changes whenever something is stamped. */
@Pipe({ name: 'queryURI' })
export class QueryUriPipe implements PipeTransform {
  /** @param opening tells apart the same page that is opened twice in a second */
  transform(url: string, opening = 1): string {
    const seconds = Math.floor(Date.now() / 1000);
    return `${url}?${seconds}${opening > 1 ? `-${opening}` : ''}`;
  }
}
