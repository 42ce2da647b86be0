/** How many stay at the moment: the next one may come before the last has gone. */
let count = 0;

/**
 * Keeps a toast that stays above the buttons at the foot of the page, which grow with the text. Pages
 * that are hidden below this one take no room. While there is one, their ends can be scrolled above it.
 */
export function keepAboveFoot(toast: HTMLIonToastElement): void {
  const { ownerDocument: document } = toast;
  const bars = [...document.querySelectorAll<HTMLElement>('app-action-button, app-footer')];
  const markPages = () => document.body.classList.toggle('has-lasting-toast', count > 0);
  const watch = new ResizeObserver(() => {
    // At a desk the action button stands within the footer.
    const stacked = bars.filter((bar) => getComputedStyle(bar).position !== 'absolute');
    const height = stacked.reduce((sum, { offsetHeight }) => sum + offsetHeight, 0);
    toast.style.setProperty('--page-foot', `${height}px`);
  });
  bars.forEach((bar) => watch.observe(bar));
  count++;
  markPages();
  void toast.onDidDismiss().then(() => {
    watch.disconnect();
    count--;
    markPages();
  });
}
