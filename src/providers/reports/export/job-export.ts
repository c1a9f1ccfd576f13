/*
 * Turns the records of a test into the nested object that is later encoded for the calling app.
 * `jobExport` writes a plain system test and `title24Export` one for the energy code; both build
 * on the same helpers for address, position, equipment and measurements. A missing answer mostly
 * becomes null so that its key stays, while a key left undefined disappears when the object is
 * written as JSON. Since that text follows the order of insertion, moving a line or a spread
 * changes the format.
 */
import { isSet } from '../../engine/formulas/presence';
import { isFixedDevice } from '../../engine/state/mode-and-device';
import { title24Code } from '../../global-vars/project-types';
import { clientOf, customerName, type ReportedSite, type TestRecords, type Unit } from '../report-records';

type Block = Record<string, unknown>;

/** The results of a job as the app that sent it reads them; the order of all keys is part of the format. */
export type JobExport = Record<string, unknown>;

/** 0 is a value. */
const setOrNull = (value: unknown): unknown => (isSet(value) || value === 0 ? value : null);
/**
 * Leaves the decision to `isSet` alone, without the exception for 0 that `setOrNull` makes. An
 * empty text becomes null.
 */
const nonEmptyOrNull = (value: unknown): unknown => (isSet(value) ? value : null);

const address = ({ address, address2, city }: NonNullable<ReportedSite['location']>): Block => ({
  address: nonEmptyOrNull(address),
  address2: nonEmptyOrNull(address2),
  city: nonEmptyOrNull(city),
});

/**
 * Uses `setOrNull` because 0 is a real coordinate, on the equator or the prime meridian.
 */
const position = ({ latitude, longitude }: ReportedSite): Block => ({
  latitude: setOrNull(latitude),
  longitude: setOrNull(longitude),
});

/**
 * This order is also the order of the nine nameplate keys: condenser_make, condenser_model,
 * condenser_serial, then ah_make and so on.
 */
const UNITS: Unit[] = ['condenser', 'ah', 'evaporator'];

/**
 * `afterDevice` goes between the metering device and the line set, where the energy code has its
 * furnace output. Spreading it onto the finished block would put it at the end and break the
 * order.
 */
function equipmentBlock({ test, equipment = {} }: TestRecords, afterDevice: Block = {}): Block {
  const nameplates = UNITS.flatMap((unit) =>
    (['make', 'model', 'serial'] as const).map((part): [string, unknown] => [
      `${unit}_${part}`,
      nonEmptyOrNull(equipment[`${unit}_${part}`]),
    ]),
  );
  return {
    equipment_name: nonEmptyOrNull(equipment.name),
    ahri_certificate_number: nonEmptyOrNull(equipment.ahri_certificate),
    system_type: nonEmptyOrNull(equipment.system_type),
    refrigerant: nonEmptyOrNull(equipment.refrigerant?.name),
    ...Object.fromEntries(nameplates),
    tonnage_nominal: setOrNull(equipment.tonnage_nominal),
    metering_device: setOrNull(test.metering_device),
    ...afterDevice,
    line_set_length: nonEmptyOrNull(equipment.line_set_length),
    liquid_line_diameter: nonEmptyOrNull(equipment.line_set_liquid_line_diameter),
    returns: setOrNull(equipment.filters),
  };
}

/**
 * Without targets the spread adds nothing, so the key is absent and not null.
 */
const systemTest = ({ test: { data, targets } }: TestRecords): Block => ({ ...data, ...(targets && { targets }) });

export function jobExport(records: TestRecords): JobExport {
  const { project, site = {} } = records;
  const { location = {}, customer = {} } = site;
  // Kept out of `address` because the energy code puts its own fixed state between city and zip.
  const region = { state: setOrNull(location.state), zip: setOrNull(location.zip) };
  return {
    job_information: {
      project: { project_name: setOrNull(project.name), notes: setOrNull(project.notes) },
      location: { site_name: setOrNull(site.site_name), ...address(location), ...region, ...position(site) },
      customer: {
        customer_name: nonEmptyOrNull(customerName(customer)),
        customer_email: setOrNull(customer.email),
        customer_phone: setOrNull(customer.phone),
        ...address(location),
        ...region,
        billing_address_same: customer.billing_address_same,
        ...position(site),
      },
      equipment: equipmentBlock(records),
    },
    system_test: systemTest(records),
  };
}

