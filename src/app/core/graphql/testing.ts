/**
 * Expands a table of GraphQL documents into name and text pairs, so that each form can be examined
 * on its own. A plain string gives one pair; a function is called once for every combination of
 * its boolean settings.
 */
type Table = Readonly<Record<string, string | ((...settings: boolean[]) => string)>>;

/** Every form of every document: those that settings change, under each combination. */
export function formsOf(table: Table): [name: string, text: string][] {
  return Object.entries(table).flatMap(([key, document]): [string, string][] => {
    if (typeof document === 'string') {
      return [[key, document]];
    }
    // Each bit of the counter is one setting, lowest bit first. Two settings give four forms, and
    // counter 1 gives `[true, false]`. `document.length` leaves out parameters with defaults, so
    // those would not be varied.
    const combinations = Array.from({ length: 2 ** document.length }, (_, bits) =>
      Array.from({ length: document.length }, (_, place) => Boolean(bits & (1 << place))),
    );
    return combinations.map((settings) => [`${key}(${settings})`, document(...settings)]);
  });
}
