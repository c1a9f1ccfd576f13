import type { CloudList, CloudReply } from '../../../providers/cloud/transport';

/**
 * Rows of the cloud as they are loaded: a search or a first page replaces them, a further page is appended. An answer
 * that a newer question has overtaken is dropped.
 */
export class CloudRows<Row> {
  /** None until the first answer. */
  rows?: Row[];
  currentPage = 1;
  lastPage?: number;
  /** The last question got no answer: that says nothing about what the cloud has. */
  failed = false;
  private turn = 0;
  private asked = 0;

  get loading(): boolean {
    return this.asked > 0;
  }

  get hasPages(): boolean {
    return this.lastPage !== undefined;
  }

  get hasMore(): boolean {
    return this.hasPages && this.currentPage !== this.lastPage;
  }

  /** A failure leaves the rows as they were; the cloud client has spoken where there is something to say. */
  async load(ask: () => Promise<CloudReply<CloudList<Row>>>, page?: number): Promise<void> {
    const turn = page ? this.turn : ++this.turn;
    this.asked++;
    const reply = await ask().catch(() => undefined);
    this.asked--;
    if (turn === this.turn) this.failed = !reply?.data;
    // The page may have been asked for twice.
    if (reply?.data && turn === this.turn && !(page && page <= this.currentPage)) this.take(reply.data, page);
  }

  /** Forgets the rows once the list has been left, and an answer that is still on its way. */
  drop(): void {
    this.turn++;
    this.failed = false;
    this.rows = undefined;
    this.currentPage = 1;
    this.lastPage = undefined;
  }

  private take(data: CloudList<Row>, page?: number): void {
    if (Array.isArray(data)) {
      this.rows = data;
      return;
    }
    this.rows = page ? [...(this.rows ?? []), ...data.data] : data.data;
    this.currentPage = data.current_page || this.currentPage;
    this.lastPage = data.last_page || this.lastPage;
  }
}
