/*
 * Builds reports and state forms from invented answers inside a browser page and gives them as
 * PDFs in Base64. `KINDS` names what can be made and `sample` makes one of them. An ordinary
 * report goes from its entry in `SAMPLES` through `reportPages`, which adds template, units, logo,
 * notes and photos; a form goes from `forState` straight to its own pages. Either way one writer
 * supplies the typeface for the layout and then writes the pages.
 */
import type { PhotoSection } from '../../src/providers/global-vars/records';
import type { UnitSettings } from '../../src/providers/global-vars/unit-settings';
import { energyStarForm } from '../../src/providers/reports/forms/energy-star/energy-star-form';
import { title24Form } from '../../src/providers/reports/forms/title24/title24-form';
import type { Page } from '../../src/providers/reports/paper/drawing';
import { notesPages } from '../../src/providers/reports/paper/notes';
import type { Typeface } from '../../src/providers/reports/paper/typeface';
import { PageTextPictures } from '../../src/providers/reports/paper/page-text-pictures';
import { PdfWriter } from '../../src/providers/reports/paper/write-pdf';
import { photoPages } from '../../src/providers/reports/photos/photo-pages';
import type { TestRecords } from '../../src/providers/reports/report-records';
import type { ReportTemplate } from '../../src/providers/reports/report-template';
import { SAVED_TESTS, templateFor, usersUnits } from '../../src/providers/reports/saved-tests.fixture';
import type { Report } from '../../src/providers/reports/system-test/section';
import { systemReport } from '../../src/providers/reports/system-test/system-report';

/**
 * `records` is a function, so that listing the kinds builds no records and draws no pictures; that
 * happens when a kind is asked for.
 */
interface Sample {
  records: () => TestRecords;
  choices?: Partial<ReportTemplate>;
  units?: Partial<UnitSettings>;
  /**
   * Width over height of the company's logo: 4 makes a picture of 2400 by 600. Without it the
   * report gets no company logo.
   */
  logo?: number;
}

/**
 * The line break at the end makes each repetition a line of its own, so `repeat` lengthens the
 * notes by whole paragraphs.
 */
const NOTES =
  'Outdoor coil washed, return filter replaced. External static is high: the return duct is undersized for 3 tons. Quote for a second return follows by email.\n';
/**
 * Handed to `usersUnits`, so a sample needs to name only the units that it wants to set.
 */
const METRIC: Partial<UnitSettings> = {
  temperature: 'C',
  pressurece_units: 'Bar',
  static_pressure_units: 'mmH2O',
  airflow_units: 'm3/h',
  capacity_units: 'kWh',
  efficiency_units: 'COP',
  energy_ratings_units: 'Energy Stars',
};

/** A picture with its proportions written on it. */
function drawn(width: number, height: number, words = `${width} x ${height}`, colour = '#9aa7b4'): string {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  const context = canvas.getContext('2d')!;
  context.fillStyle = colour;
  context.fillRect(0, 0, width, height);
  context.fillStyle = '#fff';
  // Text size and place follow the picture's size: on 900 by 1200 the words are 150 pixels high
  // and start at 90, 600.
  context.font = `${height / 8}px sans-serif`;
  context.fillText(words, width / 10, height / 2);
  return canvas.toDataURL('image/jpeg');
}

/**
 * The pictures are drawn at once and carried as `base64`, so no photo store is needed. The ratio
 * is width over height, 0.75 for 900 by 1200; no sizes give a section without photos, and empty
 * notes set `hasNotes` to false.
 */
const section = (name: string, sizes: [number, number][], notes = ''): PhotoSection => ({
  name,
  hasNotes: Boolean(notes),
  notes,
  photos: sizes.map(([width, height]) => ({
    tag: name,
    section: name,
    aspect_ratio: width / height,
    base64: drawn(width, height),
  })),
});

/**
 * Changes the records in place and returns the same object, so that a sample can be written as one
 * expression. It makes no copy, so whoever passes records has to own them.
 */
const changed = (records: TestRecords, change: (records: TestRecords) => void): TestRecords => {
  change(records);
  return records;
};

/**
 * The key is the kind that is asked for and also the name of the PDF. It must differ from the keys
 * of `FORMS`, which `sample` tries first.
 */
