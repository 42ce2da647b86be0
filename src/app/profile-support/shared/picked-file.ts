/** The picked file. The input is emptied, or picking the same file again would go unnoticed. */
export function takePickedFile(input: HTMLInputElement): File | undefined {
  const file = input.files?.[0];
  input.value = '';
  return file;
}
