import type { Dialogs } from '../dialogs/dialogs';
import type { RAVAzedavo } from '../engine/ravazedavo';
import { writeDate } from '../global-vars/dates';
import type { GlobalVars } from '../global-vars/global-vars';
import { visitPhotosOf } from '../global-vars/visit-photos';
import { projectKind } from '../global-vars/project-types';
import { isRecord } from '../global-vars/records';
import * as completion from './completion';
import { valueOf, type TemplateRecords } from './field-values';
import { applyIncomeRule } from './income-rule';
import { initBrandvik, scorePhotos } from './photo-documentation';
import { takeStoredValues } from './stored-values';
import { childOf, emptyTree, entryAt, type TemplateEntry } from './template-tree';
import { validateProject } from './validate-project';

export interface TemplateNeeds {
  vars: GlobalVars;
  engine: RAVAzedavo;
  dialogs: Dialogs;
  /** Reads a file below assets/project_templates/. */
  load(file: string): Promise<unknown>;
}

const RETURN_DUCT = 'Return Duct Leakage Test';
const LEAVE = 'Leave Page';

/** What the active project needs filled in, and how far it is. The answers themselves lie in the records. */
export class ProjectTemplate {
  /** Made anew from the template's file and the records whenever a project is opened. */
  data: TemplateEntry = emptyTree();
  private loads = 0;

  constructor(private readonly needs: TemplateNeeds) {}

  /** Loads the template of the active project, which is of the given type. False when another one was wanted since. */
  async setTemplate(type: string): Promise<boolean> {
    const load = ++this.loads;
    const template = await this.loadTemplate(type);
    if (load !== this.loads) return false;
    this.useTemplate(template);
    return true;
  }

  /** Takes a loaded template for the active project. */
  useTemplate(template: TemplateEntry): void {
    this.loads++;
    this.data = template;
    this.mapGlobalValuesToTemplate();
    this.checkIncomeQualified();
    this.validateProject();
  }

  /** A template as its file has it. */
  async loadTemplate(type: string): Promise<TemplateEntry> {
    const file = projectKind(type)?.template;
    const template = file && (await this.needs.load(file));
    if (!isRecord(template)) throw new Error(`There is no template for "${type}"`);
    return template;
  }

  /** What another project than the active one needs, and how far it is. Its records stay as they are. */
  async templateOf(projectKey: string): Promise<TemplateEntry> {
    const { projects, sites, equipment, ...others } = this.records(projectKey);
    const template = await this.loadTemplate(projects?.specialProjectType ?? '');
    this.mapGlobalValuesToTemplate(projectKey, undefined, template);
    const copies = { projects: { ...projects }, sites: { ...sites }, equipment: { ...equipment } };
    validateProject(template, { ...others, ...copies });
    return template;
  }

  /** Empties the template, when no project is open. */
  initData(): void {
    this.loads++;
    this.data = emptyTree();
  }

  mapGlobalValuesToTemplate(
    projectKey = this.needs.vars.activeProject,
    _unused?: unknown,
    start?: TemplateEntry,
  ): void {
    const { vars } = this.needs;
    const project = vars.projects[projectKey ?? ''];
    takeStoredValues(start ?? this.data, project, vars.siteOf(projectKey), vars.equipmentOf(projectKey));
    if (!start) this.setCompletePropertyValues(this.data);
  }

  // For forms

  /** Such as "job_site.utility_information". */
  entry(path: string): TemplateEntry | undefined {
    return entryAt(this.data, path);
  }

  checkRequired(paths: readonly string[]): boolean {
    return completion.isRequired(this.data, paths);
  }

  checkMissing(paths: readonly string[]): boolean {
    return completion.lacksAnswer(this.data, this.records(), paths);
  }

  /** Works out anew how far the active project is. The caller stores the records. */
  validateProject(): void {
    const { projects, ...others } = this.records();
    this.needs.engine.validateTuneUpData();
    if (projects) validateProject(this.data, { projects, ...others });
  }

  /** After the program type has changed. */
  checkIncomeQualified(): boolean | undefined {
    return applyIncomeRule(this.data, this.records().projects);
  }

