/** Puts a file into the browser's downloads. */
export function downloadInBrowser(file: Blob, name: string): void {
  const address = URL.createObjectURL(file);
  const link = Object.assign(document.createElement('a'), { href: address, download: name });
  link.hidden = true;
  document.body.append(link);
  link.click();
  link.remove();
  // Browsers may start to read only after the click, and keep the bytes until then.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
