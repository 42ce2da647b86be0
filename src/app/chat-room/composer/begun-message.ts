import { type WritableSignal, linkedSignal } from '@angular/core';

/**
 * Whether a message was begun, also while its writer has emptied the box to begin anew. It ends when the
 * message was sent or an empty box was left: the composer says so.
 */
export function begunMessage(hasContent: () => boolean): WritableSignal<boolean> {
  return linkedSignal<boolean, boolean>({
    source: hasContent,
    computation: (isFilled, before) => isFilled || !!before?.value,
  });
}
