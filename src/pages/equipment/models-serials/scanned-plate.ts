import type { ScannedCode } from '../../../platform/code-scanner/code-scanner';
import type { EquipmentRecord, IdentityFields, NameplateFields } from '../../../providers/global-vars/records';

const UNIT_FIELD = /^(condenser|ah|evaporator)_/;

/**
 * Takes a scanned code into the field that it was scanned for. One maker prints "model:serial" as a data matrix, which
 * fills the whole unit.
 */
export function takeScannedCode(
  record: EquipmentRecord,
  field: keyof NameplateFields | keyof IdentityFields,
  { text, format }: ScannedCode,
): void {
  if (!text) return;
  const unit = UNIT_FIELD.exec(field)?.[1];
  if (unit && format === 'DATA_MATRIX' && text.includes(':')) {
    const [model, serial] = text.split(':');
    Object.assign(record, { [`${unit}_make`]: 'Goodman', [`${unit}_model`]: model, [`${unit}_serial`]: serial });
  } else record[field] = text;
}
