import { LocationChangeListener } from '@angular/common';
import { Injectable } from '@angular/core';
import { generateUniqueId } from '../helpers/ids';
import { GuardedHistory } from './guarded-history';

/** In the session store, which every end of a session empties. */
const stampKey = 'historyStamp';

/**
 * The browser keeps what one page handed to the next in its history, which no app can empty. So each
 * entry is stamped, and the next user's Back button finds those of an earlier session without state.
 */
@Injectable()
export class SessionHistory extends GuardedHistory {
  override pushState(state: unknown, title: string, url: string, query: string): void {
    const isNewSession = !hasStamp();
    super.pushState(stamped(state), title, url, query);
    if (isNewSession) this.beginAtShownPage();
  }

  override replaceState(state: unknown, title: string, url: string, query: string): void {
    super.replaceState(stamped(state), title, url, query);
  }

  override getState(): unknown {
    return ownState(super.getState());
  }

  override onPopState(listener: LocationChangeListener): void {
    super.onPopState(({ type, state, hasUAVisualTransition }) =>
      listener({ type, state: ownState(state), hasUAVisualTransition }),
    );
  }
}

const hasStamp = () => sessionStorage.getItem(stampKey) !== null;

function stamped(state: unknown): unknown {
  if (!state) return state;
  const stamp = sessionStorage.getItem(stampKey) ?? generateUniqueId();
  sessionStorage.setItem(stampKey, stamp);
  return { ...state, [stampKey]: stamp };
}

function ownState(entry: unknown): unknown {
  if (!entry) return entry;
  const { [stampKey]: stamp, ...state } = entry as Record<string, unknown>;
  if (!stamp || stamp === sessionStorage.getItem(stampKey)) return state;
  // By its number the outlet tells a step back from a step forward.
  return { navigationId: state['navigationId'] };
}
