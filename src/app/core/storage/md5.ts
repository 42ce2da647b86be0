/**
 * Turns bytes into a 16-byte digest: `md5` pads a copy to whole 64-byte blocks, and `mix` folds
 * them one after another into four state words, with these tables as its constants.
 */
const shifts = [
  [7, 12, 17, 22],
  [5, 9, 14, 20],
  [4, 11, 16, 23],
  [6, 10, 15, 21],
];
const sines = Array.from({ length: 64 }, (_, step) => (Math.abs(Math.sin(step + 1)) * 2 ** 32) | 0);

/** MD5 after RFC 1321, which web crypto leaves out. Good for reading old formats, not for secrets. */
export function md5(bytes: Uint8Array): Uint8Array {
  // At least 9 bytes are added, for the 0x80 mark and the 8-byte bit count: 55 bytes fill one
  // block of 64, while 56 need 128.
  const length = bytes.length + 9 + ((119 - (bytes.length % 64)) % 64);
  const padded = new Uint8Array(length);
  padded.set(bytes);
  padded[bytes.length] = 0x80;
  const words = new DataView(padded.buffer);
  words.setBigUint64(length - 8, BigInt(bytes.length) * 8n, true);

  const state = new Int32Array([0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476]);
  for (let block = 0; block < length; block += 64) mix(state, words, block);
  return new Uint8Array(state.buffer);
}

function mix(state: Int32Array, words: DataView, block: number): void {
  let [a, b, c, d] = state;
  for (let step = 0; step < 64; step++) {
    const round = step >> 4;
    const [bits, word] = [
      () => [(b & c) | (~b & d), step],
      () => [(d & b) | (~d & c), 5 * step + 1],
      () => [b ^ c ^ d, 3 * step + 5],
      () => [c ^ (b | ~d), 7 * step],
    ][round]();
    const sum = (a + bits + sines[step] + words.getInt32(block + (word % 16) * 4, true)) | 0;
    const shift = shifts[round][step % 4];
    [a, d, c, b] = [d, c, b, (b + ((sum << shift) | (sum >>> (32 - shift)))) | 0];
  }
  // Adds to the state of the blocks before; the Int32Array wraps sums that overflow.
  [a, b, c, d].forEach((value, index) => (state[index] += value));
}