const SAMPLES: Record<string, Sample> = {
  cooling: { records: SAVED_TESTS.cooling },
  'cooling-light': {
    records: () =>
      changed(SAVED_TESTS.cooling(), ({ test, project }) => {
        test.notes = NOTES;
        project.notes = 'Side gate is locked: ring twice.';
        project.mapImg = drawn(812, 674, 'map', '#7a9a6b');
      }),
    choices: { theme: 'Light', show_range_indicators: true, logo: true },
    logo: 1,
  },
  'heat-pump': { records: SAVED_TESTS.heatPump, choices: { logo: true, logo_position: 'Header' }, logo: 4 },
  refrigeration: { records: SAVED_TESTS.refrigeration, choices: { show_range_indicators: true } },
  furnace: { records: SAVED_TESTS.furnace, choices: { theme: 'Light', show_range_indicators: true } },
  boiler: {
    records: () =>
      changed(SAVED_TESTS.furnace(), ({ test, equipment }) => {
        Object.assign(equipment!, { heat_type: '70+ Boiler', num_of_cells: '6' });
        // Cells 2 to 6 go with the count of 6 set above. Carbon monoxide runs from 112 to 116,
        // which tells the cells apart on the page; their other readings are equal.
        for (let cell = 2; cell <= 6; cell++)
          Object.assign(test.data!, {
            [`co_cell_${cell}`]: 110 + cell,
            [`o2_cell_${cell}`]: 10.4,
            [`temperature_stack_cell_${cell}`]: 388.4,
            [`coaf_cell_${cell}`]: 210,
            [`efficiency_gcv_cell_${cell}`]: 78.2,
          });
      }),
    units: METRIC,
  },
  metric: { records: SAVED_TESTS.cooling, units: METRIC, choices: { theme: 'Light', section5: 'Pressure/Duct' } },
  'quick-tests': {
    records: () =>
      changed(SAVED_TESTS.cooling(), ({ project, equipment }) => {
        Object.assign(project, {
          specialProjectType: 'VUZO IEMF',
          elapsed_time: '00:14:21',
          temperature_start: '71.2',
          pressure_start: '300.0',
          temperature_end: '72.0',
          pressure_end: '301.0',
          pressure_test: '303.4',
          leak_test_result: 'Pass',
          temperature_entering_dry_bulb: 75,
          temperature_mixed_dry_bulb: 78,
          temperature_attic_dry_bulb: 118,
          pressure_static_return_external: 0.31,
          duct_attic_run_length: 25,
          duct_attic_rectangular: true,
          duct_attic_outside_width: 20,
          duct_attic_outside_height: 8,
          duct_attic_r_value: 8,
          capacity_loss: 7.456,
          airflow_loss: 6.2,
        });
        equipment!.tonnage_nominal = '3';
      }),
    choices: { section5: 'Pressure/Duct', section4: 'Geolocation' },
  },
  'long-texts': {
    records: () =>
      changed(SAVED_TESTS.cooling(), ({ test, site, equipment, project }) => {
        // Long names, addresses and notes show what the layout does when a text doesn't fit its
        // place.
        project.specialProjectType = 'Sarnell';
        test.test_name = 'Second visit after the repair of the outdoor fan motor, with the technician of the supplier';
        test.notes = NOTES.repeat(30);
        Object.assign(test, { phase: 'Three', metering_device: 'Electronic expansion valve, stepper motor' });
        test.refrigerant = { name: 'R410A with an additive' };
        // The legs get different readings, 232.4 V and 122.5 A for the first up to 234.4 V and
        // 124.5 A for the third, so that a mix-up would show.
        for (const leg of [1, 2, 3])
          Object.assign(test.data!, { [`voltage_l${leg}`]: 231.4 + leg, [`amperage_l${leg}`]: 121.5 + leg });
        Object.assign(site!.customer!, {
          first_name: 'Maximiliana Theodora',
          last_name: 'von Hohenstein-Waldeck zu Pyrmont',
          email: 'maximiliana.theodora.von.hohenstein-waldeck@a-very-long-company-name.example.com',
        });
        site!.location!.address = '12345 North Saint Bartholomew of the Woods Boulevard, Building C, Entrance 14';
        Object.assign(equipment!, {
          name: 'Upstairs System above the old library and the north corridor',
          condenser_make: 'Northfield Heating and Air Conditioning Manufacturing',
          condenser_model: 'AC16-036-230-1-A-WITH-LOW-AMBIENT-KIT-AND-SOFT-START',
        });
      }),
    choices: { section4: 'Geolocation', section5: 'Performance Calculations' },
  },
  scripts: {
    records: () =>
      changed(SAVED_TESTS.cooling(), ({ test, site, equipment }) => {
        // Vietnamese, Polish, Russian, Chinese, Hebrew, Japanese and Arabic cover accents, several
        // scripts and both directions of writing. The emoji takes two UTF-16 units, so it shows
        // whether a text is ever split within a character.
        test.test_name = 'Nguyễn Thị Hương – Łódź';
        test.notes =
          'Фильтр заменён. Проверить через год.\n室外机已清洗，过滤网已更换。外部静压偏高，回风管对三吨机组来说太小，建议增加一条回风管。\nשלום עולם 😀';
        Object.assign(site!.customer!, { first_name: 'Александра', last_name: 'Черниховская', email: 'a@example.com' });
        site!.location = { address: '東京都千代田区丸の内1-1', city: 'القاهرة', state: 'EG', zip: '11511' };
        Object.assign(equipment!, { name: 'Система на крыше', condenser_make: 'Вентпром', condenser_model: '空调-36' });
      }),
  },
  photos: {
    records: () =>
      changed(SAVED_TESTS.cooling(), ({ project, equipment }) => {
        // Without this flag `reportPages` leaves the photos out, whatever sections the equipment
        // has.
        project.show_photo_documentation = true;
        // The sections reach `photoPages` in the order of these keys. They range from notes
        // without a photo, and neither of the two, to five photos with long notes; the ratios in
        // Ducts go from 0.4 to 3.
        equipment!.photos = {
          none: section('Filter', [], 'Nothing to see'),
          a: section(
            'Condenser',
            [
              [900, 1200],
              [1500, 1000],
            ],
            NOTES.repeat(4),
          ),
          b: section('Air Handler', [[1000, 1000]], 'Filter replaced: 16 x 25 x 1, MERV 8.'),
          c: section(
            'Ducts',
            [
              [400, 1000],
              [1800, 600],
              [1000, 1400],
              [1000, 1400],
              [1300, 1000],
            ],
            NOTES.repeat(20),
          ),
          d: section('Thermostat', [[1200, 900]]),
          last: section('Invoice', []),
        };
      }),
  },
};

