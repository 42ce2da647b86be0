type SwipeHandler = NonNullable<HTMLIonRouterOutletElement['swipeHandler']>;

/**
 * The kit tells both pages at the start of a swipe back that they change places, and takes nothing back
 * if the finger does: a chat would hear of no new message any more. So they hear of it at the end.
 */
export function tellOfWholeSwipes(handler: SwipeHandler, document: Document): void {
  const { onStart, onEnd } = handler;
  let swipe = new AbortController();

  handler.onStart = () => {
    swipe = new AbortController();
    const held: Event[] = [];
    // Captured, because pages keep these events to themselves.
    const options = { capture: true, signal: swipe.signal };
    for (const start of ['ionViewWillLeave', 'ionViewWillEnter']) {
      const hold = (event: Event) => {
        event.stopPropagation();
        held.push(event);
      };
      document.addEventListener(start, hold, options);
    }
    const tell = () => {
      swipe.abort();
      for (const { type, target } of held) target?.dispatchEvent(new CustomEvent(type));
    };
    document.addEventListener('ionViewDidEnter', tell, options);
    onStart();
  };
  handler.onEnd = (isDone) => {
    if (!isDone) swipe.abort();
    onEnd(isDone);
  };
}
