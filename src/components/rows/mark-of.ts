import type { StatusMark } from './status-row';
import type { TemplateEntry } from '../../providers/project-template/template-tree';

/** How far a part of the project is; what its answers make unnecessary stays open. */
export const markOf = (part: TemplateEntry | undefined): StatusMark =>
  part?.waived ? 'open' : part?.complete === true ? 'done' : 'missing';
