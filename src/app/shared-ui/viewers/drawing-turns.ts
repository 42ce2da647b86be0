/** Work on one page of a document, and the element that shows where the page is. */
interface Turn {
  readonly host: Element;
  readonly draw: () => Promise<void>;
}

/**
 * Pages are drawn one at a time, from the middle of the screen outwards. Side by side, a slow phone
 * would show none of them before it has drawn them all.
 */
export class DrawingTurns {
  private readonly waiting = new Set<Turn>();
  private isDrawing = false;

  /** The work is left out when its page has gone away before its turn. */
  add(turn: Turn, away: AbortSignal): void {
    this.waiting.add(turn);
    away.addEventListener('abort', () => this.waiting.delete(turn));
    if (!this.isDrawing) void this.drawAll();
  }

  private async drawAll(): Promise<void> {
    this.isDrawing = true;
    for (let next = await this.choose(); next; next = await this.choose()) {
      this.waiting.delete(next);
      // A page with a fault stays as far as it came.
      await next.draw().catch(() => undefined);
    }
    this.isDrawing = false;
  }

  private async choose(): Promise<Turn | undefined> {
    // After a scroll, the browser tells one page after the other that it has come or gone, all in
    // one task. The first to hear of it need not be on the screen.
    await new Promise((resolve) => setTimeout(resolve));
    const [first, ...others] = this.waiting;
    return first && others.reduce((a, b) => (fromMiddle(b) < fromMiddle(a) ? b : a), first);
  }
}

function fromMiddle({ host }: Turn): number {
  const { top, bottom } = host.getBoundingClientRect();
  return Math.abs(top + bottom - innerHeight);
}
