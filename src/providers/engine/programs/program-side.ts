import type { DeviceKind } from '../../../platform/device-kind';
import { RecordsSide } from '../records/records-side';
import { processImages, type PhotoBlock, type PhotoSource } from './photos';
import { gatherProjectData, type ProjectSubmission } from './submission';

/** What a utility program gets of a project. */
export abstract class ProgramSide extends RecordsSide {
  /** The device's system, as submissions name it. */
  deviceSystem: DeviceKind['system'] = 'browser';
  /** The service that keeps the photos takes its place. */
  photo: PhotoSource = { reduceSizeAndGetBase64: async () => null };

  /** With `testInfo` only that test goes along. The caller stores the records afterwards. */
  gatherProjectData(projectKey: string, testInfo?: Record<string, unknown>): Promise<ProjectSubmission> {
    return gatherProjectData(this, projectKey, testInfo);
  }

  processImages(projectKey: string): Promise<PhotoBlock | null> {
    return processImages(this.photo, projectKey, this.globalVars.equipmentOf(projectKey) ?? {});
  }
}
