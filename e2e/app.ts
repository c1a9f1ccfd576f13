import { test as base, expect, type Page } from '@playwright/test';
import { startCloud } from '../local/cloud/server.mjs';
import { Phone } from './phone';

interface Cloud {
  address: string;
}

interface Fixtures {
  app: App;
  /** Runs the app, unless a test wants a browser alone. */
  phone: Phone;
  inBrowser: boolean;
}

/** Each worker has a local cloud of its own, so that tests cannot disturb each other. */
export const test = base.extend<Fixtures, { cloud: Cloud }>({
  inBrowser: [false, { option: true }],
  phone: async ({ context, inBrowser }, use) => {
    const phone = new Phone(context);
    if (!inBrowser) await phone.connect();
    await use(phone);
  },
  cloud: [
    // eslint-disable-next-line no-empty-pattern
    async ({}, use) => {
      const cloud = await startCloud({ port: 0 });
      await use(cloud);
      await cloud.close();
    },
    { scope: 'worker' },
  ],
  app: async ({ phone: _phone, page, cloud }, use) => {
    const app = new App(page, cloud.address);
    await use(app);
    await app.control('reset');
  },
});

/** The app as a technician uses it. */
export class App {
  constructor(
    readonly page: Page,
    readonly cloud: string,
  ) {}

  async open(): Promise<void> {
    await this.page.goto(`/?cloud=${encodeURIComponent(this.cloud)}&ionic:animated=false`);
  }

  /** From the first start to the tabs. */
  async start(email?: string): Promise<void> {
    await this.open();
    await this.closeWelcome();
    await this.signIn(email);
  }

  /** The slides show once, at the first start. */
  async closeWelcome(): Promise<void> {
    await this.page.getByText('No Thanks, Just Start Using').click();
    await expect(this.page.getByText('No Thanks, Just Start Using')).toHaveCount(0);
  }

  async fillIn(email: string, password: string): Promise<void> {
    await this.page.getByPlaceholder('Email').fill(email);
    await this.page.getByPlaceholder('Password').fill(password);
    await this.page.getByRole('button', { name: 'Login' }).click();
  }

  /** From the form to the tabs. */
  async signIn(email = 'technician@example.com'): Promise<void> {
    await this.fillIn(email, 'zelvora');
    await this.page.getByRole('button', { name: 'I Understand and Accept' }).click();
    await expect(this.page.getByRole('button', { name: 'I Understand and Accept' })).toHaveCount(0);
  }

  /** Saves the Fieldpiece probes that are on, from the toolbox. */
  async saveFieldpiece(): Promise<void> {
    const { page } = this;
    await page.getByRole('tab', { name: 'Toolbox' }).click();
    await page.getByRole('button', { name: 'Add', exact: true }).click();
    await page.getByRole('button', { name: 'Fieldpiece Products' }).click();
    await page.locator('page-bt-scan').getByRole('button', { name: 'Save' }).click();
    // The last find that is saved closes the page.
    await expect(page.locator('page-bt-scan')).toHaveCount(0);
    await page.locator('page-new-device').getByRole('button', { name: 'Back' }).click();
  }

  async control(order: string, body: unknown = {}): Promise<void> {
    await fetch(`${this.cloud}/control/${order}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });
  }
}

export { expect };
