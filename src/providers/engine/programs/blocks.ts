/*
 * Turns the stored project, site and equipment records into flat blocks of fields for a program's
 * administrator. Each builder is independent and returns a new object. Unset values become an
 * empty string or null depending on the field, and some keys are left out altogether when they
 * don't apply.
 */
import {
  allFields,
  type EquipmentRecord,
  NAMEPLATES,
  type ProjectRecord,
  type SiteRecord,
} from '../../global-vars/records';
import { readingOf } from '../formulas/amounts';
import type { Reading } from '../state/keys';
import type { Office } from '../../global-vars/programs';
import { asks, isVendorType } from '../../global-vars/project-types';

/** Flat fields that a program's administrator reads. */
export type Block = Record<string, unknown>;

/** Fields of the same name, with what stands for one that is not set. */
const taken = (record: object, fields: readonly string[], otherwise: '' | null): Block =>
  Object.fromEntries(fields.map((field) => [field, allFields(record)[field] || otherwise]));

/** What the cloud calls a project that no office waits for. */
const NO_PROGRAM = 600;

/**
 * Without an office the type is 600 and the tune-up key is absent, not false. With one, either the
 * office's own `tuneUp` or the project's answer 'Yes' sets it. The income key needs both
 * `withExtras` and a project type that asks for it; spreading a false condition adds nothing.
 */
export function projectBlock(project: ProjectRecord, office: Office | null | undefined, withExtras: boolean): Block {
  return {
    type: office?.type ?? NO_PROGRAM,
    distributor: project.zuz_distributor || '',
    perform_duct_test: project.performDuctTest === 'Yes',
    ...(office && { perform_hvac_tuneup: office.tuneUp === true || project.performTuneUp === 'Yes' }),
    notes: project.notes || '',
    ...(withExtras &&
      asks(project.specialProjectType, 'income') && {
        income_qualified: ['ACIQ', 'HPIQ'].includes(String(project.program_type)),
      }),
  };
}

/**
 * Both the customer and the site block take these from the site's location, so a field added here
 * appears in both.
 */
const ADDRESS = ['address', 'address2', 'city', 'state', 'zip'];

/** The thermostat vendor's program is no utility's: it learns neither account nor meter. */
export function customerBlock({ customer = {}, location = {}, zuz }: SiteRecord, projectType?: string): Block {
  const isUtility = !isVendorType(projectType);
  // An undefined meter differs from a null one: for a utility, undefined drops `meter_number` from
  // the block, while null is sent as null. For the vendor's program the key is present and null,
  // whatever is stored.
  const meter = (zuz as Block | null | undefined)?.['customer_meter_id'];
  return {
    ...taken(customer, ['first_name', 'last_name', 'phone', 'email'], ''),
    ...taken(location, ADDRESS, ''),
    account_number: isUtility ? customer.account_number || '' : null,
    ...((!isUtility || meter !== undefined) && { meter_number: isUtility ? meter : null }),
  };
}

export function siteBlock(site: SiteRecord, project: ProjectRecord): Block {
  // The fallbacks use `||`, so a 0 counts as unset too: a latitude of exactly 0 goes out as null.
  return {
    ...taken(site.location ?? {}, ADDRESS, ''),
    // One utility's forms ask for it under a name of their own.
    approx_sq_ft: site.house_square_feet || site.approx_sq_footage || '',
    year_built: site.house_age || '',
    building_type: site.building_type || '',
    gps_address: site.googleAddress || '',
    geo_latitude: site.latitude || null,
    geo_longitude: site.longitude || null,
    // Some programs ask for it with the project, others with the building.
    new_construction: project.installationType === 'New Construction' || site.new_construction === 'Yes',
  };
}

/**
 * These names serve both as keys of the equipment record and as keys of the block, so renaming one
 * changes what is sent. Unset ones become null, while unset nameplates become an empty string.
 */
const SYSTEM = [
  'name',
  'airflow_nominal',
  'airflow_rated',
  'blower_motor_type',
  'capacity_latent_rated',
  'capacity_rated',
  'capacity_sensible_rated',
  'efficiency_seasonal',
  'evaporator_high_efficiency',
  'extended_performance_conditions',
  'line_set_length',
  'metering_device',
  'phase',
  'phase_ahu',
  'sensible_heat_ratio_rated',
  'system_type',
  'tonnage_nominal',
  'voltage_nominal',
  'voltage_nominal_ahu',
  'latitude',
  'longitude',
];

/**
 * The seasonal rating under `seer` comes from the project, not from the equipment. A target of 0
 * goes out as null, like one that is missing. `pri_heat_equip_type` appears only if it is filled
 * in, extras are wanted and the project type asks for income.
 */
export function equipmentBlock(equipment: EquipmentRecord, project: ProjectRecord, withExtras: boolean): Block {
  const { refrigerant, targets, pri_heat_equip_type } = equipment;
  return {
    ...taken(equipment, SYSTEM, null),
    ...taken(equipment, NAMEPLATES, ''),
    heating_cooling_system: equipment.zuz_heating_system || '',
    heating_cooling_fuel_type: equipment.zuz_system_type || '',
    central_ac: equipment.zuz_cooling_system || '',
    refrigerant: refrigerant?.name || null,
    seer: readingOf(project.installationSeer as Reading) || null,
    targets_subcooling_fixed: targets?.subcooling_fixed || null,
    targets_subcooling_non_fixed: targets?.subcooling_non_fixed || null,
    targets_superheat_non_fixed: targets?.superheat_non_fixed || null,
    ...(withExtras &&
      asks(project.specialProjectType, 'income') &&
      Boolean(pri_heat_equip_type) && { pri_heat_equip_type }),
  };
}
