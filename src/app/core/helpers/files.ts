/** The app runs without a change-tracking wrapper around browser objects, so a plain reader does. */
function createFileReader(): FileReader {
  return new FileReader();
}

/** The whole file as an address of its own, "data:...;base64,...". */
export function readAsDataUrl(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = createFileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error ?? new Error('The file cannot be read'));
    reader.readAsDataURL(file);
  });
}

/** In lower case and without the dot; a name without one counts whole. */
export function extensionOf(name: string): string {
  return name.slice(name.lastIndexOf('.') + 1).toLowerCase();
}

/** For people: "PDF, DOC, JPG". */
export function formatNames(extensions: readonly string[]): string {
  return [...new Set(extensions.map((extension) => extension.toUpperCase()))].join(', ');
}
