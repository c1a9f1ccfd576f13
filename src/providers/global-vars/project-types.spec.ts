/*
 * Holds the table of project kinds against a second one written out by hand, so that a changed
 * number, template or group shows up as a difference. The text table is split into rows of five
 * texts, and the same five are built from the lookups for each stored type. Further tests cover
 * types that the table lacks, the names shown, and how a utility's project ends. All of them only
 * read, so their order does not matter.
 */
import { expect, it } from 'vitest';
import {
  cloudCodeOf,
  isArkansasType,
  PROJECT_KINDS,
  PROJECT_TYPES,
  projectKind,
  projectTitle,
  title24Code,
  unitOf,
  utilityProgram,
} from './project-types';

/** The template of each type, and the numbers under which the cloud files it and opens its projects. */
const TYPES = `
  efficiency                      zv/CoolingTest                          101
  nist-efficiency                 zv/NonInvasiveSystemTest                104
  nist-efficiency-hp              zv/NonInvasiveHeatingTest               105
  Gas Furnace Test                zv/GasFurnaceTest                       103
  Refrigeration                   zv/RefrigerationTest                    106
  Title 24 - AOR                  compliance/Title24AORProject            301      title24 aor
  Title 24 - RNC                  compliance/Title24RNCProject            302      title24 rnc
  Energy Star                     compliance/EnergyStarProject            501      energystar
  DozidadUzede                    zevar/ZevarSmartHvacProject             401      vendor
  REDozezu - Midstream            zuz/REDozezuMidstreamProject            201      utility
  REDozezu - Low Income           zuz/REDozezuLowIncomeProject            202   1  utility
  RAZ                             zuz/RAZProject                          203      utility
  Vuvaziz Azuvozuv - Mfg          zuz/EntergyArkansasMfgProject           204   4  utility arkansas
  Vuvaziz Azuvozuv - Multi        zuz/EntergyArkansasMultiProject         205   5  utility arkansas
  Vuvaziz Azuvozuv - Low Income   zuz/EntergyArkansasLowIncomeProject     209   9  utility arkansas
  Vuvaziz Azuvozuv - HES          zuz/EntergyArkansasHESProject           210  10  utility arkansas
  Vuvaziz Azuvozuv - Commercial   zuz/EntergyArkansasCommercialProject    211  11  utility arkansas
  Dozevuz Arezozizave             zuz/EntergyMississippiProject           206   6  utility
  VUZO Whole House                zuz/VUZOWholeHouseProject               207   7  utility
  VUZO IEMF                       zuz/VUZOIncomeEligibleProject           208   8  utility
  Sarnell                         sarnell/SarnellProject                  701      partner
  Brandvik - Gas Package Unit     brandvik/BrandvikGasPackageUnitProject     601   brandvik
  Brandvik - Horizontal Split Gas brandvik/BrandvikHorizontalSplitGasProject 601   brandvik
  Brandvik - Upflow Gas Split     brandvik/BrandvikUpflowGasSplitProject     601   brandvik
  Brandvik - Package Heat Pump    brandvik/BrandvikPackageHeatPumpProject    601   brandvik
  Brandvik - Heat Pump Horizontal brandvik/BrandvikHeatPumpHorizontalProject 601   brandvik
  Brandvik - Upflow Split         brandvik/BrandvikUpflowSplitProject        601   brandvik`;

/**
 * The slash marks the template, so a type may hold spaces and digits, as "Title 24 - AOR" does.
 * The second number may be missing: the row of RAZ gives 203, an empty text and "utility". A row
 * that does not fit makes exec return null, and the file fails while loading.
 */
const known = TYPES.trim()
  .split('\n')
  .map((line) => /^ *(.+?) +(\w+\/\w+) +(\d+) *(\d*) *(.*)$/.exec(line)!.slice(1));

// Rows are compared in order, so a new type needs its row at the same place as in PROJECT_KINDS,
// where the utility programs stand between DozidadUzede and Sarnell.
it('files each type of project under its own names and numbers', () => {
  const found = Object.keys(PROJECT_KINDS).map((type) => {
    const { template = '', group } = projectKind(type) ?? {};
    // Ordinary kinds have the group null and end up with an empty text, as their rows do; "Title
    // 24 - RNC" gives "title24 rnc".
    const groups = [group, title24Code(type), isArkansasType(type) && 'arkansas'].filter(Boolean).join(' ');
    // No program and a program with openCode null both leave the column empty.
    const opened = String(utilityProgram(type)?.openCode ?? '');
    return [type, template.replace('Template.json', ''), String(cloudCodeOf(type)), opened, groups];
  });
  expect(found).toEqual(known);
});

