import { decodePercent } from './decode-percent';

describe('decodePercent', () => {
  it.each([
    ['%3Cp%3E24%20%u2019til%20No%EBl%3C/p%3E', '<p>24 ’til Noël</p>'],
    // Half of it looks encoded, the rest is a price.
    ['50% off%, 100%zz %u20', '50% off%, 100%zz %u20'],
  ])('reads %s', (text, expected) => expect(decodePercent(text)).toBe(expected));
});
