const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/** Makes a value stand for itself in markup: as text, or as an attribute in either kind of quotes. */
export function escapeHtml(value: string | number | null | undefined): string {
  return String(value ?? '').replace(/[&<>"']/g, (character) => ENTITIES[character]);
}

/** Without a tag or an entity, markup is its own text, and there is nothing to clean or parse. */
export function hasMarkup(text: string): boolean {
  return /[<&]/.test(text);
}
