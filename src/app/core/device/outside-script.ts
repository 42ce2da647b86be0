/**
 * Brings the script of an outside service into the page. One that does not come, perhaps for want of
 * a network, leaves nothing behind and can be asked for again.
 */
export function loadOutsideScript(document: Document, address: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.src = address;
    script.async = true;
    script.onload = () => resolve();
    script.onerror = () => {
      script.remove();
      reject(new Error('The script did not load.'));
    };
    document.head.append(script);
  });
}
