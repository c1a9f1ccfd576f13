/*
 * Checks where pages lead and what they leave behind. Most tests are tables: a line names a page,
 * a project and an action, and the test opens the page with openPage, carries the action out and
 * compares the outcome with the text in the table. The evidence comes from what openPage returns:
 * went holds the places led to and the questions asked, changes() what became different in the
 * records. Records such as job, old, house and unit are referred to by their keys. Single tests at
 * the end cover added sites and systems, registration, the partner's steps and the page names.
 */
import { expect, it, vi } from 'vitest';
import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { visitOf } from '../../providers/global-vars/quick-tests/quick-tests';
import { isRecord, type EquipmentRecord, type ProjectRecord } from '../../providers/global-vars/records';
import type { PageName } from '../../providers/navigation/page-names';
import { openPage, standInForBrowser } from './open-page.fixture';
import { PAGES } from '.';

// Called while the module loads, so it is in place before the first test opens a page.
standInForBrowser();

/** How each of these pages lists its rows, and what a tap on one calls. */
const LISTS = {
  SpecialTests: ['sections', 'open'],
  TasksPage: ['tasks', 'open'],
  TuneUpPage: ['groups', 'goToSubPage', 'key'],
  CustomerPage: ['forms', 'goToPage', 'page'],
  EquipmentPage: ['forms', 'goToPage', 'page'],
} satisfies Partial<Record<PageName, [list: string, tap: string, by?: string]>>;

/**
 * With this test type the system tests of VUZO IEMF are titled Gas Furnace System Test In and Out;
 * without it they are the A/C System Test In and Out.
 */
const furnace = { test_type: 'Gas Furnace' };
/**
 * Turns on the longer path of the partner's steps. With it recover is followed by controls and
 * driers_seals; without it recover leads directly to leak_check.
 */
const retrofit = { sarnell: { require_retrofit: true } };

