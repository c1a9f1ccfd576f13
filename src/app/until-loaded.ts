import type { GlobalVars } from '../providers/global-vars/global-vars';

const PAUSE = 2000;

/** Some browsers never ask again for a script that has failed once. Its address stands in the error. */
async function couldCome(error: unknown): Promise<boolean> {
  const [script] = /https?:\S+/.exec(String(error)) ?? [];
  return !!script && (await fetch(script).catch(() => undefined))?.ok === true;
}

/** For scripts that the start needs. A browser may lose its network just then: the start goes on when it is back. */
export async function untilLoaded<T>(load: () => Promise<T>, vars: Pick<GlobalVars, 'loading'>): Promise<T> {
  for (let tries = 0; ; tries++)
    try {
      return await load();
    } catch (error) {
      console.warn('A part of the app is missing', error);
      if (typeof vars.loading === 'object') vars.loading.say?.('Waiting for the network...');
      if (tries > 0 && (await couldCome(error))) location.reload();
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
    }
}
