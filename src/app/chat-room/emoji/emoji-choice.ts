export interface EmojiEntry {
  emoji: string;
  name: string;
}

export interface EmojiGroup {
  name: string;
  emojis: readonly EmojiEntry[];
}

const emojiRecentMaxLength = 20;

/** Groups without a match are left out. */
export function searchEmoji(groups: readonly EmojiGroup[], term: string): readonly EmojiGroup[] {
  if (!term) return groups;
  const matches = ({ name }: EmojiEntry) => name.toLowerCase().includes(term.toLowerCase());
  return groups
    .map(({ name, emojis }) => ({ name, emojis: emojis.filter(matches) }))
    .filter(({ emojis }) => emojis.length > 0);
}

/** The recent ones after a choice, the latest first. */
export function withRecent(recent: readonly EmojiEntry[], { emoji, name }: EmojiEntry) {
  const others = recent.filter((one) => one.emoji !== emoji);
  return [{ emoji, name }, ...others].slice(0, emojiRecentMaxLength);
}
