import type { Form } from '../../../components/form/form';
import type { FieldPath, ProjectRecords } from '../../../providers/global-vars/project-records';
import { title24Blocks } from '../../measure/system-info/title24-blocks';

/** The energy code's questions about a project's system. */
export const TITLE24_FORM: Form = {
  title: 'Title 24 Information',
  primary: true,
  submitIn: 'footer',
  submit: ['validate', 'store', ({ active, key }, { engine }) => void (active && engine.copyTitle24(key))],
  blocks: title24Blocks<ProjectRecords, 'equipment.title24.system_information', FieldPath>(
    'equipment.title24.system_information',
  ).map((block) => ({ ...block, fold: undefined })),
};
