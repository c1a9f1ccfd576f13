/*
 * Turns a project record into labelled ways to send out its test results, then runs the one the
 * user picks. Title 24 is checked first and Energy Star next, and each returns its own list, so
 * source and job id add entries only for other projects. The picked label is matched back to its
 * entry by text, so labels within one list must differ.
 */
import type { Dialogs } from '../../../providers/dialogs/dialogs';
import { isEnergyStarType, isTitle24Type } from '../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import type { TestReports } from '../../../providers/reports/test-reports';

type Entry = [text: string, act: () => unknown];

export interface ShareNeeds {
  reports: TestReports;
  dialogs: Pick<Dialogs, 'tell' | 'choose'>;
  /** Sends the test to the service that the job came from. */
  sendToThirdParty(): unknown;
}

/** Where the results can go, by the kind of project. */
export function shareEntries(project: ProjectRecord, { reports, dialogs, sendToThirdParty }: ShareNeeds): Entry[] {
  const { specialProjectType, source, service_titan_job_id } = project;
  const counter = reports.submitTracker;
  const print: Entry = ['Print to ZV Printer', () => reports.zVPrint()];

  if (isTitle24Type(specialProjectType)) {
    const submit = async (step: number): Promise<void> => {
      // A false result ends here, with no export started and the counter unchanged.
      if (!(await reports.sendCaliforniaPDF()))
        return dialogs.tell('Send Failed', 'Please check Internet and try the submission again.', 'Dismiss');
      // The export starts before the counter changes, so what createPDF reads synchronously is
      // still the old value. The new step is stored without waiting for the export to finish.
      const made = reports.createPDF('export_t24');
      reports.submitTracker = step;
      await made;
    };
    return [
      [`Send to ${source || 'drevik'}${counter ? ` Test: ${counter}` : ''}`, () => submit(source ? 1 : 2)],
      ['Export ZV Report', () => reports.createPDF()],
      print,
      ['Preview Title 24 Report', () => reports.createCaliforniaPDF()],
      ['Send Title 24 Report', () => reports.sendCaliforniaPDF(true)],
    ];
  }
  if (isEnergyStarType(specialProjectType))
    return [
      ['Export Energy Star PDF', () => reports.createEnergyStarPDF()],
      ['Export ZV PDF', () => reports.createPDF()],
      print,
    ];

  const entries: Entry[] = [];
  if (source === 'brasket') entries.push(['Send to Brasket', () => reports.createPDF('exporttocallback')]);
  else if (source === 'tolvane' || source === 'tol_vane')
    entries.push([`Send to Tolvane${counter ? `, Code: ${counter}` : ''}`, () => reports.createPDF('export')]);
  if (service_titan_job_id) entries.push(['Save to Service Titan', sendToThirdParty]);
  return [...entries, ['Export as PDF', () => reports.createPDF()], print];
}

export async function share(project: ProjectRecord, needs: ShareNeeds): Promise<void> {
  const entries = shareEntries(project, needs);
  const chosen = await needs.dialogs.choose('Share Results', [...entries.map(([text]) => text), 'Cancel']);
  // Cancel and a null choice match no entry, so nothing runs.
  await entries.find(([text]) => text === chosen)?.[1]();
}
