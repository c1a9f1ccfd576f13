import type { CloudServices } from './transport';

/** The store's key of the projects that an office has accepted, as long as the company's cloud hasn't heard of it. */
export const UNTOLD = 'submissions_untold';

/** A colleague who opens the same job has to learn that it was submitted, or the office gets it twice. */
export class AcceptedProjects {
  private latest: Promise<void> = Promise.resolve();

  constructor(
    private readonly services: Pick<CloudServices, 'store' | 'vars'>,
    /** Sends the project's record, which says that it was accepted. */
    private readonly sync: (project: string) => Promise<unknown>,
  ) {}

  tell(project: string): Promise<void> {
    return this.inTurn(async () => {
      const others = (await this.untold()).filter((one) => one !== project && this.isHere(one));
      await this.services.store.set(UNTOLD, [...others, project]);
      await this.send();
    });
  }

  /** Tells the cloud of projects for which that failed before. Silent: nobody waits for it. */
  tellRest(): Promise<void> {
    return this.inTurn(() => this.send());
  }

  private async send(): Promise<void> {
    for (const project of (await this.untold()).filter((one) => this.isHere(one))) {
      if (!(await this.sync(project).catch(() => false))) continue;
      const left = (await this.untold()).filter((one) => one !== project);
      await (left.length ? this.services.store.set(UNTOLD, left) : this.services.store.remove(UNTOLD));
    }
  }

  private async untold(): Promise<string[]> {
    return (await this.services.store.get<string[]>(UNTOLD)) ?? [];
  }

  /** The project may have been deleted, or not be read yet after a start. */
  private isHere(project: string): boolean {
    return project in this.services.vars.projects;
  }

  private inTurn(work: () => Promise<void>): Promise<void> {
    return (this.latest = this.latest
      .then(work)
      .catch((error: unknown) => console.warn('Accepted projects:', String(error))));
  }
}
