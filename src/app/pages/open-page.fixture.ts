import '@angular/compiler';
import { Injector, runInInjectionContext, type StaticProvider, ɵINJECTOR_SCOPE as INJECTOR_SCOPE } from '@angular/core';
import { EMPTY } from 'rxjs';
import { afterAll, beforeAll, expect, vi } from 'vitest';
import { DEVICE_KIND, KEY_VALUE_STORE, NETWORK_STATUS } from '../../platform/tokens';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { plainGlobals } from '../../providers/engine/stand-ins';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../providers/global-vars/records';
import { SettingsProvider } from '../../providers/global-vars/settings-provider';
import { Navigation, type PageParams } from '../../providers/navigation/navigation';
import type { PageName } from '../../providers/navigation/page-names';
import { PROJECT_TEMPLATE } from '../../providers/project-template/project-template.provider';
import { startForTests } from '../../providers/project-template/start/start.fixture';
import { APP_SETTINGS } from '../../providers/settings/app-settings.provider';
import { PAGES } from '.';

/** Answers every question and every call with itself: for what a page has, but a test doesn't look at. */
const silent: object = new Proxy(() => undefined, {
  get: (_, key) => (key === 'then' ? undefined : key === Symbol.toPrimitive ? () => '' : silent),
  set: () => true,
  apply: () => silent,
});

/** For the file of tests that opens pages: what their classes ask of a browser. */
export function standInForBrowser(): void {
  beforeAll(() => {
    vi.stubGlobal('matchMedia', () => silent);
    vi.stubGlobal('document', { activeElement: null });
    vi.stubGlobal('HTMLElement', class {});
  });
  afterAll(() => void vi.unstubAllGlobals());
}

const written = (params: PageParams = {}): string[] =>
  Object.entries(params)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${name}=${String(value)}`);

/** Each answer in the records: "name" of the project, "unit.name" of its system. A "no" counts as none. */
function answersOf({ projects, sites, equipment }: GlobalVars): Map<string, string> {
  const { job, ...others } = projects;
  const records = Object.entries({ ...others, ...sites, ...equipment, '': job ?? {} });
  const answers = records.flatMap(([key, record]) =>
    Object.entries(record)
      .filter(([, value]) => value !== false && value !== undefined)
      .map(([field, value]): [string, string] => [
        [key, field].filter(Boolean).join('.'),
        typeof value === 'object' ? JSON.stringify(value) : String(value),
      ]),
  );
  return new Map(answers);
}

/**
 * A page without its screen, with the real records, engine and template behind it. Where it leads is written into `went`,
 * such as "TasksPage preTest=true", with the titles of the questions, which all get the same answer.
 */
export async function openPage(
  name: PageName,
  params: object,
  project: ProjectRecord = {},
  answer?: string,
  /** What the page is to find in place of silence. */
  others: StaticProvider[] = [],
) {
  const { vars, engine, template, dialogs, store, theme } = startForTests();
  vars.projects['job'] = { siteKey: 'house', equipmentKey: 'unit', tests: [], ...structuredClone(project) };
  vars.sites['house'] = {};
  vars.equipment['unit'] = {};
  vars.projects['old'] = { name: 'Old' };
  vars.sites['unused'] = { site_name: 'Unused' };
  vars.equipment['unused'] = { name: 'Unused' };
  vars.activeProject = 'job';
  const type = vars.projects['job'].specialProjectType;
  if (type) await template.setTemplate(type);

  const went: string[] = [];
  const asked = async (title: string) => (went.push(`"${title}"`), answer ?? null);
  Object.assign(dialogs, { ask: asked, choose: asked, tell: asked });
  const goes = (way?: string) => async (page?: unknown, given?: PageParams) => {
    went.push([way ?? page, ...(way ? (typeof page === 'string' ? [page] : []) : written(given))].join(' '));
    return true;
  };
  const navigation = {
    push: goes(),
    modal: goes(),
    setRoot: goes(),
    pop: goes('back'),
    leave: goes('back'),
    closeModal: goes('back'),
    selectTab: goes('tab'),
    returnToStart: goes('tab'),
    appRootChanged: EMPTY,
  };
  const injector = Injector.create({
    parent: { get: (_: unknown, otherwise?: unknown) => (otherwise === null ? null : silent) } as Injector,
    providers: [
      { provide: INJECTOR_SCOPE, useValue: 'root' },
      { provide: GlobalVars, useValue: vars },
      { provide: RAVAzedavo, useValue: engine },
      { provide: PROJECT_TEMPLATE, useValue: template },
      { provide: Dialogs, useValue: dialogs },
      { provide: KEY_VALUE_STORE, useValue: store },
      { provide: SettingsProvider, useValue: theme },
      { provide: Navigation, useValue: navigation },
      { provide: DEVICE_KIND, useValue: { onDevice: false, system: 'browser' } },
      { provide: NETWORK_STATUS, useValue: { type: () => 'wifi', changes: EMPTY } },
      { provide: APP_SETTINGS, useValue: { mapFallback: {}, mapStart: {}, fallbackPosition: {} } },
      ...others,
    ],
  });
  const Page = await PAGES[name]();
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  const page: any = runInInjectionContext(injector, () => new Page());
  Object.assign(page, params);
  if ('content' in page) page.content = () => silent;
  page.ngOnInit?.();
  const before = answersOf(vars);
  /** What has changed in the records since the page was opened. */
  const changes = (): string[] => {
    const now = answersOf(vars);
    const gone = [...before.keys()].filter((field) => !now.has(field)).map((field) => `${field} gone`);
    return [...now].flatMap(([field, value]) => (before.get(field) === value ? [] : `${field}=${value}`)).concat(gone);
  };
  /** What has been noted of the job and its system must be there at the next start, too. Nothing is stored for that. */
  const expectStored = () =>
    vi.waitFor(async () => {
      const later = plainGlobals(store);
      await later.recordKeeper.read();
      await later.recordKeeper.records.complete;
      const [stored, noted] = [later, vars].map(({ projects, equipment }) => [projects['job'], equipment['unit']]);
      expect(stored).toEqual(JSON.parse(JSON.stringify(noted)));
    });
  return { page, went, navigation, changes, vars, engine, template, expectStored, project: vars.projects['job'] };
}
