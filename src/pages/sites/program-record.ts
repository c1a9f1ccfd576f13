import type { Form } from '../../components/form/form';

/**
 * Adds the site's record of programs' questions, which its forms need. Written quietly, since that is no change of the
 * technician's.
 */
export const addProgramRecord: Form['begin'] = (records, { vars }) => {
  const { site, project } = records;
  const { siteKey } = project;
  if (siteKey && !site.zuz) vars.recordKeeper.records.changeQuietly(vars, 'sites', siteKey, () => void (site.zuz = {}));
  return undefined;
};
