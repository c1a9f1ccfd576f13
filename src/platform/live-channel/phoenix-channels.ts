import type { Enter } from '../capacitor/events';
import type { LiveChannel, LiveChannelRequest, LiveChannels } from './live-channel';

/** ms that a server may take to say good-bye. */
const FAREWELL = 3000;

/** The client library loads with the first channel. */
export class PhoenixChannels implements LiveChannels {
  constructor(private readonly enter: Enter) {}

  async join({ address, topic, params, event, heard, noted }: LiveChannelRequest): Promise<LiveChannel> {
    const { Socket } = await import('phoenix');
    const socket = new Socket(address);
    socket.connect();
    const channel = socket.channel(topic, params);
    const note = (what: Parameters<typeof noted>[0]) => () => this.enter(() => noted(what));
    channel.on(event, (payload: unknown) => this.enter(() => heard(payload)));
    channel.onClose(note('closed'));
    channel.onError(note('failed'));
    channel.join().receive('ok', note('joined')).receive('error', note('refused')).receive('timeout', note('late'));
    return {
      leave: () =>
        new Promise((resolve) => {
          channel.leave();
          // A connection that is gone already never reports its end.
          const timer = setTimeout(resolve, FAREWELL);
          socket.disconnect(() => {
            clearTimeout(timer);
            resolve();
          });
        }),
    };
  }
}