/** A test with every answer that the state forms ask for. */
const forState = (device: string): TestRecords =>
  changed(SAVED_TESTS.cooling(), ({ test, project, site, equipment }) => {
    // The test holds this very object, while the project gets a copy of its entries among more
    // answers.
    const flags = { duct_test: true, refrigerant_charge: true, airflow: true, fan_watt: true };
    // The device is what sets the two Energy Star samples apart: TXV in one, Piston in the other.
    test.metering_device = device;
    test.efficiency = 10.6;
    // Adds to the readings of the saved test. One location is a listed choice and the other is
    // 'other' with its own words, so both ways of answering appear.
    Object.assign(test.data!, {
      oem_test_procedure_used: true,
      higher_design_airflow_mode: 'cooling',
      pressure_static_return_external: 0.31,
      pressure_static_supply_external: 0.2,
      pressure_static_return_external_location: 'plenum',
      pressure_static_supply_external_location: 'other',
      pressure_static_supply_external_location_other: 'before the coil',
    });
    Object.assign(test.source!, { pressure_static_return_external: 'Testo', superheat: 'Calculated' });
    // Object.assign is shallow: a `title24` that the test already had is replaced as a whole, not
    // merged.
    Object.assign(test, {
      title24: {
        project_information: flags,
        system_information: { pspp_hspp: 'hspp', airflow_type: 'flow hood' },
        duct_test: { location: 'Attic', r_value: '8' },
        test_results: { airflow_pass_non_compliant: 'Pass', fan_watt_pass_non_compliant: 'Fail' },
      },
    });
    // The dates stand at noon UTC, so they fall on the same day from twelve hours behind UTC to
    // eleven ahead, and the printed date doesn't depend on the machine's time zone there.
    Object.assign(project, {
      name: 'Delgado residence',
      notes: NOTES.repeat(8),
      energystar: {
        project_information: {
          contractor_name: 'Jo Hollis',
          contractor_company: 'Hollis & Crane Heating and Cooling',
          job_date: '2026-01-05T12:00:00Z',
          credentialed_acca: true,
          credentialed_nyserda: true,
        },
      },
      title24: {
        project_information: {
          ...flags,
          job_number: '2026-0117',
          job_date: '2026-01-05T12:00:00Z',
          rater: 'Jo Hollis',
          permit_number: 'B26-00412',
          permit_date: '2026-01-02T12:00:00Z',
          incentive_program: 'Quality install',
        },
      },
      title24_duct_test: {
        duct_test_type: 'airflow',
        target_airflow: 160,
        leakage_rate: 15,
        manual_override: true,
        tested_cfm: 171.3,
        pass_non_compliant: 'Pass by Smoke',
      },
    });
    // Where the answer is 'other' or a group design, the text or number that belongs to it is
    // given as well.
    Object.assign(site!, {
      energystar: {
        project_information: {
          hvac_design_report_verified: true,
          area_served: 'other',
          area_served_other: 'Studio',
          house_plan: 'Alder 2',
          house_plan_design_type: 'group-design',
          house_plan_group_design_number: '17',
        },
      },
      title24: {
        project_information: {
          feet_served_by_system: '1850',
          jurisdiction: 'County of Sacramento',
          client_name: 'Maria Delgado',
          client_phone: '(916) 555-0142',
          owner: 'Delgado Family Trust',
          owner_phone: '(916) 555-0199',
        },
      },
    });
    // New and existing parts are mixed, so that both answers occur on the form. The furnace's
    // figures agree with one another: 96 % of 80000 is 76800.
    Object.assign(equipment!, {
      tonnage_nominal: '3',
      title24: {
        system_information: {
          furnace_new_or_existing: 'existing',
          condenser_new_or_existing: 'new',
          coil_new_or_existing: 'new',
          ducts_new_or_existing: 'existing',
          asbestos: true,
          furnace_or_heat_pump: 'furnace',
          furnace_efficiency: 96,
          furnace_input: 80000,
          furnace_output: 76800,
        },
      },
    });
  });

