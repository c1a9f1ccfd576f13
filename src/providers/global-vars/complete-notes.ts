import { unhurried } from '../../platform/breathe';
import type { KeyValueStore } from '../../platform/key-value-store';
import type { GlobalVars } from './global-vars';
import { hasOffice, projectKind } from './project-types';
import { STAGING, TEMP } from './records';
import { unread } from './storing/read-later';
import type { MapName, RecordMaps } from './storing/stored-records';
import { taggedFiles } from './tagged-files';

/** True once this has been done on a device. */
const DONE = 'notes_completed';

/**
 * Makes up for what earlier versions did not note: whose a site is, what a program's office has, and which photos nobody
 * has got. It needs all projects, so it runs once, behind the open app.
 */
export async function completeNotes(vars: GlobalVars, store: KeyValueStore): Promise<void> {
  const { records, writer } = vars.recordKeeper;
  await records.complete;
  // A store that cannot be read is asked again at the next start.
  if (await store.get(DONE).catch(() => true)) return;
  const pass = new Notes(vars);
  await unhurried(Object.keys(vars.projects), (key) => pass.look(key));
  pass.noteOffices();
  writer.note(DONE, () => true);
  await vars.storeProjectStructure();
}

class Notes {
  private readonly accepted: string[] = [];
  /** Records that nobody has read stay unread: each store looks at the others. */
  private readonly stored: RecordMaps;

  constructor(private readonly vars: GlobalVars) {
    this.stored = this.records.readAnew();
  }

  private get records() {
    return this.vars.recordKeeper.records;
  }

  private mapsWith(map: MapName, key: string): RecordMaps {
    return unread(this.vars[map], key) ? this.stored : this.vars;
  }

  look(key: string): void {
    const project = this.mapsWith('projects', key).projects[key];
    if (!project || key === STAGING || key === TEMP) return;
    const { company_id, equipmentKey = '', siteKey = '', specialProjectType: type, submitted, synced } = project;
    const { records } = this;
    const system = this.mapsWith('equipment', equipmentKey).equipment[equipmentKey] ?? {};
    // For a long time only systems had an owner.
    const company = company_id ?? system.company_id;
    if (company) this.claimSite(siteKey, company);
    // The present version notes with each submission that the office has site and system too, until one of them changes.
    const isNoted = records.isHeld('sites', siteKey, 'office') || records.isHeld('equipment', equipmentKey, 'office');
    if (submitted && hasOffice(type) && synced !== false && !isNoted) this.accepted.push(key);

    if (!records.isHeld('projects', key, 'cloud')) return;
    const listed = Object.values(system.photos ?? {}).flatMap(({ photos }) => photos.map(({ file_name }) => file_name));
    // Those that stand under a tag alone went with a submission, if at all.
    const went = (tag: string) =>
      submitted && projectKind(type)?.office?.photosAndSignatures && !tag.startsWith('pre_');
    // It is not synced until the next sync, which brings them.
    if (taggedFiles(project, system).some(({ tag, file }) => !listed.includes(file) && !went(tag)))
      records.hold('projects', key, 'cloud', -1);
  }

  private claimSite(key: string, company: number | string): void {
    const maps = this.mapsWith('sites', key);
    const site = maps.sites[key];
    if (!site || site.company_id || key === STAGING || key === TEMP) return;
    site.company_id = company;
    this.records.versionOf(maps, 'sites', key);
  }

  noteOffices(): void {
    for (const project of this.accepted) {
      const { equipmentKey = '', siteKey = '' } = this.mapsWith('projects', project).projects[project] ?? {};
      for (const [map, key] of [
        ['projects', project],
        ['sites', siteKey],
        ['equipment', equipmentKey],
      ] as const)
        this.records.hold(map, key, 'office', this.records.versionOf(this.mapsWith(map, key), map, key));
    }
  }
}
