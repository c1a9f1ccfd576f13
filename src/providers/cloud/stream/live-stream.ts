import type { CloudId } from '../../global-vars/fields/cloud';
import type { ProjectRecord } from '../../global-vars/records';
import type { CloudTransport } from '../transport';

/** The service's record of a stream, as it came. */
export interface StreamDetails {
  id?: CloudId;
  /** Opens the stream to whoever has it. */
  s_share_key?: string;
  s_status?: string;
  n_status?: number;
  zv_stream_members?: unknown[];
}

/** ms from the start of one step to the start of the next. */
const PACE = 2000;
/** Closed by the service, since nobody has watched. */
const CLOSED = 90;
const TAKES_DATA: readonly (string | undefined)[] = ['Ready to Start', 'Active'];

/**
 * Shows somebody elsewhere the running measurement: sends it and asks for the stream's state in turn, until the user or
 * the service ends it.
 */
export class LiveStream {
  /** The user wants a link that he can pass on. */
  stream_b_share = false;
  stream_b_streaming = false;
  stream_o_stream_details?: StreamDetails;
  /** Steps of an earlier stream do nothing. */
  private run = 0;
  /** Whose measurement is shown. */
  private shown: readonly unknown[] = [];

  constructor(
    private readonly cloud: CloudTransport,
    private readonly project: () => ProjectRecord | undefined,
    private readonly payload: () => string,
    /** The active project, the user and, in the quick tests, the customer: the stream ends when one of them changes. */
    private readonly key: () => readonly unknown[] = () => [],
    /** Title and text of the reason why the user's company may not show this project. */
    private readonly reason: () => Promise<readonly [string, string] | undefined> = async () => undefined,
  ) {}

  async streamStart(): Promise<true> {
    const run = ++this.run;
    this.shown = this.key();
    const reason = await this.reason();
    if (reason) {
      this.cloud.alertOther(...reason);
      return true;
    }
    const details = (await this.cloud.apiCallPOST('/api/dt/streams', {
      f_share_key: this.stream_b_share ? 1 : 0,
      zv_project_id: this.project()?.cloud_id ?? undefined,
    })) as StreamDetails;
    if (!details.id) throw new Error('The cloud gave no id');
    if (run !== this.run) return true;
    this.stream_o_stream_details = details;
    this.stream_b_streaming = true;
    void this.streamShareData(run);
    return true;
  }

  async streamStop(): Promise<true> {
    const { id } = this.stream_o_stream_details ?? {};
    this.run++;
    this.stream_b_streaming = false;
    this.stream_o_stream_details = {};
    await this.cloud.apiCallPOST(`/api/dt/streams/${id}/members/update`, { f_stop: 1 });
    return true;
  }

  /** Takes one step, and starts the next one after it. */
  private async streamShareData(run: number): Promise<void> {
    const runs = () => this.stream_b_streaming && run === this.run;
    const details = this.stream_o_stream_details;
    if (!runs() || !details) return;
    if (details.n_status === CLOSED) return this.end('Stream Closed', 'No Activity');
    const started = performance.now();
    try {
      // Another site may have been chosen since.
      const reason = await this.reason();
      if (!runs()) return;
      // Who watches this customer's system must not see the next customer's.
      if (this.key().some((part, index) => part !== this.shown[index]))
        return this.leave('Stream Closed', 'The stream has ended with its project.');
      if (reason) return this.leave(...reason);
      if (TAKES_DATA.includes(details.s_status)) await this.push(details);
      else await this.poll(details);
    } catch {
      return runs() ? this.end('Stream has closed', '') : undefined;
    }
    const wait = Math.max(0, PACE - (performance.now() - started));
    if (runs()) setTimeout(() => void this.streamShareData(run), wait);
  }

  private leave(title: string, text: string): void {
    this.streamStop().catch((error: unknown) => console.warn('Stopping a stream:', String(error)));
    this.cloud.alertOther(title, text);
  }

  private end(title: string, text: string): void {
    this.stream_b_streaming = false;
    this.cloud.alertOther(title, text);
  }

  private async poll(details: StreamDetails): Promise<void> {
    const reply = (await this.cloud.apiCallGET(`/api/dt/streams/${details.id}`)) as StreamDetails;
    const { s_status, n_status, zv_stream_members } = reply;
    Object.assign(details, { s_status, n_status, zv_stream_members });
  }

  /** The service says after each piece whether it takes another. */
  private async push(details: StreamDetails): Promise<void> {
    details.s_status = 'Live Stream in Progress';
    await this.cloud.apiCallPOST(`/api/dt/streams/${details.id}/data`, { data: this.payload() });
  }
}
