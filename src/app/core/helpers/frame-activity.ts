/** For how long browsers remember a key or a tap. */
export const activityMemoryMs = 5000;

export function isFocusInFrame({ activeElement }: Document): boolean {
  return activeElement?.localName === 'iframe';
}

/**
 * Whether the user has just typed or tapped in a frame. A frame keeps its events to itself, but what
 * is done in it, of whatever origin, also activates the page around it.
 */
export function isActiveInFrame(document: Document): boolean {
  return isFocusInFrame(document) && !!document.defaultView?.navigator.userActivation?.isActive;
}
