import type { EngineState } from '../state/engine-state';

/**
 * The airflow that the energy code asks for, CFM per ton, and how far it may be exceeded. The code asks for less where
 * the airflow isn't tested.
 */
export const airflowTargets = (tested: boolean) =>
  tested
    ? { airflow: 350, airflow_minus: 0, airflow_plus: 0.2 }
    : { airflow: 300, airflow_minus: 0, airflow_plus: 0.4 };

/** In a project under the energy code the engine judges by that; every other one has the airflow of its system. */
export function takeCodeAirflow(engine: EngineState): void {
  const { globalVars } = engine;
  if (globalVars.projectIsT24())
    engine.user_supplied_targets = airflowTargets(
      globalVars.projectOf()?.title24?.project_information?.airflow === true,
    );
}
