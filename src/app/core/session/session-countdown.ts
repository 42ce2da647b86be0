import { areaToken } from '../areas/lazy-area';

/** The question whether an idle session shall go on; false signs out, no answer changes nothing. */
export interface OpenCountdown {
  present(): Promise<void>;
  dismiss(): Promise<boolean>;
  onDidDismiss(): Promise<{ data?: boolean }>;
}

export interface SessionCountdown {
  create(): Promise<OpenCountdown>;
}

/** Loads what asks the question; nothing of it is needed before somebody has been idle for minutes. */
export const SESSION_COUNTDOWN = areaToken<SessionCountdown>('session countdown');
