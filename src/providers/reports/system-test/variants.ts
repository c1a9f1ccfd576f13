/*
 * Chooses the pictures and text colours of a report's page from the project's type and, failing
 * that, the theme. The first match wins, so the theme counts only for projects that no earlier
 * rule claims.
 */
import { isPartnerType, isVendorType, utilityProgram } from '../../global-vars/project-types';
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
/**
 * Spread into a variant, it gives the three groups of text one colour.
 */
const inOne = (colour: string): Pick<Variant, 'title' | 'sections' | 'blocks'> => ({
  title: colour,
  sections: colour,
  blocks: colour,
});

/** The programs have designs of their own, whatever the theme. */
export function variantOf(projectType = '', theme: ReportTemplate['theme']): Variant {
  if (isVendorType(projectType)) return inOne(BLACK);
  const letterhead = utilityProgram(projectType)?.letterhead;
  if (letterhead) return { header: letterhead.header, ...inOne(letterhead.colour) };
  if (isPartnerType(projectType)) return { header: 'sarnell-header.jpg', ...inOne('#1f3253') };
  if (theme === 'Light') return { logo: 'logo-light.png', ...inOne(BLACK) };
  // Reached by any theme but Light. Title and blocks are white, while the sections stay black.
  return {
    header: 'dark-header.jpg',
    footer: 'dark-footer.jpg',
    logo: 'logo-dark.png',
    title: WHITE,
    sections: BLACK,
    blocks: WHITE,
  };
}
