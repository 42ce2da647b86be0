/** Plays until it is over, or is ended. */
export async function playSound(
  context: AudioContext,
  address: string,
  loops: boolean,
  ending: AbortSignal,
): Promise<void> {
  const answer = await fetch(address, { signal: ending });
  const buffer = await context.decodeAudioData(await answer.arrayBuffer());
  if (ending.aborted) return;
  const source = new AudioBufferSourceNode(context, { buffer, loop: loops });
  source.connect(context.destination);
  source.start();
  await new Promise<void>((end) => {
    ending.addEventListener('abort', () => end());
    // Not when it has sounded: on a page that nobody has touched yet, it waits, and would then tell of
    // something long past.
    if (!loops) setTimeout(end, buffer.duration * 1000 + 1000);
  });
  source.stop();
}
