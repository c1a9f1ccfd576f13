const trimmed = (notes: unknown): string => (typeof notes === 'string' ? notes.trim() : '');

/**
 * A test's notes, followed by its project's. Many a technician has written the project's notes into the test, too, or
 * has begun both alike: what both say stands there once.
 */
export function notesWithProjects(ofTest: unknown, ofProject: unknown): string {
  const [own, others] = [trimmed(ofTest), trimmed(ofProject)];
  if (`\n${own}\n`.includes(`\n${others}\n`)) return own;
  if (`${others}\n`.startsWith(`${own}\n`)) return others;
  return [own, others].filter(Boolean).join('\n');
}

/** Adds the notes of a visit to those of a test, which keeps them until it is given to another customer. */
export function addNotes(testInfo: Record<string, unknown>, ofVisit: unknown): void {
  const notes = notesWithProjects(testInfo['notes'], ofVisit);
  if (notes === trimmed(testInfo['notes'])) return;
  Object.assign(testInfo, { notes, notes_of_visit: trimmed(ofVisit) });
}

/** Takes the notes of a visit out of a test again: they are about the previous customer. */
export function leaveNotes(testInfo: Record<string, unknown>): void {
  const ofVisit = trimmed(testInfo['notes_of_visit']);
  if (ofVisit) testInfo['notes'] = trimmed(trimmed(testInfo['notes']).replace(ofVisit, ''));
  delete testInfo['notes_of_visit'];
}
