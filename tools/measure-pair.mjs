// The app beside an empty one, for scripts that compare them; not run by itself.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { serveApp, signIn } from './open-app.mjs';

export const median = (values) => [...values].sort((a, b) => a - b)[values.length >> 1];

/** A page in the browser, and how long its main thread works. */
class Measured {
  constructor(page, devtools, address) {
    Object.assign(this, { page, devtools, address });
  }

  static async of(page, address) {
    const devtools = await page.context().newCDPSession(page);
    // The processor's time, not the clock's: other work on the machine does not count.
    await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
    return new Measured(page, devtools, address);
  }

  async #worked() {
    const { metrics } = await this.devtools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration').value * 1000;
  }

  /** ms for which the main thread works meanwhile. */
  async busy(work) {
    const before = await this.#worked();
    await work();
    return (await this.#worked()) - before;
  }

  /** ms from the address until the selected element stands. */
  async start(selector) {
    await this.page.goto('about:blank');
    await this.page.goto(this.address);
    return this.page.evaluate(
      (wanted) =>
        new Promise((resolve) => {
          const look = () =>
            document.querySelector(wanted) ? resolve(performance.now()) : requestAnimationFrame(look);
          look();
        }),
      selector,
    );
  }

  /** ms of work from the tap, or the order to open a page by name, until the page is painted in its modal. */
  async open(target) {
    // In one step, since whatever is asked from outside would count as work of the page.
    const time = await this.busy(() =>
      this.page.evaluate(
        (wanted) =>
          new Promise((painted) => {
            const look = () => {
              const shown = document.querySelector(
                'ion-modal ion-nav > .ion-page:not(.ion-page-invisible) ion-content',
              );
              requestAnimationFrame(shown ? () => setTimeout(painted) : look);
            };
            look();
            if (typeof wanted === 'string')
              [...document.querySelectorAll(wanted)].find((element) => element.checkVisibility()).click();
            else void window.zelvora.navigation.modal(wanted.name, wanted.params);
          }),
        target,
      ),
    );
    await this.page.waitForTimeout(400);
    await this.page.evaluate(() => document.querySelector('ion-modal').dismiss());
    await this.page.locator('ion-modal').waitFor({ state: 'detached' });
    await this.page.waitForTimeout(100);
    return time;
  }
}

/** The built app with a user who has signed in, and the empty one of `tools/empty-app`, in two windows of one browser. */
export async function openPair() {
  const { browser, address, close } = await serveApp();
  const port = 30_000 + (process.pid % 10_000);
  const server = spawn(process.execPath, [join(import.meta.dirname, '../e2e/serve.mjs'), port, 'www-empty']);
  const window = () => browser.newContext({ viewport: { width: 390, height: 844 }, deviceScaleFactor: 2 });
  const app = await Measured.of(await signIn(await window(), address), address);
  const empty = await Measured.of(await (await window()).newPage(), `http://localhost:${port}/?ionic:animated=false`);
  return {
    app,
    empty,
    async close() {
      server.kill();
      await close();
    },
  };
}
