/*
 * Lets the user pick an update channel and keeps its name in the store under 'channel'.
 * askForChannel hands the picked kind to setChannelKind, which writes only if the kind changes and
 * then tells the outcome.
 */
import type { KeyValueStore } from '../../../platform/key-value-store';
import type { Dialogs } from '../../../providers/dialogs/dialogs';

const CHANNELS = {
  Development: { name: 'Development4', already: 'App Already Set To Development', done: 'App Set To Development' },
  'Internal Testing': {
    name: 'Internal',
    already: 'App Already Set To Internal Testing',
    done: 'App Set To Internal Testing',
  },
  Production: { name: 'Production3', already: 'App Already Set to Production', done: 'App Set To Production' },
};

export type ChannelKind = keyof typeof CHANNELS;

/** "Production3" and "Production4" are of one kind. */
const kindOf = (channel: string): string => channel.replace(/\d+$/, '');

/** Chooses where the app's updates come from; used from the next start. */
export async function setChannelKind(kind: ChannelKind, store: KeyValueStore, dialogs: Dialogs): Promise<void> {
  const { name, already, done } = CHANNELS[kind];
  // A stored name that differs only in its trailing digits is left as it is: Production chosen
  // over 'Production4' writes nothing.
  const same = kindOf((await store.get<string>('channel')) ?? '') === kindOf(name);
  if (!same) await store.set('channel', name);
  await dialogs.tell(same ? already : done, '', 'Dismiss');
}

export async function askForChannel(store: KeyValueStore, dialogs: Dialogs): Promise<void> {
  const kinds: ChannelKind[] = ['Development', 'Internal Testing', 'Production'];
  const kind = await dialogs.choose('Update Channel', [...kinds, 'Cancel']);
  // 'Cancel' is no key of CHANNELS, and the cast checks nothing, so it has to be stopped here.
  if (kind && kind !== 'Cancel') await setChannelKind(kind as ChannelKind, store, dialogs);
}