/** A project's type | a row's title | the line below it | where a tap leads. */
const WAYS: [keyof typeof LISTS, params: object, project: ProjectRecord, rows: string][] = [
  [
    'SpecialTests',
    {},
    retrofit,
    `
RAZ | Pre-Check Tasks | Test Duct Leakage and A/C | TasksPage type=measurement preTest=true
RAZ | Project | Details about the project | SpecialTestsProjectInfoPage
efficiency | Project Notes | Notes about the project | SpecialTestsProjectInfoPage
efficiency | Job Site | Contacts, Address & Building Information | CustomerPage project=job
DozidadUzede | Job Site | Contact and Address | CustomerPage project=job
efficiency | Equipment Information & System Profile | Enter details about the system | EquipmentPage project=job
RAZ | Tasks | Measure leakage and seal ducts | TasksPage type=measurement preTest=false
Dozevuz Arezozizave | Tasks | System Installation & Commissioning | TasksPage type=measurement preTest=false
Energy Star | Measurements | Take snapshot for Energy Star | TuneUpPage type=measurement actionSet=measurement
DozidadUzede | Measurements | Take snapshot for Zevar Predict | TuneUpPage type=measurement actionSet=measurement
Title 24 - AOR | Measurements | Measure leakage and seal ducts | TasksPage type=measurement preTest=false
Refrigeration | Measurements | Take measurements of system | TuneUpPage actionSet=measurement
Brandvik - Upflow Split | Cooling Measurements | Take measurements of cooling system | TuneUpPage actionSet=measurement brandvikMeasurementType=cooling in efficiency
Brandvik - Upflow Split | Heating Measurements | Take measurements of heating system | TuneUpPage actionSet=measurement brandvikMeasurementType=heating in Heat Pump
Brandvik - Upflow Gas Split | Heating Measurements | Take measurements of heating system | TuneUpPage actionSet=measurement brandvikMeasurementType=heating in Gas Furnace
efficiency | Quick Tests | Perform various tests on the system | QuickTestsPage project=job testType=System Test
nist-efficiency | Quick Tests | Perform various tests on the system | QuickTestsPage project=job testType=Non-Invasive System Test
nist-efficiency-hp | Photo Documentation | Take photos of the equipment and job site | PhotoDocumentationPage project=job testType=Non-Invasive Heat Pump System Test
VUZO IEMF | Invoice | Take a photo of the invoice | ReviewPage
Dozevuz Arezozizave | Review | Review test results & corrective actions | ReviewPage
Vuvaziz Azuvozuv - HES | Review | Review test results & corrective actions | CustomerReviewPage
Sarnell | Baseline | | SarnellPage section=baseline
Sarnell | Recover | | SarnellPage section=recover
Sarnell | Prep For Retrofit | | SarnellPage section=retrofit
Sarnell | Quick Tests | | SarnellPage section=tests
Sarnell | Charge | | tab home
Sarnell | Label | | SarnellPage section=label`,
  ],
  [
    'TasksPage',
    { preTest: false, actionSet: 'sarnell-tasks' },
    {},
    `
Sarnell | Pressure Leak Test | Pressure temperature compensated test | CorrectiveActionPage preTest=false sarnellSection=leak-test
Sarnell | Evacuation | Zephlon evacuation log | CorrectiveActionPage preTest=false sarnellSection=evacuation
RAZ | System Profile | Enter information about the system | EquipmentSystemProfileModal project=job preTest=false
RAZ | Corrective Actions | Log what was done to the system | CorrectiveActionPage preTest=false
REDozezu - Midstream | Work Done | Verify work that was completed | CorrectiveActionPage preTest=false
Title 24 - AOR | Duct Test | Perform a duct test | VozModalSubpageDuctTestPage isPushed=true preTest=false
VUZO IEMF | A/C System Test In | Take and save system measurements | TuneUpPage type=test in preTest=false furnace=false for test_in
VUZO IEMF | A/C System Test Out | Take and save system measurements | TuneUpPage type=test out preTest=false furnace=false for test_out`,
  ],
  [
    'TasksPage',
    { preTest: true },
    furnace,
    `
RAZ | Return Duct Leakage Test | Perform a duct test | VozModalSubpageDuctLeakagePage isPushed=true preTest=true`,
  ],
  [
    'TasksPage',
    { preTest: false },
    furnace,
    `
VUZO IEMF | Gas Furnace System Test In | Take and save system measurements | TuneUpPage type=test in preTest=false furnace=true for test_in
VUZO IEMF | Gas Furnace System Test Out | Take and save system measurements | TuneUpPage type=test out preTest=false furnace=true for test_out`,
  ],
  [
    'TuneUpPage',
    { type: 'test out', preTest: false },
    {},
    `
RAZ | Outdoor Measurements | | VozModalSubpageOutdoorMeasurementsPage isPushed=true preTest=false testSection=ac_system_test_out
RAZ | Indoor Measurements | | VozModalSubpageIndoorMeasurementsPage isPushed=true preTest=false testSection=ac_system_test_out
RAZ | Electrical Measurements | | VozModalSubpageElectricalMeasurementsPage isPushed=true preTest=false testSection=ac_system_test_out
RAZ | Performance Calculations | | VozModalSubpagePerformanceCalculationsPage isPushed=true preTest=false testSection=ac_system_test_out
RAZ | Diagnostics | | VozModalSubpageDiagnosticsPage isPushed=true
RAZ | Weather Conditions | | VozModalSubpageWeatherConditionsPage isPushed=true`,
  ],
  [
    'TuneUpPage',
    { type: 'test in', preTest: false, furnace: true },
    {},
    `
VUZO IEMF | Ambient CO Test & Inspection | | VozModalSubpageTemperaturePressurePage isPushed=true type=Ambient CO preTest=false testSection=gas_furnace_system_test_in
VUZO IEMF | Pressure Measurements | | VozModalSubpageTemperaturePressurePage isPushed=true type=Pressures preTest=false testSection=gas_furnace_system_test_in
VUZO IEMF | Combustion Measurements | | VozModalSubpageCombustionPage isPushed=true preTest=false testSection=gas_furnace_system_test_in
VUZO IEMF | Temperature Measurements | | VozModalSubpageTemperaturePressurePage isPushed=true type=Temperatures preTest=false testSection=gas_furnace_system_test_in
VUZO IEMF | Electrical Measurements | | VozModalSubpageTemperaturePressurePage isPushed=true type=Electrical preTest=false testSection=gas_furnace_system_test_in`,
  ],
  [
    'TuneUpPage',
    { actionSet: 'measurement', furnace: true },
    {},
    `
Gas Furnace Test | Gas Input & Manifold Pressure | | VozModalSubpageClockMeterPage isPushed=true testSection=measurements`,
  ],
  [
    'CustomerPage',
    { project: 'job' },
    {},
    `
RAZ | Customer Information | Address and contact details | SiteCustomerModal project=job
RAZ | Building Information | Information about the dwelling | SiteBuildModal project=job
RAZ | Utility Information | Account and meter numbers | SiteUtilityModal project=job`,
  ],
  [
    'EquipmentPage',
    { project: 'job' },
    {},
    `
RAZ | System Information | Setup, Models and Serial Numbers | EquipmentModelsSerialsPage project=job lastPage=equipment
Title 24 - AOR | Title 24 Information | Equipment information required for Title 24 program | EquipmentTitle24Modal project=job lastPage=equipment
RAZ | Current Condition | Evaluate the current condition of the system | EquipmentCurrentModal project=job lastPage=equipment
REDozezu - Midstream | Photo Documentation | Take photos of equipment | EquipmentCurrentModal project=job lastPage=equipment
DozidadUzede | Zevar Predict ID | Photo Documentation | EquipmentCurrentModal project=job lastPage=equipment
RAZ | System Profile | Information about how the system should run | EquipmentSystemProfileModal project=job lastPage=equipment
REDozezu - Midstream | Installation Information | Specifics on how the system is installed | EquipmentInstallModal project=job lastPage=equipment
RAZ | Electrical Information | System electricity requirements | EquipmentElectricModal project=job lastPage=equipment`,
  ],
];

