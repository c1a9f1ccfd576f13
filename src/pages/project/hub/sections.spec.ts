/*
 * Checks which sections a project shows, in which order and with which marks. The templates are
 * the JSON files that the app itself loads, so a change in one of them can fail these tests too.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { projectKind, type ProjectType } from '../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { sectionsOf } from './sections';

/**
 * The non-null assertion makes a type without a known kind fail here, before any file is read.
 */
const templateOf = (type: ProjectType) =>
  JSON.parse(
    readFileSync(join(import.meta.dirname, '../../../assets/project_templates', projectKind(type)!.template), 'utf8'),
  );

/**
 * Joins the titles into one text, so a single comparison covers both the choice and the order.
 */
const titles = (type: ProjectType, project: ProjectRecord = {}): string =>
  sectionsOf({ specialProjectType: type, ...project }, templateOf(type))
    .map(({ title }) => title)
    .join(', ');

const FORMS = 'Job Site, Equipment Information & System Profile';
const OPTIONAL = 'Quick Tests, Photo Documentation';

describe('The sections of a project', () => {
  it.each<[ProjectType, string]>([
    ['efficiency', `Project Notes, ${FORMS}, Measurements, ${OPTIONAL}`],
    ['Gas Furnace Test', `Project Notes, ${FORMS}, Measurements, ${OPTIONAL}`],
    ['RAZ', `Pre-Check Tasks, Project, ${FORMS}, Tasks, Review`],
    ['VUZO IEMF', `Project, ${FORMS}, Tasks, Invoice`],
    ['Title 24 - AOR', `Project, ${FORMS}, Measurements, ${OPTIONAL}`],
    ['DozidadUzede', `Project, ${FORMS}, Measurements, ${OPTIONAL}`],
    ['Brandvik - Upflow Split', `Project Notes, ${FORMS}, Cooling Measurements, Heating Measurements, ${OPTIONAL}`],
    ['Sarnell', 'Photo Documentation, Baseline, Recover, Quick Tests, Charge, Label'],
  ])('%s: %s', (type, expected) => expect(titles(type)).toBe(expected));

  // The table above has the same type without this flag, and there "Recover" is followed directly
  // by "Quick Tests".
  it('prepares only large systems for the retrofit', () => {
    expect(titles('Sarnell', { sarnell: { require_retrofit: true } })).toContain('Recover, Prep For Retrofit');
  });

  it('mark what is open as missing only where the project needs it', () => {
    const marks = (type: ProjectType, project: ProjectRecord = {}) =>
      Object.fromEntries(
        sectionsOf({ specialProjectType: type, ...project }, templateOf(type)).map(({ title, mark }) => [title, mark]),
      );
    // Measurements are required, whereas quick tests and photos are optional and merely "open".
    expect(marks('efficiency')).toMatchObject({
      Measurements: 'missing',
      'Quick Tests': 'open',
      'Photo Documentation': 'open',
    });
    // Skipping the cooling part counts as having done it. Heating stays required, and for this
    // type the photos are required as well.
    expect(marks('Brandvik - Upflow Split', { skip_cooling: true })).toMatchObject({
      'Cooling Measurements': 'done',
      'Heating Measurements': 'missing',
      'Photo Documentation': 'missing',
    });
  });
});
