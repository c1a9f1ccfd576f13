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
