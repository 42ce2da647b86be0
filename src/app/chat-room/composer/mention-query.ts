import { CharCode } from '../../core/constants/enumerations';

const beforeMention: readonly number[] = [CharCode.SPACE, CharCode.NBSP, CharCode.NO_BREAK];

/** The name that is being typed behind an "@", and where that "@" stands. */
export function mentionQuery(
  textBeforeCaret: string,
): { start: number; query: string } | undefined {
  const start = textBeforeCaret.lastIndexOf('@');
  // Within a word it is part of an e-mail address.
  if (start < 0 || (start > 0 && !beforeMention.includes(textBeforeCaret.charCodeAt(start - 1)))) {
    return undefined;
  }
  // Browsers write a space at the end of the box as a no-break space.
  return { start, query: textBeforeCaret.slice(start + 1).replaceAll('\u00a0', ' ') };
}

export function membersNamed<Member extends { displayName: string }>(
  members: readonly Member[],
  query: string,
): Member[] {
  const wanted = query.toLowerCase();
  return members.filter(({ displayName }) => displayName.toLowerCase().includes(wanted));
}