  showAlert(title: string, subtitle: string): void {
    void this.needs.dialogs.tell(title, subtitle, 'Ok');
  }

  convertToDate(text: string): string {
    return writeDate(new Date(text));
  }

  // Photos and tests

  /** Scores the photos of a contractor's unit, and tells whether their form has been submitted. */
  validatePhotoDocumentation(): boolean {
    const { projects, equipment } = this.records();
    return !!projects && scorePhotos(this.data, projects, equipment);
  }

  initBrandvik(): void {
    const { projects, equipment } = this.records();
    if (projects && equipment) initBrandvik(this.data, projects, equipment);
  }

  // Single rules

  setCompletePropertyValues(page: TemplateEntry): void {
    completion.markParts(this.records(), page);
  }

  private readonly as = (type: string) => (field: TemplateEntry | undefined, key: string) =>
    completion.isValidAs(type, this.records(), field, key);
  readonly validateTextField = this.as('text');
  readonly validateSelectField = this.as('select');
  readonly validateNumberField = this.as('number');
  readonly validateRadioField = this.as('radio');
  readonly validatePassFail = this.as('pass_fail');
  readonly validateExistence = this.as('review');

  private records(projectKey = this.needs.vars.activeProject) {
    const { vars, engine } = this.needs;
    return {
      projects: vars.projects[projectKey ?? ''],
      sites: vars.siteOf(projectKey),
      equipment: vars.equipmentOf(projectKey),
      active: engine,
      visitPhotos: visitPhotosOf(vars, projectKey),
    } satisfies TemplateRecords;
  }

  // The app itself calls none of the following.

  /** Whether the page of a section may be left. */
  async checkIfMissingFieldPopupShouldDisplay(section: TemplateEntry): Promise<boolean> {
    if (section.complete || !this.needs.vars.showMissingFieldsPopup) return true;
    const isEmpty = (key: string): boolean => {
      const field = childOf(section, key);
      return field?.required === true && !field.value;
    };
    const lines = ['The following fields need to be input:', ...Object.keys(section).filter(isEmpty)];
    const buttons = [LEAVE, 'Continue Editing'] as const;
    const title = 'Required Fields Missing';
    return (await this.needs.dialogs.ask(title, lines.join('<br>'), buttons, { in: 'message' })) === LEAVE;
  }

  validateTest(name: string): boolean {
    return name === 'duct_test_return_leakage' && this.checkForDuctTestReturnLeakage();
  }

  /** Utility programs keep this test apart from the others. */
  checkForDuctTestReturnLeakage(): boolean {
    const { projects: project } = this.records();
    return !!project?.return_duct_leakage_test || !!project?.tests?.some(({ type }) => type === RETURN_DUCT);
  }

  /** Brings the readings of a group back from the project's record into the engine. */
  mapMeasurementsToRAVAzedavoProviderProperties(isTestIn: boolean, isCooling: boolean, group: string): void {
    const test = `${isCooling ? 'ac_system' : 'gas_furnace_system'}_${isTestIn ? 'test_in' : 'test_out'}`;
    const field = { global_mapping: `projects.${test}_data` };
    for (const key of Object.keys(this.entry(`tests.${test}.${group}`) ?? {}))
      Object.assign(this.needs.engine.data, { [key]: this.mapToGlobalVars(field, key) });
  }

  validateDataPage(page: TemplateEntry): boolean {
    return completion.isPageComplete(page);
  }

  validateDataSection(section: TemplateEntry): boolean {
    return completion.isSectionComplete(this.records(), section);
  }

  validateDependency(section: TemplateEntry, key: string): boolean {
    return completion.isFieldDone(this.records(), section, key);
  }

  validateDataField(field: TemplateEntry | undefined, key: string): boolean {
    return completion.isFieldValid(this.records(), field, key);
  }

  mapToGlobalVars(field: TemplateEntry | undefined, key: string): unknown {
    return valueOf(this.records(), field, key);
  }

  buildPath(entry: TemplateEntry | undefined, key: string): TemplateEntry | null {
    return childOf(entry, key) ?? null;
  }
}
