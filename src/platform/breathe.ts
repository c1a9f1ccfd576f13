/** Lets the screen and its events have their turn. Unlike a timer it is not slowed down while the app is hidden. */
export const breathe = (): Promise<void> =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });

/** ms of work between two looks at the screen. */
const SLICE = 10;

/** Goes through a long list behind the open app. */
export async function unhurried<Item>(items: readonly Item[], work: (item: Item) => void): Promise<void> {
  let started = performance.now();
  for (const item of items) {
    work(item);
    if (performance.now() - started < SLICE) continue;
    await breathe();
    started = performance.now();
  }
}
