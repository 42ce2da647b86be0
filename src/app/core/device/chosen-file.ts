/** What the user chose in a dialog of the phone, or nothing when she closed it. */
export async function unlessCancelled<T>(choice: Promise<T>): Promise<T | undefined> {
  try {
    return await choice;
  } catch (error) {
    if (/cancel/i.test(String(error))) return undefined;
    throw error;
  }
}

/** Reads a file of the phone through the web view, which spares the bridge its bytes as text. */
export async function readPhoneFile(webPath: string | undefined): Promise<Blob> {
  if (!webPath) throw new Error('The phone did not say where the file is.');
  const answer = await fetch(webPath);
  // iOS gives media files no status at all.
  if (answer.status >= 400) throw new Error('The file cannot be read.');
  return answer.blob();
}
