import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import type { JobRow, ThirdPartyJob } from '../../../providers/cloud/look-ups';
import { SignInExpired } from '../../../providers/cloud/sign-in-expired';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { bringUpToDate, projectHere, projectThere } from './begun-job';

export interface JobProject {
  third_party: Partial<ThirdPartyJob>;
  /** The key of the project that this phone has begun for the job. */
  begun?: string;
}

/** The jobs of the job-management service near the technician, and the one that a project is to be made of. */
export class JobSearch {
  projects_third_party: JobRow[] = [];
  cloud_status: 'third_party_search' | '' = '';
  selectedProject?: JobRow;
  private searches = 0;

  constructor(
    private readonly cloud: CloudDataCallsProvider,
    private readonly vars: GlobalVars,
    private readonly dialogs: Dialogs,
    private readonly position: () => Promise<{ latitude: number; longitude: number; found: boolean }>,
  ) {}

  /** Finds the jobs near the technician. Without an answer (false) the list stays empty, and nothing is said. */
  async checkForProjects(): Promise<boolean> {
    this.projects_third_party = [];
    this.cloud_status = 'third_party_search';
    return this.renew();
  }

  /** Asks for the list again, which stays as it is until the cloud answers. False without an answer. */
  async renew(): Promise<boolean> {
    const search = ++this.searches;
    const { latitude, longitude, found } = await this.position();
    const reply = await this.cloud.getThirdPartyProjects(latitude, longitude).catch(() => undefined);
    if (search !== this.searches) return false;
    this.cloud_status = '';
    if (!reply) return false;
    const jobs = reply.data?.projects ?? [];
    // Without the phone's position, the distances are those from a fixed place: they are left out.
    this.projects_third_party = found ? jobs : jobs.map(({ id, s_desc }) => ({ id, s_desc }));
    return true;
  }

  /**
   * Makes a project of the chosen job in the cloud, and finds the one of this kind that this phone has begun. If that
   * fails, the job stays chosen.
   */
  async makeProject(job: JobRow, kind: ProjectRecord): Promise<JobProject | undefined> {
    const { cloud, vars } = this;
    const overlay = (cloud.loading = this.dialogs.busy('Getting project data...'));
    try {
      const { data } = await cloud.newProjectFromThirdParty(job.id);
      const project = { ...data, s_desc: job.s_desc };
      const begun = projectHere(vars, project, kind);
      if (begun) await bringUpToDate(cloud, begun);
      const third_party = begun ? project : await projectThere(cloud, project, kind);
      this.selectedProject = undefined;
      return { third_party, begun };
    } catch (error) {
      if (!(error instanceof SignInExpired))
        void this.dialogs.tell('Error Starting Project', 'Please try again.', 'Dismiss');
      return undefined;
    } finally {
      void overlay.close();
    }
  }
}
