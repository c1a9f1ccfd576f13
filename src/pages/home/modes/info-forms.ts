/*
 * Builds the forms that ask about a job and its customer, and ties their answers to the records
 * behind them. A row names its field by a path such as 'customer.email'; InfoAnswers splits the
 * path, finds the record, and passes a write on to the site or to the project's program answers.
 * Storing the project structure is a separate step, done by hooks that `storing` attaches to the
 * rows. infoBlocks picks the blocks for a mode, and fillDates puts today's date where none was
 * entered, so it belongs before the form is shown.
 */
import type { Answers, FormBlock, FormRow } from '../../../components/form/form';
import { today } from '../../../components/entries/date-text';
import { isSet, type Loose } from '../../../providers/engine/formulas/presence';
import { answerForProject } from '../../../providers/engine/saved-tests/program-copies';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { jsonCopy } from '../../../providers/global-vars/copies';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { allFields } from '../../../providers/global-vars/records';
import { systemOverview } from '../../sites/building/system-overview';
import type { WorkingCustomer } from './working-customer';

type Part = 'customer' | 'location' | 'title24' | 'energystar';
/**
 * The compiler checks only the part before the dot. A misspelt field such as 'customer.nmae' still
 * fits the type and would read and write a key of its own.
 */
type Path = `${Part}.${string}`;
type Program = 'title24' | 'energystar';

/** The working customer and address, and what the engine holds of the programs; each change also reaches the site. */
export class InfoAnswers implements Answers<Path> {
  constructor(
    private readonly vars: GlobalVars,
    private readonly engine: RAVAzedavo,
    private readonly working: WorkingCustomer,
  ) {}

  read(path: Path): unknown {
    const [part, field] = this.partOf(path);
    return part[field];
  }

  write(path: Path, value: unknown): void {
    const [part, field] = this.partOf(path);
    part[field] = value;
    // The comparison is by identity, so partOf has to hand back the record itself. With a copy,
    // the assignment above would be lost and a customer's answer would be taken for one of a
    // program. 'title24.rater' goes on as program title24 and field rater.
    if (part === this.vars.customer || part === this.vars.location) this.working.copyToSite();
    else answerForProject(this.engine, path.startsWith('title24.') ? 'title24' : 'energystar', field, value);
  }

  /**
   * The copy to the site comes first, so that the structure is stored with the latest answers.
   * Storing is not awaited: the form goes on at once.
   */
  siteFocusout(): void {
    this.working.copyToSite();
    void this.vars.storeProjectStructure();
  }

  /**
   * The address rows of the Title 24 form edit the location, so the project information needs
   * these three fields carried over. That has to happen before storeProgram, which copies the
   * project information as it then stands.
   */
  setTitle24Address(): void {
    const { address, city, zip } = this.vars.location;
    Object.assign(this.engine.title24.project_information, { address, city, zip });
    this.siteFocusout();
    this.storeProgram('title24');
  }

  /** The site keeps a copy of the whole record. */
  storeProgram(program: Program): void {
    // Without an active site no copy is made, but the structure is stored all the same. For
    // title24 the site's key is title24_project_information.
    const site = this.vars.sites[this.vars.activeSite ?? ''];
    if (site) site[`${program}_project_information`] = jsonCopy(this.engine[program].project_information);
    void this.vars.storeProjectStructure();
  }

  /**
   * 'location.zip' gives the location record and 'zip'; 'energystar.credentialed' gives the
   * program's project information and 'credentialed'. The record is looked up on each call, so one
   * that was replaced meanwhile is found. Pieces after a second dot would be dropped.
   */
  private partOf(path: Path): [Record<string, unknown>, string] {
    const [part, field] = path.split('.') as [Part, string];
    const { engine, vars } = this;
    const record = part === 'customer' || part === 'location' ? vars[part] : engine[part].project_information;
    return [allFields(record), field];
  }
}

/** The app may have been open overnight: what was filled in yesterday becomes today's, but not what was entered. */
export function fillDates(engine: Pick<RAVAzedavo, 'energystar' | 'filledDate' | 'title24'>): void {
  // The old filledDate has to be taken out before the next line overwrites it, since it is what
  // tells a filled date from an entered one.
  const { energystar, filledDate, title24 } = engine;
  const date = (engine.filledDate = today());
  // Filled on Monday and run again on Tuesday: a date still equal to Monday's becomes Tuesday's,
  // an unset one gets Tuesday's, and any other stays.
  const fill = (entered: Loose): Loose => (isSet(entered) && entered !== filledDate ? entered : date);
  const { project_information: job } = title24;
  Object.assign(job, { job_date: fill(job.job_date), permit_date: fill(job.permit_date) });
  energystar.project_information.job_date = fill(energystar.project_information.job_date);
}

type Row = FormRow<InfoAnswers, Path>;
type Block = FormBlock<InfoAnswers, Path>;

/** Texts are stored when they are left, everything else when it changes. */
const storing = (row: Row, store: (answers: InfoAnswers) => void): Row => ({
  ...row,
  mark: false,
  ...(row.as === undefined || ['digits', 'number', 'tel', 'email', 'lines'].includes(row.as)
    ? { left: store, keeps: true }
    : { changed: store }),
  ...(row.options && { changed: store }),
});

/**
 * The four stores that rows can be given. An address row of the Title 24 form needs `address` and
 * not `site`, because the program keeps the address a second time.
 */