/**
 * Answers come from several places: jurisdiction and owner from the site's project information,
 * permit and rater from the project's. The furnace output is the equipment's own if it has one,
 * otherwise the project's.
 */
export function title24Export(records: TestRecords): JobExport {
  const { test, project, site = {} } = records;
  const { location = {}, title24 = {} } = site;
  const client = clientOf(site);
  const ofSite = title24.project_information ?? {};
  const ofProject = project.title24?.project_information ?? {};
  const system = project.title24_system_information ?? {};
  const ofEquipment = records.equipment?.title24?.system_information ?? {};
  // `||` also covers a null `title24`, which a default in the destructuring would not. With
  // neither block the verdicts come out as "Non-Compliant".
  const { duct_test: ductTest, test_results: results = {} } = test.title24 || {};
  // Anything but the exact text "Pass" fails the whole: "Fail", "--" or a missing result. An empty
  // list would pass, so each call hands over at least one check.
  const verdict = (...checks: (string | null | undefined)[]): string =>
    checks.every((check) => check === 'Pass') ? 'Pass' : 'Non-Compliant';
  // With a piston and "--", temperature split and superheat decide alone; with a TXV the same "--"
  // makes the charge "Non-Compliant". A "Fail" counts behind a fixed device too, since only an
  // absent result is left out.
  const subcooling = results.subcool_pass_non_compliant;
  // Behind a fixed metering device the charge shows in its superheat, and subcooling has no result.
  const hasNoSubcooling = isFixedDevice(test.metering_device) && (!subcooling || subcooling === '--');
  // The verdict of the ordinary duct result; "Pass by Smoke" in the duct test itself takes
  // precedence over it below.
  const ducts = verdict(results.duct_test_pass_non_compliant);
  return {
    job_information: {
      project: {
        name: setOrNull(project.name),
        title_24_type: title24Code(project.specialProjectType) ?? null,
        job_number: setOrNull(ofProject.job_number),
        job_date: setOrNull(ofProject.job_date),
        rater: setOrNull(ofProject.rater),
        permit_number: setOrNull(ofProject.permit_number),
        permit_date: setOrNull(ofProject.permit_date),
        incentive_program: setOrNull(ofProject.incentive_program),
        notes: setOrNull(project.notes),
      },
      location: {
        site_name: setOrNull(site.site_name),
        ...address(location),
        // The energy code is California's.
        state: 'CA',
        zip: setOrNull(location.zip),
        ...position(site),
        building_type: setOrNull(site.building_type),
        square_footage: setOrNull(ofSite.feet_served_by_system),
        jurisdiction: setOrNull(ofSite.jurisdiction),
      },
      customer: {
        client_name: nonEmptyOrNull(client.name),
        client_email: nonEmptyOrNull(client.email),
        client_phone: nonEmptyOrNull(client.phone),
        owner_name: nonEmptyOrNull(ofSite.owner),
        owner_phone: nonEmptyOrNull(ofSite.owner_phone),
      },
      equipment: equipmentBlock(records, {
        furnace_output: nonEmptyOrNull(ofEquipment.furnace_output || system.furnace_output),
      }),
    },
    duct_test: ductTest,
    system_test: {
      ...systemTest(records),
      ...(isSet(system.pspp_hspp) && { static_pressure_probe_placement: system.pspp_hspp }),
      ...(isSet(system.airflow_type) && { airflow_measurement_method: system.airflow_type }),
    },
    test_results: {
      ducts: ductTest?.pass_non_compliant === 'Pass by Smoke' ? 'Pass by Smoke' : ducts,
      airflow: verdict(results.airflow_pass_non_compliant),
      refrigerant_charge: verdict(
        results.temp_split_pass_non_compliant,
        ...(hasNoSubcooling ? [] : [subcooling]),
        results.superheat_pass_non_compliant,
      ),
      fan_efficacy: verdict(results.fan_watt_pass_non_compliant),
    },
  };
}
