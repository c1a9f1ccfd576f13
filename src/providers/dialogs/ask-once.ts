/** Keeps quick second taps from opening the same question twice, one on top of the other. */
export class AskOnce {
  private readonly open = new Map<string, Promise<unknown>>();

  /** Whoever asks again while a question is open gets no answer, as soon as the first has one. */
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
