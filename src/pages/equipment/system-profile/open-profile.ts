import { isSet } from '../../../providers/engine/formulas/presence';
import { readingOrNaN } from '../../../providers/engine/formulas/loose-numbers';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { isPartnerType } from '../../../providers/global-vars/project-types';
import { allFields, type EquipmentRecord } from '../../../providers/global-vars/records';

/** The conditions under which the trade association rates systems, °F. */
const AHRI = {
  outdoor_dry_bulb_rated: 95,
  temperature_entering_dry_bulb_rated: 80,
  temperature_entering_wet_bulb_rated: 67,
};

const TARGETS = {
  superheat_non_fixed: 10,
  subcooling_non_fixed: 10,
  subcooling_fixed: 10,
  pressure_static_total_external: 0.5,
} as const;

const OUNCES = 16;
const RETROFIT_TONS = 6;

export function performanceConditionChange(equipment: EquipmentRecord): void {
  if (equipment.extended_performance_conditions === 'AHRI') Object.assign(equipment, AHRI);
}

/** What a system holds in all, in whole pounds and the ounces that are left. */
export function calculateTotalCharge(equipment: EquipmentRecord): void {
  const ounces = (pounds: unknown, rest: unknown): number =>
    (parseFloat(String(pounds ?? '')) || 0) * OUNCES + (parseFloat(String(rest ?? '')) || 0);
  const total =
    ounces(equipment.lbsFactoryCharge, equipment.ouncesFactoryCharge) +
    ounces(equipment.lbsAdditional, equipment.ozAdditional);
  Object.assign(equipment, { lbsTotal: Math.floor(total / OUNCES), ozTotal: total % OUNCES });
}

/**
 * Follows the tonnage of the partner firm's systems: large ones get a valve and need the retrofit, small ones have a
 * piston.
 */
export function onChangeTonnage({ type, project, equipment }: ProjectRecords): void {
  const tons = readingOrNaN(equipment.tonnage_nominal);
  if (!isPartnerType(type) || Number.isNaN(tons)) return;
  const isLarge = tons >= RETROFIT_TONS;
  equipment.metering_device = isLarge ? 'TXV' : 'Piston';
  if (project.sarnell) project.sarnell.require_retrofit = isLarge;
}

/**
 * Fills in what a profile begins with. Returns a function that undoes this, for a page that is left without an edit:
 * looking at a profile changes nothing.
 */
export function openProfile(records: ProjectRecords): () => void {
  const { project, equipment } = records;
  const before = { equipment: structuredClone(equipment), sarnell: structuredClone(project.sarnell) };

  if (!isSet(equipment.extended_performance_conditions)) {
    equipment.extended_performance_conditions = 'AHRI';
    performanceConditionChange(equipment);
  }
  const targets = allFields((equipment.targets ??= {}));
  for (const [target, usual] of Object.entries(TARGETS)) if (!isSet(targets[target])) targets[target] = usual;
  project.sarnell = { ...project.sarnell, system_profile_toggle: 'basic' };
  calculateTotalCharge(equipment);
  onChangeTonnage(records);

  const opened = JSON.stringify([equipment, project.sarnell]);
  return () => {
    if (JSON.stringify([equipment, project.sarnell]) !== opened) return;
    for (const field of Object.keys(equipment)) if (!(field in before.equipment)) delete allFields(equipment)[field];
    Object.assign(equipment, before.equipment);
    if (before.sarnell) project.sarnell = before.sarnell;
    else delete project.sarnell;
  };
}
