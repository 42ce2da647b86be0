export const draftButton = 'save_as_draft_submit_form';
export const formContainer = 'form_container';

/** A value as script text, in which nothing can end the literal. */
export function literal(value: unknown): string {
  return JSON.stringify(value);
}

/** Flags outlive their page: until the page script has reset them, they are those of the last form. */
export function readFlag(name: string): string {
  return `document.getElementById('form-header') && localStorage.getItem(${literal(name)})`;
}

export function writeFlag(name: string, value: string): string {
  return `localStorage.setItem(${literal(name)}, ${literal(value)});`;
}

/** Runs the code on `element`, unless the page has none with the id. */
export function withElement(id: string, code: string): string {
  return `{ const element = document.getElementById(${literal(id)}); if (element) { ${code} } }`;
}

export const hidePopup = ['popup-div', 'backdrop']
  .map((id) => withElement(id, `element.style.display = 'none';`))
  .join('');
