import type { ChosenSite } from '../../../providers/cloud/records/row-records';
import { anotherLike } from '../../../providers/global-vars/copies';
import { writeDate } from '../../../providers/global-vars/dates';
import type { EquipmentRecord, ProjectRecord } from '../../../providers/global-vars/records';
import type { CloudSelection } from '../../../providers/project-template/start/cloud-selection';
import type { ProjectOptions } from './project-options';

/** Left out of a chosen system: these photos are only on the phone that took them. */
const PHOTO_FILES = [
  'dozidaduzede_id',
  'condenser',
  'air_handler',
  'evaporator',
  'condenser_model_serial',
  'air_handler_model_serial',
  'evaporator_model_serial',
].map((name) => `photo_${name}`);

const without = <T extends object>(record: T, fields: readonly string[]): T =>
  Object.fromEntries(Object.entries(record).filter(([field]) => !fields.includes(field))) as T;

/** The records that a new project begins with. The chosen ones stay as they are, in case the start fails. */
export function selectionOf(
  site: ChosenSite | undefined,
  system: EquipmentRecord | undefined,
  { newCustomer, newEquipment, newJobSite }: ProjectOptions,
): CloudSelection {
  const { customer, ...place } = site ?? {};
  const kept = newCustomer ? undefined : customer;
  return {
    customer: kept,
    site: newJobSite || !site ? undefined : { ...place, customer: kept },
    equipment: system && (newEquipment ? anotherLike(system) : without(system, PHOTO_FILES)),
    project: startedProject(),
  };
}

const startedProject = (): ProjectRecord => ({
  notes: `Project started on ${writeDate(new Date())}.`,
  customer_information_submitted: true,
  system_information_submitted: true,
  installation_information_submitted: true,
  system_profile_submitted: true,
  electrical_information_submitted: true,
});
