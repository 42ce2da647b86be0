/** The page as a document in which nothing runs or loads. */
export function parsePage(markup: string): Document {
  return new DOMParser().parseFromString(markup, 'text/html');
}

export function markupOf({ doctype, documentElement }: Document): string {
  return (
    (doctype ? new XMLSerializer().serializeToString(doctype) : '') + documentElement.outerHTML
  );
}
