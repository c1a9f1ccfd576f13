/*
 * Checks how Title 24 facts travel between the engine, the active project and the system's own
 * form. Each case puts facts into some of these places, calls loadTitle24 or saveTitle24, and
 * looks at what the others hold. The rules at stake are which place wins when they disagree, and
 * that a stored duct test is neither mixed with another nor wiped by a blank engine.
 */
import { describe, expect, it } from 'vitest';
import type { Title24System } from '../../global-vars/fields/program-forms';
import { jsonCopy } from '../../global-vars/copies';
import { loadTitle24, saveTitle24, type SystemFact } from './title24-load-save';
import { engineInProject } from '../fixtures/records.fixture';

/**
 * Saving writes into the project's stored objects, so the case that saves gets copies of these
 * two; the cases that only load can share them.
 */
const finished = { duct_test_type: 'Total Leakage', tested_cfm: 61, leakage_rate: 6, pass_by_smoke: true };
const known = { furnace_or_heat_pump: 'furnace', furnace_output: 90000, asbestos: true };

describe('Title 24 facts of a project', () => {
  it('outlive a tick on a page that a blank engine opens', () => {
    const { engine, job } = engineInProject({
      title24_system_information: { ...known },
      title24_duct_test: { ...finished },
    });
    // The engine holds neither a duct test type nor a tested airflow here, so saving must leave
    // the stored duct test alone and add only the ticked fact.
    engine.title24.system_information.no_cooling_system_present = true;
    saveTitle24(engine, 'no_cooling_system_present');
    expect(job['title24_duct_test']).toEqual(finished);
    expect(job['title24_system_information']).toEqual({ ...known, no_cooling_system_present: true });
  });

  it('come back into the engine, the duct test whole', () => {
    const { engine } = engineInProject({ title24_system_information: known, title24_duct_test: finished });
    loadTitle24(engine);
    expect(engine.title24.system_information).toMatchObject(known);
    expect(engine.title24.duct_test).toMatchObject(finished);
  });

  it('do not replace what the system form says, or the test that the engine holds', () => {
    const { engine, unit } = engineInProject({ title24_system_information: known, title24_duct_test: finished });
    // An answer of false in the form still counts as an answer and beats the project's true. The
    // 80 CFM marks a duct test as held, so nothing of the stored one is taken, not even its
    // pass_by_smoke.
    unit['title24'] = { system_information: { asbestos: false } };
    engine.title24.duct_test.tested_cfm = 80;
    loadTitle24(engine);
    expect(engine.title24.system_information.asbestos).toBe(false);
    expect(engine.title24.duct_test).toMatchObject({ tested_cfm: 80, pass_by_smoke: false });
  });

  it('are in the saved test as they were answered last, wherever that was', async () => {
    const { engine, job, nextSave, unit } = engineInProject({ specialProjectType: 'Title 24 - AOR' });
    const answer = (facts: object, ...changed: SystemFact[]): void => {
      Object.assign(engine.title24.system_information, facts);
      for (const fact of changed) saveTitle24(engine, fact);
    };
    const form: Title24System = { condenser_new_or_existing: 'existing' };
    unit.title24 = { system_information: form };
    engine.copyTitle24('job');
    answer({ condenser_new_or_existing: 'new', furnace_input: 90000 }, 'condenser_new_or_existing', 'furnace_input');
    // This fact is said of the test and not of the system, so it goes to the project but stays out
    // of the form, as the next check shows.
    answer({ pspp_hspp: 'hspp' }, 'pspp_hspp');
    expect(form).toEqual({ condenser_new_or_existing: 'new', furnace_input: 90000 });
    // The form is open again, and left without "Submit".
    Object.assign(form, { coil_new_or_existing: 'existing', furnace_input: null });
    // Loading skips only undefined form fields, so the emptied furnace_input arrives as null and
    // replaces the engine's 90000.
    loadTitle24(engine);
    const latest = { ...form, pspp_hspp: 'hspp' };
    expect(engine.title24.system_information).toMatchObject(latest);
    const saved = nextSave();
    engine.startSnapshot('test in');
    await saved;
    expect(job.tests?.[0]?.testInfo?.['title24']).toMatchObject({ system_information: latest });
  });

  it('can be taken back, and need no stored facts to begin with', () => {
    const { engine, job } = engineInProject();
    engine.title24.system_information.asbestos = true;
    engine.title24.duct_test.tested_cfm = 80;
    saveTitle24(engine, 'asbestos');
    // The false reaches the project because the fact is named as the changed one; otherwise only
    // facts that are set get written.
    engine.title24.system_information.asbestos = false;
    saveTitle24(engine, 'asbestos');
    expect(job['title24_system_information']).toEqual({ asbestos: false });
    expect(job['title24_duct_test']).toMatchObject({ tested_cfm: 80 });
  });

  it('take the place of a list, in which they would be lost when it is stored', () => {
    const { engine, job } = engineInProject({ title24_system_information: [] });
    engine.title24.system_information.asbestos = true;
    saveTitle24(engine, 'asbestos');
    // JSON leaves out named properties of an array, so the check compares a copy: a fact hung on
    // the old list would be missing from it.
    expect(jsonCopy(job['title24_system_information'])).toEqual({ asbestos: true });
  });
});
