/** Enough Spanish and English to see that translation works. */
// prettier-ignore
const words: [spanish: string, english: string][] = [
  ['hola', 'hello'], ['gracias', 'thanks'], ['sí', 'yes'], ['por favor', 'please'],
  ['buenos días', 'good morning'], ['mi', 'my'], ['su', 'your'], ['la', 'the'], ['el', 'the'],
  ['y', 'and'], ['está', 'is'], ['necesito', 'I need'], ['tengo', 'I have'], ['ayuda', 'help'],
  ['bomba', 'pump'], ['pita', 'beeps'], ['dolor', 'pain'], ['fiebre', 'fever'],
  ['enfermera', 'nurse'], ['medicina', 'medicine'], ['entrega', 'delivery'], ['visita', 'visit'],
  ['hoy', 'today'], ['mañana', 'tomorrow'], ['viernes', 'Friday'], ['vacía', 'empty'],
];

/**
 * Keys are in lower case because `replaceWords` looks words up that way. Where two Spanish words
 * share an English one, the later pair wins: 'the' becomes 'el'.
 */
const into = {
  en: new Map(words),
  es: new Map(words.map(([spanish, english]) => [english.toLowerCase(), spanish])),
};

/** Markup passes as it is, and so does what the list lacks. */
export function translate(markup: string, toLanguage: string) {
  const asEnglish = replaceWords(markup, into.en);
  const asSpanish = replaceWords(markup, into.es);
  // The direction that replaces more words tells the source: 'hola' scores 1 to 0 and is Spanish.
  // A tie, even at zero, counts as English.
  const detectedSourceLanguage = asEnglish.count > asSpanish.count ? 'es' : 'en';
  const translations: Record<string, string> =
    detectedSourceLanguage === 'es' ? { en: asEnglish.text } : { es: asSpanish.text };
  // A target equal to the detected language, or an unknown one, returns the markup unchanged.
  return { translatedText: translations[toLanguage] ?? markup, detectedSourceLanguage };
}

function replaceWords(markup: string, list: Map<string, string>) {
  // Tags match first and whole, so words inside them stay. The letter checks keep 'la' from
  // matching within 'hola'.
  const tagOrWord = new RegExp(
    `<[^>]*>|(?<!\\p{L})(${[...list.keys()].join('|')})(?!\\p{L})`,
    'giu',
  );
  let count = 0;
  const text = markup.replace(tagOrWord, (found, word?: string) => {
    const other = word && list.get(word.toLowerCase());
    if (!other) return found;
    count++;
    return /^\p{Lu}/u.test(found) ? other[0].toUpperCase() + other.slice(1) : other;
  });
  return { text, count };
}
