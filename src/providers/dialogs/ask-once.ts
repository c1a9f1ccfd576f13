/** Keeps quick second taps from opening the same question twice, one on top of the other. */
export class AskOnce {
  private readonly open = new Map<string, Promise<unknown>>();

  /** If the question is open already, it isn't shown again: gives null once the first call has its answer. */
  async ask<T>(question: string, show: () => Promise<T | null>): Promise<T | null> {
    const earlier = this.open.get(question);
    if (earlier) {
      await earlier.catch(() => undefined);
      return null;
    }
    const answer = show();
    this.open.set(question, answer);
    try {
      return await answer;
    } finally {
      this.open.delete(question);
    }
  }
}
