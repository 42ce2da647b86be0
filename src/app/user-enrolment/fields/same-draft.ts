/** Whether two drafts of one form hold the same values. */
export function isSameDraft<Draft extends object>(one: Draft, other: Draft): boolean {
  return JSON.stringify(one) === JSON.stringify(other);
}
