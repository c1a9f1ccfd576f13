/*
 * Turns a job document of unknown shape into the project, site and equipment records of one job.
 * The parts of `job_information` are read through `Section`, with a default for many of the
 * missing texts, while `arrival` gives the job's name, source and time and the numbers in the
 * site's and system's names. The asked tests become one true or false per flag. The records are
 * only returned here, so storing them is up to the caller.
 */
import { dayText, writeDate } from '../../global-vars/dates';
import { title24Type } from '../../global-vars/project-types';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { isRecord, NAMEPLATES } from '../../global-vars/records';
import { Section } from '../records/job-document';
import { jobName, type Arrival, type JobRecords } from './job-records';

/** The tests that a link asks for, and the flags that say so. Only the first four of a list are read. */
const TESTS = {
  refrigerant_charge: 'refrigerant_charge',
  airflow: 'airflow',
  fan_watt: 'fan_efficacy',
  duct_test: 'ducts',
} as const;
const MOST_TESTS = 4;

/** A job under California's energy code. */
export function title24Job(
  document: unknown,
  testTypes: readonly string[],
  id: string | undefined,
  arrival: Arrival,
): JobRecords {
  // A document that is no record leaves `job` undefined. The four sections are made all the same,
  // so the code below needs no checks of its own.
  const job = isRecord(document) ? document['job_information'] : undefined;
  const [project, location, customer, system] = ['project', 'location', 'customer', 'equipment'].map((name) =>
    Section.of(job, name),
  );
  // Kept whole instead of field by field: the project gets the document's own object, or undefined
  // if `ducts` is no record.
  const ducts = isRecord(job) && isRecord(job['ducts']) ? job['ducts'] : undefined;
  const type = project.text('title_24_type', 'rnc');
  // Any type but 'aor' counts as 'rnc' here, whereas the site's `project_type` keeps the text as
  // it came.
  const specialProjectType = title24Type(type === 'aor' ? 'aor' : 'rnc');
  const tests = testTypes.slice(0, MOST_TESTS);
  // Flag and test can differ in name: ['airflow', 'ducts'] gives `airflow` and `duct_test` true,
  // `refrigerant_charge` and `fan_watt` false.
  const wanted = Object.entries(TESTS).map(([flag, test]) => [flag, tests.includes(test)]);
  const now = writeDate(new Date());
  // '12 Main St' and 'Unit 4' become '12 Main St, Unit 4'. Without a street the address is empty,
  // even if there is a second line.
  const [street, more] = [location.text('address'), location.text('address2')];

  return {
    project: {
      specialProjectType,
      name: jobName(specialProjectType, arrival),
      created_timestamp: now,
      updated_timestamp: now,
      tests: [],
      notes: project.text('notes', ''),
      ...(arrival.source && { source: arrival.source }),
      ...(id && { project_reference_id: id }),
      title24_duct_test: ducts,
      title24: {
        system_information: {},
        project_information: {
          job_date: dayText(arrival.time),
          ...Object.fromEntries(wanted),
          ...project.texts(['job_number', 'rater', 'permit_number', 'permit_date', 'incentive_program'], ''),
        },
      },
    },
    site: {
      location: {
        address: street ? [street, more].filter(Boolean).join(', ') : '',
        ...location.texts(['city', 'state', 'zip'], ''),
      },
      building_type: location.text('building_type', ''),
      customer: customer.texts(['name', 'phone', 'email']),
      title24_project_information: {},
      title24: {
        project_information: {
          project_type: type,
          feet_served_by_system: location.text('square_footage', ''),
          jurisdiction: location.text('jurisdiction', ''),
          ...customer.texts(['client_name', 'client_phone'], ''),
          owner: customer.text('owner_name', ''),
          owner_phone: customer.text('owner_phone', ''),
        },
        system_information: {},
      },
      site_name: `Site ${arrival.sites}`,
      latitude: location.degrees('latitude'),
      longitude: location.degrees('longitude'),
    },
    equipment: {
      ...defaultEquipment(),
      name: system.text('equipment_name', `System ${arrival.systems}`),
      ahri_certificate: system.text('ahri_certificate_number'),
      // The energy code's forms go back to the app that sent the job: the refrigerant stays as it was written there.
      refrigerant: arrival.refrigerant(system.text('refrigerant'), true),
      system_type: system.text('system_type', 'Split'),
      tonnage_nominal: '',
      ...system.texts([...NAMEPLATES, 'heat_type', 'fuel_type', 'gas_output_rated']),
      title24: { system_information: {} },
    },
  };
}