// The page is opened once for each line, because the project type, which decides the rows, stands
// at the line's start. The row with the line's title is tapped, and the line is then written anew
// from the row and the route. Comparing whole lists shows all wrong lines of a page in one
// failure.
it.each(WAYS)('%s with %o, of a project with %o: each row leads where it says', async (name, params, project, rows) => {
  // The third item names the field of the row that is passed to the tap; without it the whole row
  // is passed. TuneUpPage gets row.key, TasksPage the row.
  const [list, tap, by] = LISTS[name] as [string, string, string?];
  const led: string[] = [];
  const expected = rows.trim().split('\n');
  for (const line of expected) {
    const [type, title] = line.split(' | ');
    const records = { ...project, specialProjectType: type };
    // SpecialTests takes the line's type as its parameter, so the empty params in its table entry
    // are not used; the other pages get theirs from the table.
    const opened = await openPage(name, name === 'SpecialTests' ? { type } : params, records);
    const row = opened.page[list].find((one: { title: string }) => one.title === title);
    // A missing row is not tapped. Its empty title then makes the comparison fail, instead of an
    // exception that would hide the remaining lines.
    if (row) await opened.page[tap](by ? row[by] : row);
    const { engine, vars } = opened;
    // Only Brandvik rows note the mode. The set merges the engine's mode with the global one: if
    // both are efficiency this gives "in efficiency", and if they differ both are listed, which
    // matches no expected line.
    const mode = type.startsWith('Brandvik') && [...new Set(['in', engine.mode, vars.mode])].join(' ');
    const half = opened.project.snapshot_being_taken;
    const way = [...opened.went, mode, half && `for ${half}`].filter(Boolean).join(' ');
    // A row with nothing below its title would leave two blanks between the bars; they are reduced
    // to the single one that the table has, as in "Baseline | |".
    led.push([type, row?.title, row?.line, way].join(' | ').replace('|  |', '| |'));
  }
  expect(led).toEqual(expected);
});

// The page must judge the project it was opened for. Its forms are recorded, then another project
// with another type and template is made active, and judging again must give the same forms and
// marks without changing a record.
it.each<[PageName, type: string]>([
  ['CustomerPage', 'RAZ'],
  ['CustomerPage', 'efficiency'],
  ['EquipmentPage', 'Title 24 - AOR'],
])('%s of a project of the type %s has its own forms and marks, also beside an active one', async (name, type) => {
  const submitted = { utility_information_submitted: true, title_24_information_submitted: true };
  const { page, template, vars, changes } = await openPage(
    name,
    { project: 'job' },
    { specialProjectType: type, ...submitted },
  );
  // Put on the site after opening, so the project is validated again before the forms are read.
  vars.sites['house'].zuz = { customer_meter_id: 'M-1' };
  template.validateProject();
  const forms = page.forms;
  // This type differs from all three in the table, so that judging by the active project would use
  // the wrong one.
  vars.projects['old'].specialProjectType = 'DozidadUzede';
  vars.activeProject = 'old';
  await template.setTemplate('DozidadUzede');
  // Taken after the switch, so that only what judgeOwn changes can make a difference.
  const before = changes();
  await page.judgeOwn();
  expect(page.forms).toEqual(forms);
  expect(changes()).toEqual(before);
});

