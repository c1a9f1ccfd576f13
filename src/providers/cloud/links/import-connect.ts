import type { Observable } from 'rxjs';
import { LatestListener } from '../../global-vars/channels';
import { readAddress, type Opened } from './app-link';
import { EvacuationImports } from './evacuation-imports';
import type { ImportNeeds } from './import-needs';
import { parseRecord, readArgument } from '../records/job-document';
import { JobImports } from './job-imports';

/**
 * Takes what other apps and instruments hand over by a link or a file: evacuation results, jobs, measurements, and the
 * thermostat vendor's sign-in. Anybody can write such a link, so whatever does not fit changes nothing.
 */
export class ImportConnect {
  /** Documents of instruments. They are lost if no page listens. */
  readonly import: Observable<unknown>;
  private readonly documents = new LatestListener<unknown>();
  private readonly jobs: JobImports;
  private readonly evacuations: EvacuationImports;
  /** Links that came while nobody was signed in. */
  private waiting?: string[];

  constructor(private readonly needs: ImportNeeds) {
    this.import = this.documents;
    this.jobs = new JobImports(needs);
    this.evacuations = new EvacuationImports(needs);
    needs.navigation.appRootChanged.subscribe((page) => this.followRoot(page));
    const answer = new URLSearchParams(needs.pageQuery);
    if (answer.has('session_state')) void needs.thermostat.takeAnswer(Object.fromEntries(answer));
    needs.links.opened.subscribe((address) => void this.open(address));
  }

  private followRoot(page: string): void {
    if (page === 'LoginPage') this.waiting ??= [];
    if (page !== 'TabsPage') return;
    const arrived = this.waiting ?? [];
    this.waiting = undefined;
    // The tabs' pages don't listen yet.
    setTimeout(() => arrived.forEach((address) => void this.open(address)));
  }

  private async open(address: string): Promise<void> {
    if (this.waiting) {
      this.waiting.push(address);
      return;
    }
    try {
      const opened = readAddress(address);
      if (!opened) console.error("Got a deeplink that didn't match");
      else await this.take(opened);
    } catch (error) {
      console.error('A link could not be handled:', String(error));
    }
  }

  private async take(opened: Opened): Promise<void> {
    if ('file' in opened) return this.parseData(opened.file);
    const { link, arguments: args } = opened;
    if (link === 'evacuate') return this.evacuations.take(args);
    if (link === 'title24' || link === 'project') return this.jobs.take(link, args);
    if (link === 'zevar_live') return this.needs.thermostat.takeAnswer(args);
    return this.parseBase64(args.json);
  }

  private async announce(document: Record<string, unknown> | undefined): Promise<void> {
    if (!document) return console.warn('A link or file without a document');
    // The link may have started the app: what was measured before comes first.
    await this.needs.vars.restored.catch(() => undefined);
    this.documents.next(document);
  }

  parseBase64(text: string | undefined): Promise<void> {
    return this.announce(readArgument(text));
  }

  async parseData(file: string): Promise<void> {
    const text = await this.needs.files.readText(file);
    // Some apps write a mark before the document.
    await this.announce(parseRecord(text) ?? parseRecord(text.slice(1)));
  }
}
