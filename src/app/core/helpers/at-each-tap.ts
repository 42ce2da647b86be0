const taps = ['click', 'keydown'];

/** Browsers allow some things only at a tap or a key. Answers what ends it. */
export function atEachTap(document: Document, act: () => void): () => void {
  // Captured, because some buttons keep their taps to themselves.
  for (const tap of taps) document.addEventListener(tap, act, { capture: true });
  return () => {
    for (const tap of taps) document.removeEventListener(tap, act, { capture: true });
  };
}