/** What is complete, of the template or the project | the one row that is marked as done then. */
const MARKS: [keyof typeof LISTS, type: string, params: object, rows: string][] = [
  [
    'SpecialTests',
    'RAZ',
    { type: 'RAZ' },
    `
precheck_tasks | Pre-Check Tasks
project | Project
job_site | Job Site
equipment_information | Equipment Information & System Profile
tasks | Tasks
review | Review`,
  ],
  [
    'SpecialTests',
    'Brandvik - Upflow Split',
    { type: 'Brandvik - Upflow Split' },
    `
project_notes | Project Notes
cooling_measurements_completed | Cooling Measurements
skip_cooling | Cooling Measurements
heating_measurements_completed | Heating Measurements
skip_heating | Heating Measurements
quick_tests_completed | Quick Tests
photo_documentation_submitted | Photo Documentation`,
  ],
  [
    'SpecialTests',
    'Sarnell',
    { type: 'Sarnell' },
    `
baseline | Baseline
recover | Recover
tests | Quick Tests
charge | Charge
label | Label`,
  ],
  ['SpecialTests', 'Energy Star', { type: 'Energy Star' }, 'measurements_completed | Measurements'],
  ['SpecialTests', 'Title 24 - AOR', { type: 'Title 24 - AOR' }, 'tasks | Measurements'],
  [
    'TasksPage',
    'VUZO Whole House',
    { preTest: false },
    `
tasks.system_profile | System Profile
ac_system_test_in_completed | A/C System Test In
tasks.corrective_actions | Corrective Actions
ac_system_test_out_completed | A/C System Test Out`,
  ],
  [
    'TasksPage',
    'Sarnell',
    { preTest: false, actionSet: 'sarnell-tasks' },
    `
sarnell_leak_test_completed | Pressure Leak Test
sarnell_evacuation_completed | Evacuation`,
  ],
  [
    'TuneUpPage',
    'RAZ',
    { type: 'test out' },
    `
test_out_outdoor_measurements_completed | Outdoor Measurements
test_out_indoor_measurements_completed | Indoor Measurements
test_out_electrical_measurements_completed | Electrical Measurements
test_out_performance_calculations_completed | Performance Calculations`,
  ],
  [
    'TuneUpPage',
    'Gas Furnace Test',
    { furnace: true },
    `
test_in_ambient_measurements_completed | Ambient CO Test & Inspection
test_in_pressure_measurements_completed | Pressure Measurements
test_in_gas_measurements_completed | Gas Input & Manifold Pressure
test_in_combustion_measurements_completed | Combustion Measurements
test_in_temperature_measurements_completed | Temperature Measurements
test_in_electrical_gas_measurements_completed | Electrical Measurements`,
  ],
  [
    'CustomerPage',
    'RAZ',
    { project: 'job' },
    `
job_site.customer_information | Customer Information
job_site.building_information | Building Information
job_site.utility_information | Utility Information`,
  ],
  [
    'EquipmentPage',
    'REDozezu - Midstream',
    { project: 'job' },
    `
equipment_information.system_information | System Information
equipment_information.current_condition | Photo Documentation
equipment_information.system_profile | System Profile
equipment_information.installation_information | Installation Information
equipment_information.electrical_information | Electrical Information`,
  ],
];

// For each line one thing is completed and the titles of all done rows are collected. A second
// marked row would add a title to the line, so the test shows both that the right row is marked
// and that no other one is.
it.each(MARKS)('%s of %s, with %o: each row is marked by its own work', async (name, type, params, rows) => {
  const expected = rows.trim().split('\n');
  const marked: string[] = [];
  for (const what of expected.map((line) => line.split(' | ')[0])) {
    const { page, template, project: opened } = await openPage(name, params, { specialProjectType: type });
    const parts = (entry: object) => Object.values(entry).filter(isRecord);
    // Clears the template's entries and the records directly inside them, so that nothing that was
    // complete on opening can mark a row. The two levels cover a key such as tasks as well as a
    // dotted one such as tasks.system_profile.
    for (const entry of parts(template.data).flatMap((one) => [one, ...parts(one)])) entry['complete'] = false;
    // The whole key, dots included, is looked up in the template. Where the template has no such
    // entry, the key is taken as a flag of the project and set to true there.
    const entry = template.entry(what);
    if (entry) entry.complete = true;
    else Object.assign(opened, { [what]: true });
    const list: { title: string; mark?: string }[] = page[LISTS[name][0]];
    // TuneUpPage works out its marks through markOf; the rows of the other pages carry theirs.
    const done = list.filter((row) => (name === 'TuneUpPage' ? page.markOf(row) : row.mark) === 'done');
    marked.push([what, ...done.map(({ title }) => title)].join(' | '));
  }
  expect(marked).toEqual(expected);
});

const project = 'job';
const tests = [{ test_name: 'Before' }, { test_name: 'After' }];
/**
 * Without final_decay_vacuum, submitting only leads back; with it added,
 * zephlon_evacuation_completed=true is noted as well.
 */
const evacuated = { evacuation_time: '1', decay_time: '2', ultimate_vacuum: '3' };

