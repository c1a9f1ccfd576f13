/** The phone keeps something from the app until the user changes its settings: the message says what to change. */
export class Refusal extends Error {
  constructor(
    readonly title: string,
    message: string,
    /** Leads to those settings. */
    readonly openSettings: () => Promise<void>,
  ) {
    super(message);
  }
}
