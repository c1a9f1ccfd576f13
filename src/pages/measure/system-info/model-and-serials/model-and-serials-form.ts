/*
 * Describes the form for the nameplates: age, barcode, coordinates and system type first, then a
 * group of rows for each unit. Make, model and serial entries change the engine, and the record
 * deed copies them into the system's records when an entry is left, when the system type changes
 * and on submit.
 */
import type { Form } from '../../../../components/form/form';
import { asks } from '../../../../providers/global-vars/project-types';
import { systemTypes } from '../system-types';
import { unitGroups } from '../unit-groups';
import { SYSTEM_INFORMATION } from '../../../pickers/shared/system-information-text';
import type { LiveNameplates, NameplatePath } from './live-nameplates';
import { recordNameplates } from './nameplates';

const record = ({ engine, vars }: LiveNameplates): void => recordNameplates(engine, vars);
const projectType = ({ vars }: LiveNameplates): string | undefined => vars.projectOf()?.specialProjectType;

/**
 * On submit the records are written first, and the project is then updated from the engine if one
 * is active.
 */
export const MODEL_AND_SERIALS_FORM: Form<LiveNameplates, NameplatePath> = {
  title: 'Model & Serial #s',
  about: SYSTEM_INFORMATION,
  submit: [
    // Otherwise a number that has just been scanned would be missing in the record.
    record,
    ({ engine, vars }) => void (vars.projectOf() && engine.setProjectFromActive()),
  ],
  // The blocks are a function because the unit groups depend on the system type: a package unit
  // gets its own grouping.
  blocks: ({ engine }) => [
    {
      rows: [
        {
          label: 'Equipment Age',
          field: 'equipment_age',
          as: 'digits',
          shown: (plates) => asks(projectType(plates), 'equipment age'),
        },
        { label: 'Barcode', field: 'system_barcode', scan: true },
        {
          label: 'Coordinates',
          as: 'shown',
          // Latitude and longitude are read from the records one by one, formatted alike and
          // joined by a comma.
          text: (plates) =>
            [plates.read('latitude'), plates.read('longitude')]
              .map((angle) => engine.prettifyData(angle, '4'))
              .join(', '),
        },
        { label: 'AHRI Cert. Ref. #', field: 'ahri_certificate' },
        {
          label: 'System Type',
          field: 'system_type',
          // The project type can affect what is offered; the basis here is Split and Package,
          // without Mini-split.
          options: (plates) => systemTypes(projectType(plates), ['Split', 'Package']),
          changed: record,
        },
      ],
    },
    ...unitGroups(engine.system_type === 'Package' ? 'Package' : undefined).map(({ heading, unit }) => ({
      title: heading,
      rows: unit.rows.map(({ label, field }) => ({
        label,
        field,
        upperCase: true,
        scan: field.endsWith('_make') ? undefined : (true as const),
        left: record,
        keeps: true as const,
      })),
    })),
  ],
};