/** What is called on a page, with "Yes" to each question, and what it leaves: where it leads, and what it notes of the project. */
const DEEDS: [PageName, params: object, ProjectRecord, call: string, result: string][] = [
  ['SpecialTests', { type: 'efficiency' }, { siteKey: '' }, 'goToSite', 'SiteSelectPage project=job lastPage=project'],
  [
    'SpecialTests',
    { type: 'efficiency' },
    { equipmentKey: '' },
    'goToEquipment',
    'EquipmentSelectPage project=job lastPage=project',
  ],
  ['SpecialTests', { type: 'Sarnell' }, {}, 'goToCustomer', 'SiteCustomerModal project=job'],
  ['SpecialTests', { type: 'Title 24 - AOR' }, {}, 'viewReports', 'ProjectPage project=job'],
  // Each has lost an answer since its button appeared
  ['SpecialTests', {}, { specialProjectType: 'RAZ', tests: [{}, {}, {}] }, 'confirmSubmit', '"Cannot Submit"'],
  ['SpecialTests', {}, { specialProjectType: 'Sarnell' }, 'submitSarnell', '"Cannot Submit"'],
  ['SpecialTests', {}, { specialProjectType: 'Brandvik - Upflow Split' }, 'submitBrandvik', '"Cannot Submit"'],

  ['QuickTestsPage', {}, {}, 'navigateTo EvacuatePage', 'EvacuatePage project=job section=evacuation'],
  ['QuickTestsPage', {}, {}, 'navigateTo LeakCheck', 'EvacuatePage project=job section=leak_check'],
  [
    'QuickTestsPage',
    {},
    {},
    'navigateTo VozModalSubpageDuctLeakagePage',
    'VozModalSubpageDuctLeakagePage isPushed=true preTest=false',
  ],
  ['EvacuatePage', { project, section: 'evacuation' }, {}, 'skip', 'back, zephlon_evacuation_skipped=true'],
  ['EvacuatePage', { project, section: 'leak_check' }, {}, 'skip', 'back, leak_test_skipped=true'],
  [
    'EvacuatePage',
    { project, section: 'evacuation' },
    { ...evacuated, final_decay_vacuum: '4' },
    'submit',
    'back, zephlon_evacuation_completed=true',
  ],
  ['EvacuatePage', { project, section: 'evacuation' }, evacuated, 'submit', 'back'],

  ['ReviewPage', {}, {}, 'routeSarnellAction verification', 'sarnell_verification_completed=true'],
  ['ReviewPage', {}, {}, 'routeSarnellAction report', 'sarnell_report_completed=true'],
  ['ReviewPage', {}, {}, 'submit', 'back, review_submitted=true'],
  ['ReviewPage', {}, {}, 'nextPage', 'CustomerReviewPage'],
  ['CustomerReviewPage', {}, {}, 'submit', 'back, review_submitted=true'],
  ['CustomerReviewPage', {}, {}, 'closeModal', 'back'],
  ['CustomerReviewPage', {}, {}, 'goToSignature pm', 'SignaturePage type=pm'],
  ['PhotoDocumentationPage', {}, {}, 'submit', 'back, photo_documentation_submitted=true'],
  ['TuneUpPage', { brandvikMeasurementType: 'heating' }, {}, 'toggleSkipMeasurements true', 'back, skip_heating=true'],
  ['TuneUpPage', { brandvikMeasurementType: 'cooling' }, {}, 'toggleSkipMeasurements true', 'back, skip_cooling=true'],
  ['TuneUpPage', {}, {}, 'switchActiveMode', 'ActiveModePage'],

  ['ProjectPage', { project }, {}, 'goToSite', 'CustomerPage project=job'],
  ['ProjectPage', { project }, {}, 'goToEquipment', 'EquipmentPage project=job'],
  ['ProjectPage', { project }, { siteKey: '' }, 'goToSite', 'SiteSelectPage project=job lastPage=project'],
  [
    'ProjectPage',
    { project },
    { equipmentKey: '' },
    'goToEquipment',
    'EquipmentSelectPage project=job lastPage=project',
  ],
  ['ProjectPage', { project }, {}, 'modalNotes', 'NotesPage id=job type=project'],
  ['ProjectPage', { project }, {}, 'openReport photos', '"No Photos"'],
  ['ProjectPage', { project }, {}, 'viewReport photos', 'PhotoDocumentationPage project=job'],
  ['ProjectPage', { project }, {}, 'viewReport evacuation', 'EvacuatePage project=job'],
  [
    'ProjectPage',
    { project },
    { tests },
    'deleteOne tests.1',
    '"Delete Record", tests=[{"test_name":"Before"}], test_in_snapshot_taken=true',
  ],
  [
    'ProjectPage',
    { project },
    { tests, specialProjectType: 'REDozezu - Midstream' },
    'deleteOne tests.1',
    `"Can't Delete"`,
  ],
  ['SiteSelectPage', { project }, {}, 'newSiteSelect other', 'back, siteKey=other'],
  [
    'EquipmentSelectPage',
    { project },
    {},
    'newEquipmentSelect other',
    'back, equipmentKey=other, records_left={"unit":"other"}',
  ],
  [
    'EquipmentSelectPage',
    { project },
    { specialProjectType: 'Refrigeration' },
    'newEquipmentSelect other',
    'back, equipmentKey=other, records_left={"unit":"other"}, lockLevel=2',
  ],
  ['CustomerPage', { project }, {}, 'siteSelect', 'SiteSelectPage project=job lastPage=customer'],

  ['ProjectSelectPage', {}, {}, 'deleteOne old', '"Delete Project", old.name gone'],
  ['RecordsPage', {}, {}, 'recordSelected old', 'ProjectPage project=old'],
  ['RecordsPage', {}, {}, 'deleteOne old', '"Delete Record", old.name gone'],
  // The list opens with the active project's page.
  ['ProjectsPage', {}, {}, 'projectSelected old', 'ProjectPage project=job, ProjectPage project=old'],
  ['ProjectsPage', {}, {}, 'deleteOne old', 'ProjectPage project=job, "Delete Record", old.name gone'],
  ['ProjectsPage', {}, {}, 'deleteOne job', 'ProjectPage project=job, "Project is Active"'],
  ['ProjectsPage', {}, {}, 'toTests', 'ProjectPage project=job, tab project'],

  ['ModesPage', {}, {}, 'currentModeClicked efficiency', 'TestModesPage fromProjectInfoSection=true mode=efficiency'],
  ['ModesPage', {}, {}, 'currentProjectClicked', 'ProjectSelectPage'],
  ['DevicesPage', {}, {}, 'addTool', 'NewDevicePage'],
  ['DevicesPage', {}, {}, 'scanForAll', 'BtScanModalPage'],
  ['DevicesPage', {}, {}, 'showSafety', 'DezoradDisclaimerPage'],
  ['NewDevicePage', {}, {}, 'scan zephlon', 'BtScanModalPage scanType=zephlon'],
  ['NewDevicePage', { modal: true }, {}, 'closeModal', 'back'],
  ['TestModesPage', { modal: true }, {}, 'alertNewProject RAZ', '"Create New Project"'],
  ['AboutPage', {}, {}, 'viewUpdateNotes', 'VOZUpdatePage'],

  ['SarnellPage', { section: 'baseline' }, {}, 'changeSection profile', 'EquipmentSystemProfileModal project=job'],
  [
    'SarnellPage',
    { section: 'baseline' },
    {},
    'changeSection baseline_charge',
    'TuneUpPage type=test in sarnellSection=baseline_charge',
  ],
];

