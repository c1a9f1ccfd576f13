import { toPlainBase64 } from '../../../platform/links/url-safe-base64';
import {
  evacuatingFrom,
  evacuationAt,
  isSamePlace,
  keepEvacuation,
  setEvacuating,
} from '../../global-vars/quick-tests/evacuations';
import type { Evacuating, EvacuationResults, PartnerRecord } from '../../global-vars/fields/partner';
import type { ImportNeeds } from './import-needs';

const QUESTION = { stays: true, in: 'message' } as const;
const NOT_KEPT =
  'If they belong to another project, open that one first. Then send them again from the app of the vacuum gauge.';

/**
 * Puts the vacuum gauge's results into the active project. If the gauge's app was opened from another project, for
 * another system, or at the previous customer of the quick tests, asks the technician whose they are.
 */
export class EvacuationImports {
  /** Results that the technician is being asked about: a second tap in the gauge's app sends the same ones again. */
  private readonly asked = new Set<string>();

  constructor(private readonly needs: ImportNeeds) {}

  async take(args: Partial<Record<string, string>>): Promise<void> {
    const { cloud, dialogs } = this.needs;
    const results = readResults(args);
    if (!results) {
      const text = 'Some of the results are missing. Please send them again from the app of the vacuum gauge.';
      return dialogs.tell('Evacuation Not Received', text, 'OK');
    }
    const name = MEASURED.map((field) => results[field]).join();
    if (this.asked.has(name)) return;
    this.asked.add(name);
    const project = await this.place(results).finally(() => this.asked.delete(name));
    if (project) await cloud.files.sendEvacuationReport(project);
  }

  /** Gives the project that has got the results; undefined if it had them before, or if they were not kept. */
  private async place(results: EvacuationResults): Promise<string | undefined> {
    const { dialogs, vars } = this.needs;
    // The link may have started the app.
    await vars.restored.catch(() => undefined);
    await vars.recordKeeper.records.complete;
    if (!vars.projectOf()) return undefined;
    const place = await this.choosePlace(results);
    const before = place && evacuationAt(vars, place);
    const isNew = !isSame(before, results);
    if (!before || (isNew && isFinished(before) && !(await this.mayReplace(place, before, results)))) {
      void dialogs.tell('Results Not Kept', NOT_KEPT, 'OK');
      return undefined;
    }
    if (isNew) keepEvacuation(vars, place, results);
    this.forgetUntil(place);
    await vars.storeProjectStructure();
    return isNew ? place.project : undefined;
  }

  private async choosePlace(results: EvacuationResults): Promise<Evacuating | undefined> {
    const { dialogs, vars } = this.needs;
    const now = evacuatingFrom(vars, vars.activeProject ?? '');
    const active = vars.evacuating.find((one) => !one.isDone && isSamePlace(one, now)) ?? now;
    // A project that has been deleted since is no choice.
    const others = vars.evacuating.filter((one) => {
      const known = evacuationAt(vars, one);
      return known && !isSamePlace(one, active) && (!one.isDone || isSame(known, results));
    });
    if (!others.length) return active;
    const places = [active, ...others];
    const names = this.namesOf(places);
    const answer = await dialogs.ask('Whose Evacuation?', inWords(results), ['Cancel', ...names], QUESTION);
    // The quick tests may have turned to the next customer while the question stood.
    if (String(names) !== String(this.namesOf(places))) return this.choosePlace(results);
    return places[names.indexOf(answer ?? '')];
  }

  private async mayReplace(place: Evacuating, before: PartnerRecord, results: EvacuationResults): Promise<boolean> {
    const [name] = this.namesOf([place]);
    const text = `${name} has results already.<br>Old: ${inWords(before)}<br>New: ${inWords(results)}`;
    return (await this.needs.dialogs.ask('Replace Results?', text, ['Keep Old', 'Replace'], QUESTION)) === 'Replace';
  }

  /** As much of customer, system and project as tells them apart. */
  private namesOf(places: readonly Evacuating[]): string[] {
    const { vars } = this.needs;
    const known = places.map(({ project, system, time }) => {
      const { name, first_name, last_name } = vars.siteOf(project)?.customer ?? {};
      const customer = name || [first_name, last_name].filter(Boolean).join(' ');
      const begun = new Date(time).toLocaleTimeString('en-US', { timeStyle: 'short' });
      const about = vars.projectOf(project)?.name || `Begun at ${begun}`;
      return [...new Set([customer || about, vars.equipment[system ?? '']?.name, about])].filter(Boolean);
    });
    const names = [1, 2, 3].map((length) => known.map((texts) => texts.slice(0, length).join(', ')));
    return names.find((some) => new Set(some).size === some.length) ?? names[2].map((name, at) => `${at + 1}. ${name}`);
  }

  /** Forgets the evacuations that began before this one: they must have ended, too. */
  private forgetUntil(place: Evacuating): void {
    const { vars } = this.needs;
    const later = vars.evacuating.filter(({ isDone, time }) => !isDone && time > place.time);
    setEvacuating(vars, [{ ...place, isDone: true }, ...later]);
  }
}

const MEASURED = ['evacuation_time', 'decay_time', 'ultimate_vacuum', 'final_decay_vacuum'] as const;

/** The report may be written anew each time, with another date. */
const isSame = (known: EvacuationResults = {}, sent: EvacuationResults): boolean =>
  !!known.evacuation_pdf && MEASURED.every((field) => (known[field] || '') === (sent[field] || ''));

/** Whether there are results, from the gauge or typed in and submitted. */
const isFinished = ({ evacuate_submitted, ultimate_vacuum, zephlon_evacuation_completed }: PartnerRecord): boolean =>
  !!zephlon_evacuation_completed || (!!evacuate_submitted && !!ultimate_vacuum);

const inWords = ({ evacuation_time, ultimate_vacuum }: EvacuationResults): string =>
  `${ultimate_vacuum} microns after ${evacuation_time}`;

/** Results lock their form, so half of them would be worse than none. Not every evacuation ends with a decay test. */
function readResults({ pdf, et, dt, uv, fv }: Partial<Record<string, string>>): EvacuationResults | undefined {
  const evacuation_pdf = toPlainBase64(pdf ?? '');
  if (!isBase64(evacuation_pdf) || !et || !uv || !dt !== !fv) return undefined;
  return { evacuation_pdf, evacuation_time: et, decay_time: dt, ultimate_vacuum: uv, final_decay_vacuum: fv };
}

/** Groups of four: what was cut off in a group cannot be read. */
const isBase64 = (text: string): boolean =>
  /^(?:[A-Za-z0-9+/]{4})*(?:[A-Za-z0-9+/]{4}|[A-Za-z0-9+/]{3}=|[A-Za-z0-9+/]{2}==)$/.test(text);