const site = (answers: InfoAnswers): void => answers.siteFocusout();
const address = (answers: InfoAnswers): void => answers.setTitle24Address();
const title24 = (answers: InfoAnswers): void => answers.storeProgram('title24');
const energyStar = (answers: InfoAnswers): void => answers.storeProgram('energystar');

const CUSTOMER: Block = {
  rows: [
    { label: 'Customer Name', field: 'customer.name' } as Row,
    { label: 'Email Address', field: 'customer.email', as: 'email' } as Row,
    { label: 'Phone Number', field: 'customer.phone' } as Row,
    { label: 'Address', field: 'location.address' } as Row,
    { label: 'Address Line 2', field: 'location.address2' } as Row,
    { label: 'City', field: 'location.city' } as Row,
    { label: 'State', field: 'location.state' } as Row,
    { label: 'Zip Code', field: 'location.zip', as: 'digits' } as Row,
  ].map((row) => storing(row, site)),
};

/**
 * Left without a store, which is added where the rows are used. These are the fields that
 * setTitle24Address copies, so a row added here has to be added there too.
 */
const ADDRESS: Row[] = [
  { label: 'Address', field: 'location.address' },
  { label: 'City', field: 'location.city' },
  { label: 'Zip Code', field: 'location.zip', as: 'digits' },
];

/**
 * The first block is joined from three lists because the address rows in the middle store
 * differently from those around them. Segments, dates and ticks store on change; plain texts,
 * numbers, phones and notes when the field is left.
 */
const TITLE24: Block[] = [
  {
    title: 'Project Information',
    rows: [
      ...(
        [
          {
            label: 'Project Type',
            field: 'title24.project_type',
            as: 'segment',
            options: [
              { value: 'aor', text: 'AOR' },
              { value: 'rnc', text: 'RNC' },
            ],
          },
          { label: 'Project Name', field: 'title24.project_name' },
          { label: 'Job #', field: 'title24.job_number', capitals: 'off' },
          { label: 'Date', field: 'title24.job_date', as: 'date' },
          { label: 'Rater', field: 'title24.rater' },
        ] satisfies Row[]
      ).map((row) => storing(row, title24)),
      ...ADDRESS.map((row) => storing(row, address)),
      ...(
        [
          { label: 'Ft² served by system', field: 'title24.feet_served_by_system', as: 'number' },
          { label: 'Permit #', field: 'title24.permit_number', capitals: 'off' },
          { label: 'Permit Date', field: 'title24.permit_date', as: 'date' },
          { label: 'Jurisdiction', field: 'title24.jurisdiction' },
          { label: 'Incentive Program', field: 'title24.incentive_program' },
          { label: 'Client Name', field: 'title24.client_name' },
          { label: 'Client Phone', field: 'title24.client_phone', as: 'tel' },
          { label: 'Owner', field: 'title24.owner' },
          { label: 'Owner Phone', field: 'title24.owner_phone', as: 'tel' },
        ] satisfies Row[]
      ).map((row) => storing(row, title24)),
    ],
  },
  {
    title: 'Tests to Complete',
    rows: (
      [
        { label: 'Refrigerant Charge', field: 'title24.refrigerant_charge', as: 'tick' },
        { label: 'Airflow', field: 'title24.airflow', as: 'tick' },
        { label: 'Fan Efficacy', field: 'title24.fan_watt', as: 'tick' },
        { label: 'Duct Test', field: 'title24.duct_test', as: 'tick' },
      ] satisfies Row[]
    ).map((row) => storing(row, title24)),
  },
  {
    title: 'Notes',
    rows: [storing({ label: 'Notes', field: 'title24.notes', as: 'lines', placeholder: 'Type here' }, title24)],
  },
];

const CONTRACTOR: Block = {
  title: 'Commissioning Overview',
  rows: (
    [
      { label: 'Contractor Name', field: 'energystar.contractor_name' },
      { label: 'Contractor Company', field: 'energystar.contractor_company' },
      { label: 'Date', field: 'energystar.job_date', as: 'date' },
      {
        label: 'Organization credentialed with:',
        field: 'energystar.credentialed',
        as: 'segment',
        options: [
          { value: 'acca', text: 'ACCA' },
          { value: 'advanced-energy', text: 'Advanced Energy' },
          { value: 'nyserda', text: 'NYSERDA' },
        ],
      },
    ] satisfies Row[]
  ).map((row) => storing(row, energyStar)),
};

const OVERVIEW: Block = {
  title: 'System Overview',
  rows: systemOverview<InfoAnswers, 'energystar', Path>('energystar').map((row) => storing(row, energyStar)),
};

const TITLE = 'Customer Information';
/**
 * Energy Star opens with a title that has no rows of its own, above the contractor's block. The
 * type is partial, so that a mode without an entry has to be dealt with, which infoBlocks does by
 * falling back to USUAL.
 */
const BLOCKS: Partial<Record<string, readonly Block[]>> = {
  title24: TITLE24,
  energystar: [{ title: TITLE, rows: [] }, CONTRACTOR, CUSTOMER, OVERVIEW],
};
/**
 * CUSTOMER has no title, so the one given here stays. A title added to CUSTOMER would win, as it
 * is spread later.
 */
const USUAL: readonly Block[] = [{ title: TITLE, ...CUSTOMER }];

/** What the test mode asks about the job and its customer. */
export const infoBlocks = (mode: string): readonly Block[] => BLOCKS[mode] ?? USUAL;
