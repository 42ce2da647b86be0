import { StartConstants } from '../constants/start-constants';

type Names = readonly (readonly [pattern: RegExp, name: string])[];

const devices: Names = [
  [/iPhone/, 'iPhone'],
  [/iPad/, 'iPad'],
  [/Android/, 'Android'],
];

/** Browsers name each other for compatibility, so the more special name comes first. */
const browsers: Names = [
  [/Edg(e|A|iOS)?\//, 'Edge'],
  [/OPR\//, 'Opera'],
  [/SamsungBrowser\//, 'Samsung Internet'],
  [/(Firefox|FxiOS)\//, 'Firefox'],
  [/(Chrome|CriOS)\//, 'Chrome'],
  [/Safari\//, 'Safari'],
];

/** The device that a browser's self-description names, or else the browser. */
export function deviceName(userAgent: string): string {
  const known = [...devices, ...browsers].find(([pattern]) => pattern.test(userAgent));
  return known?.[1] ?? StartConstants.unknown;
}
