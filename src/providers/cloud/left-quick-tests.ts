import type { GlobalVars } from '../global-vars/global-vars';
import { nameOfTest, ownTests, type LeftQuickTests, type Owner } from '../global-vars/fields/cloud';
import { STAGING } from '../global-vars/records';
import type { Marks } from '../global-vars/storing/marks';

/*
 * The phone shows all quick tests in one list, whichever user has made them, and each company's cloud gets its own, in
 * a project of its own. The project notes which tests other users have left here; the rest are the present user's.
 */

type Records = Pick<GlobalVars, 'projects' | 'sites' | 'equipment' | 'recordKeeper'>;

/** Notes what the cloud has of the quick tests' project, which this phone may have changed since. */
function noteCloud(vars: Records, { cloud_id, cloud_id_tests, record_key, in_cloud }: Partial<LeftQuickTests>): void {
  const { records } = vars.recordKeeper;
  Object.assign(vars.projects[STAGING], { cloud_id, cloud_id_tests, record_key });
  records.hold('projects', STAGING, 'cloud', -1);
  records.noteInCloud(vars, 'projects', STAGING, in_cloud as Marks | undefined);
}

/** Called when another user signs in: notes the present tests as the previous user's, `owner`. */
export function leaveQuickTests(vars: Records, owner: Owner): void {
  const project = vars.projects[STAGING];
  if (!project) return;
  const { cloud_id, cloud_id_tests, record_key, quick_tests_left = [] } = project;
  const in_cloud = vars.recordKeeper.records.inCloud(vars, 'projects', STAGING) as object | undefined;
  const tests = ownTests(project.tests ?? [], quick_tests_left).map(nameOfTest);
  const left = { ...owner, until: Date.now(), tests, cloud_id, cloud_id_tests, record_key, in_cloud };
  project.quick_tests_left = [...quick_tests_left, left];
  noteCloud(vars, {});
}

/** Gives a user who comes back the tests that he has left here. */
export function takeUpQuickTests(vars: Records, isOwn: (left: Owner) => boolean): void {
  const project = vars.projects[STAGING];
  const { quick_tests_left: left = [] } = project;
  const own = left.filter(isOwn);
  if (own.length) project.quick_tests_left = left.filter((one) => !isOwn(one));
  const known = own.find(({ cloud_id }) => cloud_id) ?? own.find(({ record_key }) => record_key);
  if (known && !project.cloud_id) noteCloud(vars, known);
}
