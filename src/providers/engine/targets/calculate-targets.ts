import type { EngineState } from '../state/engine-state';
import { setAirTargets } from './air-targets';
import { setAirflowTarget, setEstimatedAirflowTarget, setSplitTarget } from './airflow-targets';
import { setCapacityTargets, setEnthalpyTarget } from './capacity-targets';
import { setEfficiencyTargets, setOutdoorTargets, setPowerTarget } from './efficiency-targets';
import { dropTargetsOfOtherModes } from './judged';
import { setCompressionRatioTarget, setCondenserPressureTarget, setEvaporatorPressureTarget } from './pressure-targets';
import { setLiquidLineTargets, setSubcoolingTarget } from './liquid-line-targets';
import { setDischargeLineTarget, setSuctionLineTarget, setSuperheatTarget } from './refrigerant-line-targets';
import { setSaturationTargets } from './saturation-targets';

/**
 * Gives every quantity a target and a band for the system under test. Each step reads what the steps before it wrote,
 * and some targets carry over to the next run. The density is that of the entering air, lb/ft³.
 */
export function calculateTargets(engine: EngineState, density?: number): void {
  setSaturationTargets(engine);
  setCondenserPressureTarget(engine);
  setEvaporatorPressureTarget(engine);
  setCompressionRatioTarget(engine);
  setSuperheatTarget(engine);
  setSubcoolingTarget(engine);
  setSuctionLineTarget(engine);
  setLiquidLineTargets(engine);
  setAirflowTarget(engine);
  setEstimatedAirflowTarget(engine);
  setSplitTarget(engine);
  setAirTargets(engine);
  setDischargeLineTarget(engine);
  setEnthalpyTarget(engine);
  setCapacityTargets(engine, density);
  setEfficiencyTargets(engine);
  setOutdoorTargets(engine);
  setPowerTarget(engine);
  dropTargetsOfOtherModes(engine);
}