/** The forms, which have pages of their own. */
const FORMS: Record<string, (face: Typeface) => Page[]> = {
  'energy-star': (face) => energyStarForm(face, forState('TXV')),
  'energy-star-piston': (face) => energyStarForm(face, forState('Piston')),
  'title-24': (face) =>
    title24Form(face, forState('TXV'), [
      { tag: 'condenser', description: 'Condenser: Northfield AC16', aspect_ratio: 2, base64: drawn(1200, 600) },
      { tag: 'air_handler', description: 'Air Handler', aspect_ratio: 0.75, base64: drawn(750, 1000) },
    ]),
};

/**
 * samples.mjs goes through this list in order and takes its names as arguments and file names, so
 * a new entry in either table is picked up without a change there.
 */
export const KINDS = [...Object.keys(SAMPLES), ...Object.keys(FORMS)];

/**
 * Keeps nothing between calls, so a further sample fetches its files again.
 */
const load = async (address: string): Promise<Uint8Array> => new Uint8Array(await (await fetch(address)).arrayBuffer());

/** A report as Base64. */
export async function sample(kind: string): Promise<string> {
  // The writer is opened before the pages are made, since they are laid out with its typeface, and
  // the same writer then writes them.
  const writer = await PdfWriter.open({ load, textPictures: new PageTextPictures() });
  // `kind` has to be one of `KINDS`: a name in neither table leaves no sample to take apart, and
  // `reportPages` throws.
  const pages = FORMS[kind]?.(writer.face) ?? reportPages(writer.face, SAMPLES[kind]);
  const bytes = new Uint8Array(await (await writer.write(pages)).arrayBuffer());
  // btoa takes characters of code 0 to 255, so a byte becomes the character of its value. Going
  // byte by byte also avoids handing a whole file to String.fromCharCode as arguments, which can
  // exceed the engine's limit.
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
}

function reportPages(face: Typeface, { records: make, choices, units, logo }: Sample): Page[] {
  // Made once, so that the template, the report and the photos come from the same records.
  const records = make();
  const template = templateFor(records.test.specialTestType, choices);
  const report: Report = { ...records, template, settings: usersUnits(units), face };
  // The logo is 600 high and `logo` times as wide, so the picture agrees with the ratio stated
  // beside it.
  const company = logo && {
    tag: 'company_logo',
    description: '',
    aspect_ratio: logo,
    base64: drawn(600 * logo, 600, 'Hollis & Crane', '#136b5f'),
  };
  const { page, further } = systemReport(report, company || undefined);
  // Without the flag or without photos this is an empty list, and `photoPages` is still called.
  const photos = Object.values((records.project.show_photo_documentation && records.equipment?.photos) || {});
  const documented = photoPages(face, photos);
  // What the report page hands on as `further` follows it directly, before the photos; what the
  // photo pages hand on comes last.
  return [page, ...notesPages(face, further), ...documented.pages, ...notesPages(face, documented.further)];
}
