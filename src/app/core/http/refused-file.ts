/** What a server says in place of a file. It comes as bytes, since a file was asked for. */
export interface FileRefusal {
  status?: unknown;
  message?: string;
}

const openingBrace = 0x7b;

/** Nothing when the bytes are a file after all: no kind of document begins like a JSON record. */
export function readRefusal(body: unknown): FileRefusal | undefined {
  if (!(body instanceof ArrayBuffer) || new Uint8Array(body)[0] !== openingBrace) return undefined;
  try {
    return JSON.parse(new TextDecoder().decode(body)) as FileRefusal;
  } catch {
    return undefined;
  }
}