/** The partner's steps: where "Next" and "Last" lead from each, with a retrofit and without. */
const STEPS = `
baseline_airflow | recover | baseline_airflow | recover | baseline_airflow
recover | controls | baseline_airflow | leak_check | baseline_airflow
controls | driers_seals | recover
driers_seals | leak_check | controls
leak_check | evacuate | driers_seals | evacuate | recover
evacuate | label | leak_check | label | leak_check
label | label | evacuate | label | evacuate`;

// Runs one call and writes its effects as one text: first the places and questions in the order of
// went, then the changes, joined by commas. "back, review_submitted=true" thus means one step back
// and one changed field, and a further effect of either kind makes the text differ.
it.each(DEEDS)('%s with %o, of a project with %o: %s', async (name, params, record, call, result) => {
  const { page, went, changes, vars, project: opened } = await openPage(name, params, record, 'Yes');
  // Spied on after opening, so that storing done while the page opens does not count.
  const store = vi.spyOn(vars, 'storeProjectStructure');
  const [method, argument] = call.split(' ');
  // An argument with a dot, such as tests.1, names a list of the project and a place in it.
  const [list, at] = argument?.split('.') ?? [];
  // tests.1 passes the project's second test itself, "true" becomes the boolean, and other text is
  // passed as it stands. Without an argument the method gets undefined.
  await page[method](at ? (opened[list as 'tests'] ?? [])[Number(at)] : argument === 'true' || argument);
  expect([...went, ...changes()].join(', ')).toBe(result);
  // These two are stored with the review.
  if (changes().length && method !== 'routeSarnellAction') expect(store).toHaveBeenCalled();
});

// The last column lists who holds the choice afterwards. The Voz pages and the Equipment pages
// offer the same four fields but differ in where the choice is kept, and each must go back exactly
// once.
it.each<[PageName, chosen: string, field: keyof EquipmentRecord & keyof RAVAzedavo, keptBy: string]>([
  ['VozModalSubpageEfficiencyPage', '10-12', 'efficiency_seasonal', 'engine, system'],
  ['VozModalSubpageNominalAirflowPage', '350', 'airflow_nominal', 'engine, system'],
  ['VozModalSubpageMeteringDevicePage', 'Fixed Orifice', 'metering_device', 'engine, system'],
  ['VozModalSubpageRefrigerantsPage', 'R22', 'refrigerant', 'engine'],
  ['EquipmentEfficiencyPage', '17+', 'efficiency_seasonal', 'system'],
  ['EquipmentNominalAirflowPage', '450', 'airflow_nominal', 'system'],
  ['EquipmentMeteringDevicePage', 'EXV', 'metering_device', 'system'],
  ['EquipmentRefrigerantsPage', 'R32', 'refrigerant', 'engine, system'],
])('%s: "%s" is the %s of: %s', async (name, chosen, field, keptBy) => {
  const { page, went, vars, engine } = await openPage(name, { project, isPushed: true });
  await page.choose(chosen);
  // A choice may be kept as a plain value or as a record with a name; both are reduced to what can
  // be compared with the chosen text.
  const nameOf = (value: unknown) => (isRecord(value) ? value['name'] : value);
  // The page that opens the list of refrigerants stores the choice itself.
  const keepers = Object.entries({ engine: engine[field], system: vars.equipmentOf()?.[field] });
  // Lists the holders whose value equals the choice, in the order engine, system. For R22 only
  // engine remains, so the system record must not have the choice at this point.
  expect(keepers.flatMap(([who, value]) => (nameOf(value) === chosen ? who : [])).join(', ')).toBe(keptBy);
  expect(went).toEqual(['back']);
});

