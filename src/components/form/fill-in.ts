import { allFields } from '../../providers/global-vars/records';

/**
 * Fills in what a form begins with. Returns a function that undoes this where the form is left without an edit: looking
 * at a record changes nothing.
 */
export function fillIn(record: object, fill: () => void): () => void {
  const [fields, before] = [allFields(record), allFields(structuredClone(record))];
  fill();
  const opened = JSON.stringify(record);
  return () => {
    if (JSON.stringify(record) !== opened) return;
    for (const [key, value] of Object.entries(fields)) {
      if (!(key in before)) delete fields[key];
      else if (JSON.stringify(value) !== JSON.stringify(before[key])) fields[key] = before[key];
    }
  };
}
