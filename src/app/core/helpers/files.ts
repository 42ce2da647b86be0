/** The app runs without a change-tracking wrapper around browser objects, so a plain reader does. */
export function createFileReader(): FileReader {
  return new FileReader();
}
