import { isVendorType } from '../global-vars/project-types';
import type { TestMode } from '../global-vars/records';

/** What a slot of the report can show, in the order in which it is offered; each kind fits one row of slots. */
export const SECTION_KINDS = [
  { value: 'Combustion', slots: 'top', furnace: true },
  { value: 'Electrical Measurements', slots: 'top', furnace: true },
  { value: 'Gas System Info & Weather Data', label: 'System Info & Weather Data', slots: 'top', furnace: true },
  { value: 'Outdoor Measurements', slots: 'top', furnace: false },
  { value: 'Indoor Measurements', slots: 'top', furnace: false },
  { value: 'System Info & Weather Data', slots: 'top', furnace: false },
  { value: 'Performance Calculations', slots: 'bottom', furnace: false },
  { value: 'Performance Metrics', slots: 'bottom', furnace: true },
  { value: 'Geolocation', slots: 'bottom' },
  { value: 'Pressure/Duct', label: 'Pressure Leak and Duct Leakage Results', slots: 'bottom' },
] as const satisfies readonly SectionOffer[];

interface SectionOffer {
  value: string;
  /** As it is offered, where that differs. */
  label?: string;
  slots: 'top' | 'bottom';
  /** Offered while a furnace is tested, while anything else is, or always. */
  furnace?: boolean;
}

export type SectionKind = (typeof SECTION_KINDS)[number]['value'];

/** Three small slots above, two large ones below. */
export const SLOTS = ['section1', 'section2', 'section3', 'section4', 'section5'] as const;
export type SlotName = (typeof SLOTS)[number];

/** The geometry of a slot, in inches as text. */
export interface SectionSlot {
  size: string;
  columns: string;
  xOrigin: string;
  yOrigin: string;
  width: string;
  height: string;
  left: string;
  right: string;
  top: string;
  spacing: string;
  left2?: string;
  right2?: string;
  xImg: string;
  yImg: string;
}
export type ReportLayout = Record<SlotName, SectionSlot>;

/** The choices for one report. */
export type ReportTemplate = {
  path: string;
  /** Empty until the layout file has been read. */
  json: Partial<ReportLayout>;
  n: number;
} & Record<SlotName, SectionKind | ''> & {
    /** The company's logo. */
    logo: boolean;
    /** The thermostat vendor's logo. */
    zevar_logo?: boolean;
    logo_position: 'Header' | 'Footer';
    theme: 'Light' | 'Dark';
    show_range_indicators?: boolean;
  };

export const LAYOUT_PATH = 'assets/pdf_templates/main.json';
export const GAS_FURNACE_TEST = 'Gas Furnace Test';
export const RETURN_DUCT_TEST = 'Return Duct Leakage Test';

const kinds = (...[section1, section2, section3, section4]: SectionKind[]): Record<SlotName, SectionKind> => ({
  section1,
  section2,
  section3,
  section4,
  section5: 'Geolocation',
});

export function defaultSections(testOrProjectType: string | undefined): Record<SlotName, SectionKind> {
  if (testOrProjectType === GAS_FURNACE_TEST)
    return kinds('Combustion', 'Electrical Measurements', 'Gas System Info & Weather Data', 'Performance Metrics');
  const sections = kinds(
    'Outdoor Measurements',
    'Indoor Measurements',
    'System Info & Weather Data',
    'Performance Calculations',
  );
  return testOrProjectType === RETURN_DUCT_TEST ? { ...sections, section5: 'Pressure/Duct' } : sections;
}

/** The report that is made without asking. */
export const defaultTemplate = (testType: string | undefined): ReportTemplate => ({
  path: LAYOUT_PATH,
  json: {},
  n: SLOTS.length,
  ...defaultSections(testType),
  logo: false,
  logo_position: 'Footer',
  theme: 'Dark',
});

/** What the options page opens with. */
export const proposedTemplate = (projectType: string | undefined): ReportTemplate => ({
  ...defaultTemplate(projectType),
  logo: true,
  zevar_logo: isVendorType(projectType),
  theme: 'Light',
  show_range_indicators: false,
});

/** What a slot offers: a kind that another slot holds is not offered twice. */
export function offeredKinds(template: ReportTemplate, slot: SlotName, mode: TestMode): SectionKind[] {
  const row = SLOTS.indexOf(slot) < 3 ? 'top' : 'bottom';
  const elsewhere = SLOTS.filter((name) => name !== slot).map((name) => template[name]);
  return SECTION_KINDS.filter(
    (kind) =>
      kind.slots === row &&
      (!('furnace' in kind) || kind.furnace === (mode === 'Gas Furnace')) &&
      !elsewhere.some((held) => held === kind.value),
  ).map(({ value }) => value);
}

export function labelOf(kind: SectionKind): string {
  const offer: SectionOffer | undefined = SECTION_KINDS.find(({ value }) => value === kind);
  return offer?.label ?? kind;
}
