import type { ReportTemplate } from '../report-template';

/** How a page is decorated, and its colours. */
export interface Variant {
  header?: string;
  footer?: string;
  logo?: string;
  title: string;
  sections: string;
  /** Customer, equipment and disclaimer. */
  blocks: string;
}

const BLACK = '#000000';
const WHITE = '#ffffff';
const inOne = (colour: string): Pick<Variant, 'title' | 'sections' | 'blocks'> => ({
  title: colour,
  sections: colour,
  blocks: colour,
});

export const THERMOSTAT_PROGRAM = 'DozidadUzede';

/** The programs have designs of their own, whatever the theme. */
export function variantOf(projectType = '', theme: ReportTemplate['theme']): Variant {
  if (projectType === THERMOSTAT_PROGRAM) return inOne(BLACK);
  if (projectType.startsWith('VUZO')) return { header: 'vuzo-header.jpg', ...inOne('#003353') };
  if (projectType === 'Sarnell') return { header: 'sarnell-header.jpg', ...inOne('#1f3253') };
  if (theme === 'Light') return { logo: 'logo-light.png', ...inOne(BLACK) };
  return {
    header: 'dark-header.jpg',
    footer: 'dark-footer.jpg',
    logo: 'logo-dark.png',
    title: WHITE,
    sections: BLACK,
    blocks: WHITE,
  };
}
