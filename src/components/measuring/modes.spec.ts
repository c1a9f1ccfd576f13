/*
 * Checks which modes are offered for combinations of project, project type and heat source. Each
 * row builds its own records and runs the heat pump test and the filter together, as the second
 * needs the result of the first.
 */
import { describe, expect, it } from 'vitest';
import { createEngine } from '../../providers/engine/create-engine';
import { isHeatPumpOnly, offeredModes } from './modes';

const AIR = ['efficiency', 'Heat Pump', 'nist-efficiency', 'nist-efficiency-hp'];

describe('modes on offer', () => {
  it.each([
    { project: 'staging', type: '', heat: 'Gas', modes: [...AIR, 'Gas Furnace', 'Refrigeration'] },
    { project: 'staging', type: '', heat: 'Heat Pump', modes: AIR },
    { project: 'job', type: 'Refrigeration', heat: undefined, modes: ['Refrigeration'] },
    { project: 'job', type: 'Refrigeration', heat: 'Heat Pump', modes: [] },
    { project: 'job', type: 'Title 24', heat: undefined, modes: [...AIR, 'Gas Furnace'] },
    { project: undefined, type: '', heat: undefined, modes: [...AIR, 'Gas Furnace'] },
  ])('in project $project of type "$type" with heat from $heat', ({ project, type, heat, modes }) => {
    const { globals } = createEngine();
    globals.activeProject = project;
    if (project) {
      globals.projects[project] = { equipmentKey: project, specialProjectType: type };
      // Stored under the project's own name, which is also its equipment key, so that the lookup
      // by project finds it.
      globals.equipment[project] = { heat_type: heat };
    }
    const offered = offeredModes(globals, isHeatPumpOnly(globals)).map(({ mode }) => mode);
    // Both sides are sorted, so the test covers which modes are offered but not their order on the
    // screen.
    expect(offered.sort()).toEqual(modes.sort());
  });
});
