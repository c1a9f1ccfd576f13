/*
 * Describes as data the form for a system's identity and the nameplates of its units. A fixed
 * block comes first; after it comes one block for each unit that the record's system type calls
 * for, so a type chosen above decides which nameplates are asked for below. A code scanned into a
 * nameplate row goes through takeScannedCode, which may fill the neighbouring rows too.
 */
import type { Form, FormBlock, FormRow } from '../../../components/form/form';
import { isEntered } from '../../../providers/engine/formulas/presence';
import { asked } from '../../../providers/global-vars/project-types';
import { changeSystemType, SYSTEM_TYPES } from '../system-profile/general-rows';
import { takeScannedCode } from './scanned-plate';
import { systemTypes } from '../../measure/system-info/system-types';
import { unitGroups } from '../../measure/system-info/unit-groups';

/** In place of the certificate and the type. */
const asksForAge = asked('equipment age');

const IDENTITY: FormBlock = {
  rows: [
    {
      label: 'Equipment Age',
      field: 'equipment.equipment_age',
      as: 'digits',
      mark: false,
      shown: asksForAge,
    },
    { label: 'Barcode', field: 'equipment.system_barcode', upperCase: true, scan: true, mark: false },
    {
      label: 'Coordinates',
      as: 'shown',
      sign: () => ({ icon: 'location' }),
      // The latitude alone decides: while none is entered, the row's text is empty.
      text: ({ equipment: { latitude, longitude } }, { engine }) =>
        isEntered(latitude) ? [latitude, longitude].map((angle) => engine.prettifyData(angle, '4')).join(', ') : '',
    },
    { label: 'AHRI Cert. Ref. #', field: 'equipment.ahri_certificate', shown: (records) => !asksForAge(records) },
    {
      label: 'System Type',
      field: 'equipment.system_type',
      options: ({ type }) => systemTypes(type, SYSTEM_TYPES),
      // The exact opposite of the age row's condition, so a project sees either the age or the
      // certificate and type.
      shown: (records) => !asksForAge(records),
      changed: changeSystemType,
    },
  ],
};

export const MODELS_SERIALS_FORM: Form = {
  title: 'Model & Serial #s',
  section: 'equipment_information.system_information',
  submitIn: 'footer',
  viewing: true,
  // Worked out from the record: 'Package' gives the identity and one unit block, a record without
  // a type gives three.
  blocks: ({ equipment }) => [
    IDENTITY,
    ...unitGroups(equipment.system_type).map(({ heading, unit }): FormBlock => ({
      title: heading,
      rows: [
        ...unit.rows.map(
          ({ label, field }) =>
            ({
              label,
              field: `equipment.${field}` as const,
              upperCase: true,
              // Gets the whole record, because "AB12:CD34" read from a data matrix for ah_serial
              // also sets ah_make and ah_model.
              scan: ({ equipment }, code) => takeScannedCode(equipment, field, code),
            }) satisfies FormRow,
        ),
        { label: heading, photo: { tag: unit.photoTag, listed: true } },
      ],
    })),
  ],
};
