/*
 * Checks which calls a completed project leads to, and in what order, for the different kinds of
 * project. The fake dialogs and cloud write what they are asked into one list, done, so a single
 * comparison covers both the order and the absence of further calls. Overlays are counted up when
 * opened and down when closed, and must be back at 0 however the work ends. Tests that need
 * something to change halfway replace a method on the shared vars or engine, which the completion
 * looks up at the time of the call.
 */
import { describe, expect, it } from 'vitest';
import type { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import type { SyncAlert } from '../../../providers/cloud/records/record-sync';
import type { ProjectSubmission } from '../../../providers/engine/programs/submission';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { startForTests } from '../../../providers/project-template/start/start.fixture';
import { ProjectCompletion } from './completion';

const SUBMISSION = {
  Object: { siteObj: { customer: { account_number: '77' } }, projectObj: {} },
} as unknown as ProjectSubmission;

function completionOf(project: ProjectRecord, { fails = false, onDevice = true } = {}) {
  const { vars, dialogs } = startForTests();
  vars.projects['job'] = { siteKey: 'job', equipmentKey: 'job', tests: [], ...project };
  vars.sites['job'] = {};
  vars.equipment['job'] = {};
  vars.activeProject = 'job';
  const done: string[] = [];
  const overlays = { open: 0 };
  dialogs.tell = async (title) => void done.push(title);
  dialogs.brief = async (text) => void done.push(text);
  // Picks the last button, which is the consenting one in both questions: Yes for submitting, OK
  // for leaving.
  dialogs.ask = async (_title, _text, buttons) => buttons.at(-1)!;
  dialogs.busy = () => {
    overlays.open++;
    return { say: () => undefined, close: async () => void overlays.open-- };
  };
  // Tells a full report from one without the customer's number: 77 against none. A sync that
  // carries no report at all gives none, too.
  const account = (report?: ProjectSubmission | null) => report?.Object.siteObj.customer?.account_number ?? 'none';
  const cloud = {
    submitProject: async (report: ProjectSubmission, key: string) => void done.push(`submit ${key} ${account(report)}`),
    submitSarnellProject: async () => void done.push('partner'),
    saveCustomerSiteEquipment: async (report?: ProjectSubmission | null, alert?: SyncAlert, key?: string) => {
      done.push(`save ${key} ${account(report)}${alert === true ? ' aloud' : ''}`);
      if (fails) throw new Error('No network');
      return true;
    },
    submitToVendor: async (key: string) => void done.push(`report ${key}`),
    tellWhenArrived: (_key: string, tell: () => unknown) => void tell(),
  } as unknown as CloudDataCallsProvider;
  const engine = { gatherProjectData: async () => SUBMISSION };
  const completion = new ProjectCompletion({
    vars,
    dialogs,
    cloud,
    engine,
    device: { onDevice },
    // Completion has to pass its key along instead of reading activeProject again; otherwise the
    // calls after the map would name another project.
    captureMap: async () => {
      done.push('map');
      // A link from another app may do that meanwhile.
      vars.activeProject = 'another';
    },
    end: async () => void done.push('end'),
  });
  return { completion, done, engine, overlays, vars, job: vars.projects['job'] };
}

const tests = (count: number) => Array.from({ length: count }, () => ({}));

describe('Completing a project', () => {
  // The pairs enclose each limit. RAZ fails with 2 tests and passes with 2 and a duct test, which
  // counts as the third. VUZO IEMF passes with 2 tests further below, yet fails here with 1 and a
  // duct test, so that one is not counted there. A visit that came to nothing needs no tests.
  it.each([
    ['RAZ', { tests: tests(2) }, false],
    ['RAZ', { tests: tests(2), return_duct_leakage_test: {} }, true],
    ['REDozezu - Low Income', { tests: tests(1) }, true],
    ['REDozezu - Low Income', { tests: [], return_duct_leakage_test: {} }, true],
    ['REDozezu - Midstream', { tests: [] }, false],
    ['REDozezu - Midstream', { tests: tests(1) }, true],
    ['VUZO IEMF', { tests: tests(1) }, false],
    ['VUZO IEMF', { tests: tests(1), return_duct_leakage_test: {} }, false],
    ['Vuvaziz Azuvozuv - HES', { tests: tests(2) }, true],
    ['Vuvaziz Azuvozuv - HES', { installation_detail: 'Installation Successful' }, false],
    ['Vuvaziz Azuvozuv - HES', { installation_detail: 'No Entry - Dogs' }, true],
  ])('%s with %o is submitted: %s', async (specialProjectType, project, submitted) => {
    const { completion, done, overlays, job } = completionOf({ specialProjectType, ...project });
    await completion.confirmSubmit();
    // The sync carries the stripped report, hence none, while the submission itself keeps the
    // number. No map is taken, as no record has coordinates.
    expect(done).toEqual(submitted ? ['save job none', 'submit job 77'] : ['Cannot Submit']);
    expect([job.completed === true, overlays.open]).toEqual([submitted, 0]);
  });

  it.each([
    [false, ['save job 77', 'Project submitted']],
    [true, ['save job 77']],
  ])('tells that a contractor’s unit has been submitted, unless that fails: %s', async (fails, told) => {
    const { completion, done } = completionOf({ specialProjectType: 'Brandvik - Upflow Split' }, { fails });
    await completion.submitBrandvik();
    // The sync runs in the background and submitBrandvik does not wait for it. By the time
    // setImmediate fires, the pending promise steps have run, and with them the message, if there
    // is one.
    await new Promise(setImmediate);
    expect(done).toEqual(told);
  });

  it.each([
    ['RAZ', ['save job none', 'submit job 77']],
    ['DozidadUzede', ['save job 77', 'report job']],
  ])('doesn’t submit a %s project that a colleague has submitted, unless asked again', async (type, sent) => {
    // Three tests are enough for RAZ, and the picture that is there already keeps the vendor's
    // project from asking for a map.
    const project = { specialProjectType: type, mapImg: 'data:old', tests: tests(3) };
    const { completion, done, job, overlays, vars } = completionOf(project);
    // The colleague's submission becomes known during the update, so submitted differs from the
    // value read at the start and nothing is sent.
    vars.bringUpToDate = async () => void (job.submitted = true);
    await completion.complete();
    expect([done, job.completed, overlays.open]).toEqual([['Already Submitted'], undefined, 0]);
    // Now submitted is true from the start and stays so. Nothing has changed during the work, and
    // the project goes out again.
    await completion.complete();
    expect(done.slice(1)).toEqual(sent);
  });

  it('doesn’t submit a project that the app has submitted by itself while its photos were gathered', async () => {
    const { completion, done, engine, job } = completionOf({ specialProjectType: 'RAZ', tests: tests(3) });
    // Flips the mark after the first comparison has passed, so that only the second one, after the
    // gathering, can stop the submission.
    engine.gatherProjectData = async () => ((job.submitted = true), SUBMISSION);
    await completion.complete();
    expect(done).toEqual(['Already Submitted']);
  });

  it('takes a picture of the place first', async () => {
    // Both coordinates must be other than 0 to count as a place.
    const project = { specialProjectType: 'VUZO IEMF', tests: tests(2), latitude: 1, longitude: 2 };
    const { completion, done } = completionOf(project);
    await completion.complete();
    expect(done).toEqual(['map', 'save job none', 'submit job 77']);
  });

  it('sends the thermostat vendor no report on records that did not reach the cloud', async () => {
    const project = { specialProjectType: 'DozidadUzede', mapImg: 'data:old', cloud_id: 9 };
    const sent = completionOf(project);
    await sent.completion.complete();
    expect(sent.done).toEqual(['save job 77', 'report job']);
    // The vendor's report waits for the sync, so a failed sync ends the work before it. The
    // project stays completed, since that is noted before anything is sent.
    const failed = completionOf(project, { fails: true });
    await failed.completion.complete();
    expect([failed.done, failed.overlays.open, failed.job.completed]).toEqual([['save job 77'], 0, true]);
  });

  it('leaves every other project after a question', async () => {
    const { completion, done } = completionOf({ specialProjectType: 'Title 24 - AOR' });
    await completion.complete();
    expect(done).toEqual(['end']);
  });

  it('submits to the partner from phones only', async () => {
    const phone = completionOf({ specialProjectType: 'Sarnell' });
    await phone.completion.submitSarnell();
    expect(phone.done).toEqual(['save job 77', 'partner']);
    // Off the phone the records are still synced; a message takes the place of the partner's
    // submission.
    const desk = completionOf({ specialProjectType: 'Sarnell' }, { onDevice: false });
    await desk.completion.submitSarnell();
    expect([desk.done, desk.overlays.open]).toEqual([['save job 77', 'Error Submitting Project'], 0]);
  });

  it('sends a job with its report, and frees the screen also without a network', async () => {
    // The job id is what makes the sync carry a report; without it the list would show none
    // instead of 77.
    const { completion, done, overlays } = completionOf({ service_titan_job_id: 'J1' }, { fails: true });
    await completion.saveToCloud('job', true);
    expect([done, overlays.open]).toEqual([['save job 77 aloud'], 0]);
  });
});
