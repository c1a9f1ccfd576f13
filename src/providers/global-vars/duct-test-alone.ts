import { isTitle24Type } from './project-types';
import type { ProjectRecord } from './records';

/** A job under the energy code may ask for the duct test alone. Its system is then not measured. */
export function isDuctTestAlone({ specialProjectType, title24 }: ProjectRecord): boolean {
  const asked = title24?.project_information ?? {};
  const measures = asked.refrigerant_charge || asked.airflow || asked.fan_watt;
  return isTitle24Type(specialProjectType) && asked.duct_test === true && !measures;
}