// None of these is a key of PROJECT_KINDS, so the code comes from the map of older names or,
// failing that, is 101. An undefined type is looked up as an empty text.
it.each([
  ['efficiency-hp', 102],
  ['Heat Pump', 102],
  ['Heat Pump System Test', 102],
  ['Gas Furnace', 103],
  ['whatever', 101],
  [undefined, 101],
])('files a project of the older type %s under %s', (type, code) => expect(cloudCodeOf(type)).toBe(code));

it('shows each type of project under the name that technicians know, and names the office that gets it', () => {
  // Keeps just the types whose text is set and differs from the type itself. The inner list holds
  // one pair or none, and flatMap removes that list but not the pair.
  const shown = (read: (type: string) => string | undefined) =>
    Object.fromEntries(
      PROJECT_TYPES.flatMap((type) => [[type, read(type)]].filter(([, text]) => text && text !== type)),
    );
  const furnace = 'Brandvik - Gas Furnace';
  const heatPump = 'Brandvik - Heat Pump';
  // "VUZO Whole House" is missing here because it has a title but no header.
  expect(shown((type) => projectKind(type)?.header)).toEqual({
    efficiency: 'System Test',
    'nist-efficiency': 'System Test',
    'nist-efficiency-hp': 'System Test',
    RAZ: 'PG&E',
    DozidadUzede: 'Zevar Predict',
    'VUZO IEMF': 'Evergy IEMF',
    'Brandvik - Gas Package Unit': furnace,
    'Brandvik - Horizontal Split Gas': furnace,
    'Brandvik - Upflow Gas Split': furnace,
    'Brandvik - Package Heat Pump': heatPump,
    'Brandvik - Heat Pump Horizontal': heatPump,
    'Brandvik - Upflow Split': heatPump,
  });
  const evergy = { 'VUZO Whole House': 'Evergy Whole House', 'VUZO IEMF': 'Evergy IEMF' };
  // projectTitle falls back to the type, which drops out as equal; a header alone, as DozidadUzede
  // has, does not count.
  expect(shown(projectTitle)).toEqual({ RAZ: 'PG&E', ...evergy });
  // Kinds outside the utility group have no submitText and are gone before the filter for
  // "Complete".
  const submitted = Object.entries(shown((type) => utilityProgram(type)?.submitText));
  expect(submitted.filter(([, text]) => text !== 'Complete')).toEqual(
    Object.keys(evergy).map((type) => [type, 'Submit to Evergy']),
  );
  // The flag is set for each unit and does not follow from "Horizontal": the heat pump of that
  // name is a package, the gas split is not.
  expect(PROJECT_TYPES.filter((type) => unitOf(type)?.isPackage)).toEqual([
    'Brandvik - Gas Package Unit',
    'Brandvik - Package Heat Pump',
    'Brandvik - Heat Pump Horizontal',
  ]);
});

/** What the last page asks for, and what another project at the same site begins with. */
it.each([
  ['REDozezu - Midstream', 'results', null],
  ['REDozezu - Low Income', 'results', 'same site'],
  ['RAZ', 'results', null],
  ['Vuvaziz Azuvozuv - Mfg', 'signatures', 'same answers'],
  ['Vuvaziz Azuvozuv - Multi', 'signatures', 'same answers'],
  ['Vuvaziz Azuvozuv - Low Income', 'signatures', 'same answers'],
  ['Vuvaziz Azuvozuv - HES', 'signatures', 'same answers'],
  ['Vuvaziz Azuvozuv - Commercial', 'signatures', 'same answers'],
  ['Dozevuz Arezozizave', 'results', 'same site'],
  ['VUZO Whole House', 'invoice', 'same site'],
  ['VUZO IEMF', 'invoice', 'same kind'],
])('a project of "%s" ends with the %s, and the next one begins with the %s', (type, review, next) =>
  expect(utilityProgram(type)).toMatchObject({ review, next }),
);
