import type { Form } from '../../components/form/form';

/** A site's forms give it the record of what programs ask, which is no change of the technician's. */
export const addProgramRecord: Form['begin'] = (records, { vars }) => {
  const { site, project } = records;
  const { siteKey } = project;
  if (siteKey && !site.zuz) vars.recordKeeper.records.changeQuietly(vars, 'sites', siteKey, () => void (site.zuz = {}));
  return undefined;
};
