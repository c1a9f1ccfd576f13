import type { Observable } from 'rxjs';
import { toPlainBase64 } from '../../../platform/links/url-safe-base64';
import { LatestListener } from '../../global-vars/channels';
import { isPartnerType } from '../../global-vars/project-types';
import { readAddress, type Opened } from './app-link';
import type { ImportNeeds } from './import-needs';
import { parseRecord, readArgument } from '../records/job-document';
import { JobImports } from './job-imports';

type Arguments = Partial<Record<string, string>>;

/**
 * Takes what other apps and instruments hand over by a link or a file: evacuation results, jobs, measurements, and the
 * thermostat vendor's sign-in. Anybody can write such a link, so whatever does not fit changes nothing.
 */
export class ImportConnect {
  /** Documents of instruments. Without a listener they are lost. */
  readonly import: Observable<unknown>;
  private readonly documents = new LatestListener<unknown>();
  private readonly jobs: JobImports;
  /** What came while nobody was signed in. */
  private waiting?: string[];

  constructor(private readonly needs: ImportNeeds) {
    this.import = this.documents;
    this.jobs = new JobImports(needs);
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
    // The tabs' pages listen from the next turn on.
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
    if (link === 'evacuate') return this.takeEvacuation(args);
    if (link === 'title24') return this.jobs.takeTitle24(args);
    if (link === 'project') return this.jobs.takeProject(args);
    if (link === 'zevar_live') return this.needs.thermostat.takeAnswer(args);
    this.parseBase64(args.json);
  }

  private announce(document: Record<string, unknown> | undefined): void {
    if (document) this.documents.next(document);
    else console.warn('A link or file without a document');
  }

  parseBase64(text: string | undefined): void {
    this.announce(readArgument(text));
  }

  async parseData(file: string): Promise<void> {
    const text = await this.needs.files.readText(file);
    // Some apps write a mark before the document.
    this.announce(parseRecord(text) ?? parseRecord(text.slice(1)));
  }

  /** The vacuum gauge's results, for the active project. */
  private async takeEvacuation({ pdf, et, dt, uv, fv }: Arguments): Promise<void> {
    const { vars, cloud, dialogs } = this.needs;
    const key = vars.activeProject ?? '';
    const project = vars.projects[key];
    const evacuation_pdf = toPlainBase64(pdf ?? '');
    if (!project) return;
    // Results lock their form, so half of them would be worse than none. Not every evacuation ends with a decay test.
    if (!isBase64(evacuation_pdf) || !et || !uv || !dt !== !fv) {
      const text = 'Some of the results are missing. Please send them again from the app of the vacuum gauge.';
      return dialogs.tell('Evacuation Not Received', text, 'OK');
    }
    const partner = isPartnerType(project.specialProjectType);
    Object.assign(partner ? (project.sarnell ??= {}) : project, {
      evacuation_pdf,
      evacuation_time: et,
      decay_time: dt,
      ultimate_vacuum: uv,
      final_decay_vacuum: fv,
      zephlon_evacuation_completed: true,
    });
    // The report of an earlier evacuation says nothing about this one.
    project.zephlon_evacuation_s3_id = project.evacuation_upload = undefined;
    void vars.storeProjectStructure();
    await cloud.files.sendEvacuationReport(key);
  }
}

/** Groups of four: what was cut off in a group cannot be read. */
const isBase64 = (text: string): boolean =>
  /^(?:[A-Za-z0-9+/]{4})*(?:[A-Za-z0-9+/]{4}|[A-Za-z0-9+/]{3}=|[A-Za-z0-9+/]{2}==)$/.test(text);
