import { utilityProgram } from '../../../providers/global-vars/project-types';

/** The types of system to choose from: the usual ones of a page, or those of the project's program. */
export const systemTypes = (projectType: string | undefined, usual: readonly string[]): readonly string[] =>
  utilityProgram(projectType)?.systems.types ?? usual;
