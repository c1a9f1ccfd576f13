/*
 * Builds the profile form and decides by project type, mode and kind of system which of its blocks
 * are shown. openProfile fills in the defaults when the form begins. On submission the partner
 * firm's project gets a copy of the profile in project.sarnell, and the engine is brought up to
 * date with the new values.
 */
import { UnitText } from '../../../components/entries/unit-text';
import type { Deed, Form, FormBlock } from '../../../components/form/form';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { isPartnerType } from '../../../providers/global-vars/project-types';
import { STAGING } from '../../../providers/global-vars/records';
import { CHARGE_ROWS, coolingRows, isPartner, isRefrigeration } from './cooling-rows';
import type { GasRating } from '../../../providers/engine/formulas/gas-rating';
import { GENERAL_ROWS } from './general-rows';
import { heatingRows } from './heating-rows';
import { openProfile } from './open-profile';
import { RATING_ROWS } from './rating-rows';

/**
 * Names the fold of the cooling block and is also looked up in engine.collapsibles, so the charge
 * and rating blocks depend on that same fold.
 */
const COOLING = 'cooling_profile';
/**
 * A system whose type isn't set yet counts as cooling.
 */
const cools = ({ equipment }: ProjectRecords): boolean => equipment.system_type !== 'Heat Only';
/** Always shown to the partner firm: there, the block holds the whole profile and the choice of the system's type. */
const showsCooling = (records: ProjectRecords): boolean => cools(records) || isPartner(records);

/** The title tells whether the system is benchmarked, which means judged by its own readings from when it ran well. */
function coolingTitle({ vars, key }: ProjectRecords): string {
  // Comes first, so a refrigeration system keeps this title whether it is benchmarked or not.
  if (vars.mode === 'Refrigeration') return 'Refrigeration Profile';
  if (vars.isBenchmarked(key)) return 'Cooling Profile - System Benchmarked';
  return vars.activeProject === STAGING ? 'Cooling Profile' : 'Cooling Profile - System Not Benchmarked';
}

/**
 * In a project the sign is a thumbs-up or an alert. In the quick tests a benchmarked system gets
 * none, and one that isn't gets the alert only if its equipment holds benchmarks.
 */
function benchmarkSign({ vars, key, equipment }: ProjectRecords) {
  const isQuick = vars.activeProject === STAGING;
  if (vars.isBenchmarked(key)) return isQuick ? undefined : { icon: 'thumbs-up', colour: '#89c92e' };
  return isQuick && !equipment.benchmarks ? undefined : { icon: 'alert', colour: '#ffc933' };
}

/** What the partner firm's own steps read of the profile. */
const saveDataToSarnellObject: Deed = ({ type, project, equipment }, { engine }) => {
  if (!isPartnerType(type)) return;
  const targets = equipment.targets ?? {};
  // These turn the targets into text with the decimals of their kind: 11 becomes '11.0', 0.6
  // becomes '0.60', and an emptied target ''.
  const [difference, pressure] = [
    new UnitText(engine, 'temperature_differential1'),
    new UnitText(engine, 'pressurestatic2'),
  ];
  // The old object is spread first, so require_retrofit and system_profile_toggle survive while
  // the fields below replace their earlier values.
  project.sarnell = {
    ...project.sarnell,
    system_type: equipment.system_type,
    nominal_tonnage: equipment.tonnage_nominal,
    metering_device: equipment.metering_device,
    seer: equipment.efficiency_seasonal,
    heating_type: equipment.heat_type,
    refrigerant: equipment.refrigerant?.name,
    nominal_airflow: equipment.airflow_nominal,
    high_eff_evap: equipment.evaporator_high_efficiency ?? undefined,
    target_superheat: difference.toEntry(targets.superheat_non_fixed),
    target_subcool: difference.toEntry(targets.subcooling_non_fixed),
    target_tesp: pressure.toEntry(targets.pressure_static_total_external),
    profile_submitted: true,
  };
};

/** How a project's system should run: what it is, what it should do, and how its maker rated it. */
export function systemProfileForm(rating: GasRating): Form {
  const heating: FormBlock = {
    title: 'Heating Profile',
    fold: 'heating_profile',
    rows: heatingRows(rating),
    // The partner firm picks its heat type within the cooling block.
    shown: (records) => !isRefrigeration(records) && !isPartner(records),
  };
  // The copy for the partner firm stands before 'store' in the submit list, so that what is stored
  // includes it.
  return {
    title: 'System Profile',
    section: 'equipment_information.system_profile',
    viewing: true,
    submitIn: 'footer',
    begin: openProfile,
    submit: [saveDataToSarnellObject, 'flag', 'validate', (_, { engine }) => engine.setActiveDisplay(), 'store'],
    blocks: [
      {
        title: 'General Information',
        fold: 'custom_program_fields',
        rows: GENERAL_ROWS,
        shown: (records) => !isPartner(records),
      },
      { title: coolingTitle, sign: benchmarkSign, fold: COOLING, rows: coolingRows, shown: showsCooling },
      {
        title: 'Refrigerant Charge',
        fold: 'refrigerant_charge',
        rows: CHARGE_ROWS,
        pale: true,
        // A missing entry in collapsibles hides the block just as false does.
        shown: (records, { engine }) => cools(records) && !isPartner(records) && engine.collapsibles[COOLING] === true,
      },
      {
        title: 'Extended Performance Ratings',
        fold: 'extended_performance_ratings',
        rows: RATING_ROWS,
        pale: true,
        // Refrigeration keeps the charge block above but has no extended ratings.
        shown: (records, { engine }) =>
          cools(records) && !isPartner(records) && !isRefrigeration(records) && engine.collapsibles[COOLING] === true,
      },
      heating,
    ],
  };
}
