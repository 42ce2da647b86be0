/**
 * Keeps a toast that stays above the buttons at the foot of the page, which grow with the text. Pages
 * that are hidden below this one take no room.
 */
export function keepAboveFoot(toast: HTMLIonToastElement): void {
  const bars = [
    ...toast.ownerDocument.querySelectorAll<HTMLElement>('app-action-button, app-footer'),
  ];
  const watch = new ResizeObserver(() => {
    const height = bars.reduce((sum, { offsetHeight }) => sum + offsetHeight, 0);
    toast.style.setProperty('--page-foot', `${height}px`);
  });
  bars.forEach((bar) => watch.observe(bar));
  void toast.onDidDismiss().then(() => watch.disconnect());
}
