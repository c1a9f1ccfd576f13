import { load } from '../../platform/file-store/blobs';
import type { ReportLayout } from './report-template';

/** The layout file ships with the app. */
export const readLayout = async (path: string): Promise<ReportLayout> =>
  JSON.parse(await (await load(path)).text()) as ReportLayout;
