import { readFileSync, readdirSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';
import { MPEGDecoder } from 'mpg123-decoder';
import { root } from '../run.mjs';

const folder = resolve(root, 'src/assets/audio');

/** Notifications sound while the app is closed, so the phone needs the tones outside the web view. */
export const tones = readdirSync(folder).map((file) => ({
  name: basename(file, '.mp3'),
  file: join(folder, file),
}));

/** The phone's own player plays these, and finds them by their bare file names. */
export const callTones = tones.filter(({ name }) =>
  ['videocall', 'calltone', 'busy', 'nouser'].includes(name),
);

/** iOS plays no MP3 for a notification. This is the tone as 16-bit mono PCM in a Core Audio file. */
export async function toCaf(file) {
  const decoder = new MPEGDecoder();
  await decoder.ready;
  const { channelData, sampleRate } = decoder.decode(readFileSync(file));
  decoder.free();

  const description = Buffer.alloc(32);
  description.writeDoubleBE(sampleRate);
  description.write('lpcm', 8);
  // Flags (whole numbers, big-endian), bytes and frames a packet, channels, bits a channel.
  [0, 2, 1, 1, 16].forEach((value, index) => description.writeUInt32BE(value, 12 + 4 * index));

  // The samples follow an edit count of 0.
  const data = Buffer.alloc(4 + 2 * channelData[0].length);
  channelData[0].forEach((sample, index) =>
    data.writeInt16BE(Math.round(Math.max(-1, Math.min(1, sample)) * 0x7fff), 4 + 2 * index),
  );

  return Buffer.concat([
    Buffer.from('caff\0\x01\0\0'),
    chunk('desc', description),
    chunk('data', data),
  ]);
}

function chunk(type, content) {
  const head = Buffer.alloc(12);
  head.write(type);
  head.writeBigInt64BE(BigInt(content.length), 4);
  return Buffer.concat([head, content]);
}
