import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import type { JobRow, ThirdPartyJob } from '../../../providers/cloud/look-ups';
import { SignInExpired } from '../../../providers/cloud/sign-in-expired';

/** The jobs of the job-management service near the technician, and the one that a project is to be made of. */
export class JobSearch {
  projects_third_party: JobRow[] = [];
  cloud_status: 'third_party_search' | '' = '';
  selectedProject?: JobRow;
  private searches = 0;

  constructor(
    private readonly cloud: CloudDataCallsProvider,
    private readonly dialogs: Dialogs,
    private readonly position: () => Promise<{ latitude: number; longitude: number }>,
  ) {}

  /** Silent: without an answer the list stays empty. */
  async checkForProjects(): Promise<void> {
    const search = ++this.searches;
    this.projects_third_party = [];
    this.cloud_status = 'third_party_search';
    const { latitude, longitude } = await this.position();
    const reply = await this.cloud.getThirdPartyProjects(latitude, longitude).catch(() => undefined);
    if (search !== this.searches) return;
    this.projects_third_party = reply?.data?.projects ?? [];
    this.cloud_status = '';
  }

  /** The chosen job as a project of the cloud's; it stays chosen when that fails. */
  async makeProject(job: JobRow): Promise<{ third_party: Partial<ThirdPartyJob> } | undefined> {
    const overlay = (this.cloud.loading = this.dialogs.busy('Getting project data...'));
    try {
      const { data } = await this.cloud.newProjectFromThirdParty(job.id);
      this.selectedProject = undefined;
      return { third_party: { ...data, s_desc: job.s_desc } };
    } catch (error) {
      if (!(error instanceof SignInExpired))
        void this.dialogs.tell('Error Starting Project', 'Please try again.', 'Dismiss');
      return undefined;
    } finally {
      void overlay.close();
    }
  }
}
