import { md5 } from '../../core/storage/md5';

/** Tells links apart where they must not be kept: whoever has one can open it. */
export function digestOf(tokenOrId: string): string {
  const bytes = md5(new TextEncoder().encode(tokenOrId));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
