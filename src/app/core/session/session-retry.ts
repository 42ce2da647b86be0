const storeKey = 'retriesSession';

/** Only a new start takes a session up. */
export function retrySession(): void {
  sessionStorage.setItem(storeKey, 'true');
  location.reload();
}

/** Whether the user has asked for this start, as the last one found no server in time. */
export function takeSessionRetry(): boolean {
  const isRetry = sessionStorage.getItem(storeKey) !== null;
  sessionStorage.removeItem(storeKey);
  return isRetry;
}
