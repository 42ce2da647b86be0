export type JsonAnswer = Pick<Response, 'ok' | 'json'>;

/**
 * The answer to a request that the start page has made ahead of the app
 * (`scripts/early-requests.mjs`). Each serves once: whoever asks again wants a fresh one.
 */
export function takeEarlyAnswer(name: string): Promise<JsonAnswer> | undefined {
  const { earlyAnswers = {} } = globalThis as {
    earlyAnswers?: Record<string, Promise<JsonAnswer> | undefined>;
  };
  const answer = earlyAnswers[name];
  delete earlyAnswers[name];
  return answer;
}
