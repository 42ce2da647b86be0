const pin = 'M8 3h8M9.5 3v7L6 14.5h12L14.5 10V3M12 14.5V21';

const drawing = (path: string) =>
  `data:image/svg+xml;utf8,<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24'><path d='${path}' fill='none' stroke='currentColor' stroke-width='1.6' stroke-linecap='round' stroke-linejoin='round'/></svg>`;

/** For `addIcons`: the icon set has no push pin. */
export const pinIcons = {
  'push-pin': drawing(pin),
  'push-pin-slash': drawing(`${pin}M3.5 3.5l17 17`),
};
