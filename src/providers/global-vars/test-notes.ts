const trimmed = (notes: unknown): string => (typeof notes === 'string' ? notes.trim() : '');

/**
 * What is noted of a test, and then of its whole project. Many a technician has written the project's notes into the test,
 * too, or has begun both alike: that stands there once.
 */
export function notesWithProjects(ofTest: unknown, ofProject: unknown): string {
  const [own, others] = [trimmed(ofTest), trimmed(ofProject)];
  if (`\n${own}\n`.includes(`\n${others}\n`)) return own;
  if (`${others}\n`.startsWith(`${own}\n`)) return others;
  return [own, others].filter(Boolean).join('\n');
}
