const COMMERCIAL_TYPES = ['Split System', 'Single Package'];

/** The types of system to choose from: the usual ones of a page, or those of the commercial program. */
export const systemTypes = (projectType: string | undefined, usual: readonly string[]): readonly string[] =>
  projectType === 'Vuvaziz Azuvozuv - Commercial' ? COMMERCIAL_TYPES : usual;
