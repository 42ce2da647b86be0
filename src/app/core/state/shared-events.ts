/**
 * Describes what the shared service holds as counts in its signals or announces through its
 * subjects, so that senders and listeners agree on one shape.
 */
export interface FormCounts {
  pending: number;
  completed: number;
  archived: number;
  draft: number;
}

export interface DocumentCounts {
  totalPendingCount: number;
  totalSignedCount: number;
  totalArchiveCount: number;
}

export interface MessageFormCountChange {
  /** Which counts were fetched, e.g. "messages,forms". */
  countType: string;
  isPolling: boolean;
}

/**
 * The members share no tag: rule out null and text first, because the `in` operator throws on
 * both.
 */
export type MessageListChange =
  | null
  | string
  | { chatRoomId: number }
  | { refresh: true; source: string }
  | {
      message?: unknown;
      incrementCount: number;
      chatThreadType?: string;
      removeThread?: boolean;
    };

/**
 * Test for `refetch` to tell the two apart: the first form carries no lists.
 */
export type ChatMembersChange =
  | { refetch: true }
  | { users: unknown[]; roleParticipants: unknown[]; chatParticipants: unknown[] };

/** What an address that opened the app, or a sign-in browser, brought back. */
export interface SsoReturn {
  code: string;
  scheme: string;
  url: string;
  email?: string;
  state?: string;
}

export interface AppLessHomeNext {
  type: 'form' | 'FORM' | 'document' | 'DOCUMENT';
  id: number | string;
  message?: string;
  status?: string;
}
