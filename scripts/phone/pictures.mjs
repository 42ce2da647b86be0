import { readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { root } from '../run.mjs';

const logo = readFileSync(resolve(root, 'src/assets/icon/vorabel.svg'), 'utf8');

export const brandColour = logo.match(/<rect[^>]* fill="(#\w+)"/)[1];

/**
 * The logo's mark in the middle of a PNG.
 * @param share how much of the shorter side the logo takes
 * @param ground 'square', 'round' or 'none'
 */
export async function drawLogo(width, height, { share = 1, ground = 'square' } = {}) {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  context.fillStyle = brandColour;
  if (ground === 'square') context.fillRect(0, 0, width, height);
  if (ground === 'round') {
    context.arc(width / 2, height / 2, width / 2, 0, 2 * Math.PI);
    context.fill();
  }
  const side = Math.round(Math.min(width, height) * share);
  const mark = logo
    .replace(/<rect[^>]*>/, '')
    .replace('<svg', `<svg width="${side}" height="${side}"`);
  context.drawImage(await loadImage(Buffer.from(mark)), (width - side) / 2, (height - side) / 2);
  return canvas.encode('png');
}

/** Draws over the template's own icons and splash screens, each at the size that it has. */
export async function redrawPictures(folder, name, look) {
  const drawn = {};
  for (const path of readdirSync(folder, { recursive: true }).filter((path) => name.test(path))) {
    const file = join(folder, path);
    const { width, height } = await loadImage(file);
    writeFileSync(file, (drawn[[width, height]] ??= await drawLogo(width, height, look)));
  }
}