// The question must have been asked, and "No" must leave the records as they were.
it.each<[PageName, string]>([
  ['ProjectPage', 'tests.1'],
  ['ProjectsPage', 'old'],
  ['RecordsPage', 'old'],
  ['ProjectSelectPage', 'old'],
  ['SitesPage', 'unused'],
])('%s deletes nothing without a "Yes"', async (name, what) => {
  const { page, went, changes, project: opened } = await openPage(name, { project }, { tests }, 'No');
  await page.deleteOne(what === 'tests.1' ? opened.tests?.[1] : what);
  // Only the last entry of went is looked at, since ProjectsPage already leads to a project's page
  // on opening.
  expect([went.at(-1), changes()]).toEqual([expect.stringMatching(/^"Delete/), []]);
});

// Adding a site from SitesPage leaves the job with its site and system; from SiteSelectPage its
// site key changes and the system stays. In both cases setActiveDisplay must not be called on the
// engine.
it.each<[PageName, kept: string]>([
  ['SitesPage', 'house unit'],
  ['SiteSelectPage', 'unit'],
])('%s: the job goes on while a site is added', async (name, kept) => {
  const { page, vars, engine, project: job } = await openPage(name, { project });
  vars.activeEquipment = 'unit';
  // Spied on just before the call, so that loading done on opening does not count.
  const load = vi.spyOn(engine, 'setActiveDisplay');
  await page.addNewSite();
  // Keys other than these two are dropped, so the key of the added site need not be known. A job
  // that still has both gives "house unit"; one with a new site gives "unit".
  expect([job.siteKey, job.equipmentKey].filter((key) => ['house', 'unit'].includes(key ?? '')).join(' ')).toBe(kept);
  expect(load).not.toHaveBeenCalled();
});

// Two records with the same cloud_id stand for one thing. The list must hold the copy that the
// page's project names, even while another project is active.
it.each<[PageName, list: string]>([
  ['SiteSelectPage', 'sites'],
  ['EquipmentSelectPage', 'systems'],
])('%s offers of two copies the one that its project names, also while another is active', async (name, list) => {
  const { page, vars } = await openPage(name, { project }, { siteKey: 'first', equipmentKey: 'first' });
  for (const key of ['first', 'second']) {
    vars.sites[key] = { site_name: 'Hill', cloud_id: 7 };
    vars.equipment[key] = { name: 'Roof', cloud_id: 7 };
  }
  vars.activeProject = 'old';
  page.pageShown();
  // The list may be filled some time after pageShown, so the check is repeated until it holds or
  // the wait runs out.
  await vi.waitFor(() => expect(page[list].keys).toContain('first'));
});

// With a choose function among the params the customer's name stands before the address; without
// it the address stands alone.
it.each([
  ['a project', {}, '4 Elm Street'],
  ['a quick test that is given to its customer', { choose: async () => undefined }, 'Ann Whitaker, 4 Elm Street'],
])('what stands under the name of a site that is chosen for %s', async (_, params, line) => {
  const { page } = await openPage('SiteSelectPage', { project, ...params });
  const customer = { first_name: 'Ann', last_name: 'Whitaker' };
  expect(page.sites.table.line({ customer, location: { address: '4 Elm Street' } })).toBe(line);
});

// Goes through a test, a new site and another test. Each saved test must lead back to the customer
// of the site that was current when it was taken, also after the project has moved on to the
// second site.
it('a site that is added from the measuring screen is that of the next quick tests, and has a name to be found by', async () => {
  const { page, vars, engine } = await openPage('SitesPage', {});
  vars.setDefaultProject();
  vars.activeEquipment = 'staging';
  engine.activateProject('staging');
  const test = () => {
    engine.data.temperature_liquid_line = 95;
    engine.takeSnapshot('A/C System Snapshot', 'Open');
  };
  vars.siteOf()!.customer = { name: 'Smith' };
  test();
  await page.addNewSite();
  // The generated name starts with "Site" and a digit, and the new site must be both the active
  // one and the project's.
  expect([vars.siteOf()?.site_name, vars.activeSite]).toEqual([
    expect.stringMatching(/^Site \d/),
    vars.projectOf()?.siteKey,
  ]);
  vars.siteOf()!.customer = { name: 'Jones' };
  test();
  // The site is found through each test's own info, which visitOf turns into what siteOf looks it
  // up by. Reading the project's current site instead would give the second customer twice.
  const served = vars.projectOf()!.tests!.map(({ testInfo }) => vars.siteOf(visitOf(testInfo!))?.customer?.name);
  expect(served).toEqual(['Smith', 'Jones']);
});

// The old system gets a serial number and a tonnage that could be carried over. Afterwards the
// tonnage must be the number 2 in place of the text "5", and the engine's serial number null.
it('a system that is added gets nothing of the previous system', async () => {
  const { page, vars, engine } = await openPage('EquipmentSelectPage', { project });
  Object.assign(vars.equipmentOf()!, { condenser_serial: 'OLD', tonnage_nominal: '5' });
  // Called while the old system is still the project's, so that the engine has met it before the
  // new one is added.
  engine.setActiveDisplay();
  await page.addNewEquipment();
  // Run before the checks, so that they hold for the state after this call too.
  engine.setProjectFromActive();
  expect([vars.equipmentOf()?.tonnage_nominal, engine.condenser_serial]).toEqual([2, null]);
});

// The values are changed on the system record between showing and hiding, with no submit in
// between. Hiding alone must bring them into the engine.
it.each<PageName>(['EquipmentElectricModal', 'EquipmentSystemProfileModal', 'EquipmentInstallModal'])(
  '%s: what is entered counts for the engine as soon as the form is out of sight',
  async (name) => {
    const { page, vars, engine } = await openPage(name, { project });
    page.pageShown();
    Object.assign(vars.equipmentOf()!, { phase: 'Three', system_type: 'Package' });
    page.pageHidden();
    expect([engine.phase, engine.system_type]).toEqual(['Three', 'Package']);
  },
);

// Registers twice. The first try lacks four further answers, so it must end in a message and send
// nothing; the second adds them and sends the one request.
it('an account is registered with what was typed', async () => {
  const { page, went } = await openPage('RegisterPage', {});
  const sent: unknown[] = [];
  // Takes the place of the page's own service: the request is only recorded, and the call counts
  // as a success.
  page.auth = { register: async (request: unknown) => sent.push(request) };
  const typed: Record<string, string> = {
    'First Name': 'Ann',
    'Last Name': 'Okafor',
    'Company Name': 'Cool Air',
    Email: 'ann@example.com',
    Password: 'secret1',
    'Password Confirmation': 'secret1',
  };
  // Fills the page through its own field list, so the labels above must match those of the page; a
  // label that is not among them would leave its field undefined.
  for (const { key, label } of page.fields) page[key] = typed[label];
  await page.register();
  Object.assign(page, { regNumTools: '4', regNumTechs: '9', regToolsReimbursed: 'no', regUseVelnor: 'yes' });
  await page.register();
  expect(went).toEqual(['"Missing Information"']);
  // The two counts are sent as the text that was typed, while "yes" and "no" become true and
  // false. The full name is the first and the last name joined with a blank. A single request
  // shows that the first try sent none.
  expect(sent).toEqual([
    {
      email: 'ann@example.com',
      password: 'secret1',
      company: 'Cool Air',
      name: 'Ann Okafor',
      first_name: 'Ann',
      last_name: 'Okafor',
      mailing_list: 1,
      num_of_bt_tools: '4',
      techs_in_company: '9',
      use_velnor: true,
      tools_reimbursed: false,
    },
  ]);
});

// A line holds a step, then its next and previous step with a retrofit, then, if there are two
// more columns, both without one. For recover these are controls and baseline_airflow, then
// leak_check and baseline_airflow.
it("the partner's steps follow one another, and each is noted", async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const led = [];
  for (const line of STEPS.trim().split('\n')) {
    const [section, ...others] = line.split(' | ');
    const steps = [section];
    // Lines with only two targets, such as controls, are run with the retrofit alone, since
    // without it no other step leads to them.
    for (const records of others.length > 2 ? [retrofit, {}] : [retrofit])
      for (const call of ['continue', 'previous']) {
        // The page is opened anew for each call, so that both calls start from the line's step and
        // not from where the other one ended.
        const { page, went, project: job } = await openPage('SarnellPage', { section }, records);
        await page[call]();
        // At the ends the page stays where it is: previous from baseline_airflow and continue from
        // label give the step itself.
        steps.push(page.section);
        // Between these two the system is charged, on the measuring screen.
        expect(went.includes('tab home')).toBe(section === (call === 'continue' ? 'evacuate' : 'label'));
        // Only going on notes a step as submitted; going back must not.
        expect(job.sarnell?.[`${section}_submitted` as 'label_submitted'] === true).toBe(call === 'continue');
      }
    led.push(steps.join(' | '));
  }
  expect(led).toEqual(STEPS.trim().split('\n'));
  vi.restoreAllMocks();
});

// Loads all registered pages, so a wrong path or a missing export fails here too. The one pair
// whose class has another name than its key is listed as expected; a new mismatch, or the end of
// this one, makes the test fail.
it('each name opens the page of that name', async () => {
  const names = Object.keys(PAGES) as PageName[];
  const pages = await Promise.all(names.map(async (name) => [name, (await PAGES[name]()).name]));
  expect(pages.filter(([name, page]) => name !== page)).toEqual([['DezoradPage', 'ElectricalPage']]);
});
