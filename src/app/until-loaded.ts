import type { GlobalVars } from '../providers/global-vars/global-vars';

const PAUSE = 2000;

/** For scripts that the start needs. A browser may lose its network just then: the start goes on when it is back. */
export async function untilLoaded<T>(load: () => Promise<T>, vars: Pick<GlobalVars, 'loading'>): Promise<T> {
  for (;;)
    try {
      return await load();
    } catch (error) {
      console.warn('A part of the app is missing', error);
      if (typeof vars.loading === 'object') vars.loading.say?.('Waiting for the network...');
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
    }
}
