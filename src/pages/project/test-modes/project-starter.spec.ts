/*
 * Runs ProjectStarter on the start fixture, with the question, the site list and some cloud calls
 * replaced by answers that a test fixes beforehand. A test lets the starter act, then reads the
 * project records, the engine or two logs: `asked` takes the modal and `startOpenProject` calls,
 * `opened` the hubs.
 */
import { expect, it } from 'vitest';
import type { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import { STAGING } from '../../../providers/global-vars/records';
import type { Navigation } from '../../../providers/navigation/navigation';
import { startForTests } from '../../../providers/project-template/start/start.fixture';
import { ProjectStarter } from './project-starter';

/**
 * `answer` is the button tapped in the question; one that is not offered, such as '', gives null,
 * which starts nothing. `picked` is what the site list returns: 'cancel' ends the start, while
 * undefined goes on without a selection.
 */
function starterFor(answer: string, picked?: unknown) {
  const all = startForTests();
  const { services, asked, dialogs } = all;
  const opened: string[] = [];
  const cloud = Object.assign(services.cloud, {
    // The starter catches this rejection, so a failed save doesn't keep the hub from opening.
    saveCustomerSiteEquipment: async () => Promise.reject(new Error('No network')),
    projects_open: [],
    startOpenProject: async (open: object) => void asked.push(['startOpenProject', open]),
  }) as unknown as CloudDataCallsProvider;
  dialogs.ask = async (_title, _text, buttons) => buttons.find((button) => button === answer) ?? null;
  const modal = async (page: string, params: object) => (asked.push([page, params]), picked);
  const navigation = { modal } as unknown as Navigation;
  const openHub = async (type: string) => void opened.push(type);
  return { ...all, opened, starter: new ProjectStarter({ ...services, cloud }, navigation, openHub) };
}

it.each([
  ['Cancel', undefined, 0],
  ['Use Cloud Data', 'cancel', 0],
  ['Use Cloud Data', undefined, 1],
  ['Use Cloud Data', { equipment: { name: 'Roof' } }, 1],
  ['Start Blank', undefined, 1],
])('%s, with %o from the cloud, starts %i projects', async (answer, picked, count) => {
  const { starter, opened, vars } = starterFor(answer, picked);
  // A quick second tap starts no second project.
  await Promise.all([starter.alertNewProject('RAZ'), starter.alertNewProject('RAZ')]);
  // Where a project starts, both taps get past the question, as `starting` is only set in
  // `startProject`. The second call finds it true and returns, so one hub opens, not two.
  expect(opened).toHaveLength(count);
  // The fixture begins with one project, so a start makes two.
  expect(Object.keys(vars.projects)).toHaveLength(1 + count);
  expect(vars.activeProject === STAGING).toBe(count === 0);
  if (count) expect(vars.equipmentOf()?.name).toBe(picked ? 'Roof' : 'System 2');
});

it('tells a program’s office that its project is under way, and takes over what the office knew', async () => {
  const { starter, asked, vars } = starterFor('Start Blank');
  const open = { n_status: 1, project_id: 'P1', json_object: { project_number: 4, city: 'Reno' } };
  // The kind comes from a function here, which is called only after the question is answered.
  // Project number and city travel in `json_object`, the id beside it.
  await starter.alertNewProject(async () => 'VUZO Whole House', open);
  expect(asked).toContainEqual(['startOpenProject', open]);
  expect(vars.projectOf()).toMatchObject({ project_number: 4, project_id: 'P1' });
  expect(vars.siteOf()?.location).toMatchObject({ city: 'Reno' });
});

it("chooses a job's site and system among the job's own", async () => {
  // 'cancel' ends the call before a project starts, so the modal is the only entry in `asked`.
  const { starter, asked } = starterFor('', 'cancel');
  const job = { third_party: { zv_site: { id: 4 } } };
  await starter.openSiteListModal('efficiency', undefined, job);
  expect(asked).toEqual([['SitesListPage', expect.objectContaining({ project_data: job })]]);
});

it('leaves the previous project marked as submitted, or colleagues would never hear of it', async () => {
  const { starter, vars } = starterFor('Start Blank');
  vars.projects['sent'] = { specialProjectType: 'RAZ', submitted: true };
  vars.activeProject = 'sent';
  await starter.alertNewProject('RAZ');
  expect([vars.projects['sent'].submitted, vars.projectOf()?.submitted]).toEqual([true, undefined]);
});

it('starts the tests that a row sets up beforehand', async () => {
  const refrigeration = starterFor('Start Blank');
  // A target left from earlier work must not carry over into the new test.
  Object.assign(refrigeration.engine.targets, { application: 'Freezer' });
  await refrigeration.starter.alertNewProject('Refrigeration Test');
  expect(refrigeration.opened).toEqual(['Refrigeration']);
  expect(refrigeration.engine.targets).not.toHaveProperty('application');
  const circuits = starterFor('Start Blank');
  await circuits.starter.alertNewProject('Multi-Circuit A/C');
  expect(circuits.vars.projectOf()?.name).toMatch(/^A\/C Multi-Circuit /);
  expect(circuits.vars.equipmentOf()).toMatchObject({ multi_circuit: true, num_of_circuits: 2 });
  expect(circuits.engine.multi_circuit_mode).toBe(true);
  // This row needs at least two circuits: '1' from the cloud becomes 2, while '3' stays the string
  // it came as.
  for (const [num_of_circuits, measured] of [
    ['1', 2],
    ['3', '3'],
  ] as const) {
    const known = starterFor('Use Cloud Data', { equipment: { num_of_circuits } });
    await known.starter.alertNewProject('Multi-Circuit A/C');
    expect(known.vars.equipmentOf()).toMatchObject({ multi_circuit: true, num_of_circuits: measured });
  }
});
