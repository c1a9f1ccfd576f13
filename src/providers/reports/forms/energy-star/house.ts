/*
 * Fills the head of the first sheet: contractor, customer, address and the design of the house.
 * Facts about the job are read from the project and facts about the house from the site. Either
 * may lack its Energy Star record, and its lines and boxes then stay empty. The functions in the
 * table run only when the page is drawn.
 */
import { isSet } from '../../../engine/formulas/presence';
import { customerName, type TestRecords } from '../../report-records';
import { box, heading, line, MARGIN, text, type Asks, type Field } from './fields';

/**
 * The empty object lets callers read a field without a check of their own; the field is then
 * undefined.
 */
const ofContractor = ({ project }: TestRecords) => project.energystar?.project_information ?? {};
const ofHouse = ({ site }: TestRecords) => site?.energystar?.project_information ?? {};
/** Stored as a moment; printed as the day that it is here. */
function jobDate(records: TestRecords): string {
  // An absent date turns into the text "undefined", which does not parse, so the line stays empty.
  // Without String, a null would become the first day of 1970.
  const date = new Date(String(ofContractor(records).job_date));
  // The getters give local time, so a job stored for 23:30 on January 5 here prints 1/5/2021, even
  // where it is the next day in UTC. Months count from 0, hence the 1.
  return Number.isNaN(date.getTime()) ? '' : `${date.getMonth() + 1}/${date.getDate()}/${date.getFullYear()}`;
}

const street = ({ site }: TestRecords): string => {
  const { address, address2 } = site?.location ?? {};
  // A second address line prints only behind a first one. The filter drops it where it is not set,
  // so that no blank trails.
  return address ? [address, address2].filter(isSet).join(' ') : '';
};
/**
 * One stored value is compared with one name for each box, so at most one of the area boxes is
 * ticked.
 */
const serves =
  (area: string): Asks =>
  (records) =>
    ofHouse(records).area_served === area;
const designedAs =
  (type: string): Asks =>
  (records) =>
    ofHouse(records).house_plan_design_type === type;

/**
 * The texts beside "Other" and "Group, number" depend on their box as well as on their own field,
 * so an answer left from an earlier choice is not printed.
 */
export const HOUSE: Field[] = [
  { label: 'HVAC commissioning checklist', x: MARGIN, y: 0.8, as: 'title' },
  { label: 'Energy Star project', x: MARGIN, y: 1.08 },
  { label: 'First column of boxes: measured with an instrument, or fulfilled.', x: MARGIN, y: 1.5, as: 'small' },
  {
    label: 'Second column: not measured, not fulfilled, or not needed for this metering device.',
    x: MARGIN,
    y: 1.66,
    as: 'small',
  },
  {
    label: 'Temperatures in °F, refrigerant pressures in psig, static pressures in inH2O.',
    x: MARGIN,
    y: 1.82,
    as: 'small',
  },
  heading('1  Contractor and house', 2.45),
  line('Contractor', 1.625, 2.75, 2, (records) => text(ofContractor(records).contractor_name)),
  line('Company', 4.625, 2.75, 2.1, (records) => text(ofContractor(records).contractor_company)),
  line('Date', 7.26, 2.75, 0.8, jobDate),
  { label: 'Credentialed by', x: MARGIN, y: 2.9 },
  box('ACCA', 4.02, 2.75, (records) => isSet(ofContractor(records).credentialed_acca)),
  box('Advanced Energy', 4.9, 2.75, (records) => isSet(ofContractor(records).credentialed_advanced_energy)),
  box('NYSERDA', 6.38, 2.75, (records) => isSet(ofContractor(records).credentialed_nyserda)),
  line('Customer', 1.81, 3.118, 6.2, ({ site }) => customerName(site?.customer)),
  line('Address', 1.52, 3.32, 2.25, street),
  line('City', 4.17, 3.32, 1.75, ({ site }) => text(site?.location?.city)),
  line('State', 6.41, 3.32, 0.65, ({ site }) => text(site?.location?.state)),
  line('Zip', 7.44, 3.32, 0.6, ({ site }) => text(site?.location?.zip)),
  { label: 'HVAC design report', x: MARGIN, y: 3.473 },
  box('verified', 6.52, 3.325, (records) => isSet(ofHouse(records).hvac_design_report_verified)),
  { label: 'Area that the system serves', x: MARGIN, y: 3.678 },
  box('Whole house', 4, 3.53, serves('whole-house')),
  box('Upper level', 4.89, 3.53, serves('upper-level')),
  box('Lower level', 5.7, 3.53, serves('lower-level')),
  box('Other', 6.51, 3.53, serves('other')),
  line('', 7.05, 3.7, 1, (records) => (serves('other')(records) ? text(ofHouse(records).area_served_other) : '')),
  line('House plan', 3.35, 3.89, 1.7, (records) => text(ofHouse(records).house_plan)),
  box('Site-specific', 5.19, 3.71, designedAs('site-specific')),
  box('Group, number', 6.41, 3.71, designedAs('group-design')),
  line('', 7.43, 3.89, 0.6, (records) =>
    designedAs('group-design')(records) ? text(ofHouse(records).house_plan_group_design_number) : '',
  ),
];
