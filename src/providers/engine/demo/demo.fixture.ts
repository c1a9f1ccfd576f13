import refrigerants from '../../../assets/json/refrigerants.json' with { type: 'json' };
import { takeRefrigerantTable } from '../state/refrigerant-choice';
import { plainCollaborators, plainGlobals, SilentDialogs } from '../state/stand-ins';
import { StateSide } from '../state/state-side';

class DemoEngine extends StateSide {
  chargeAirflowAnalysis(): void {}
}

/** An engine in its quick-tests project, with the refrigerant table, and what was told to the user. */
export function demoEngine() {
  const globals = plainGlobals();
  const told: string[] = [];
  const dialogs = new SilentDialogs();
  dialogs.tell = async (_title: string, text: string) => void told.push(text);
  const engine = new DemoEngine(plainCollaborators({ dialogs, globalVars: globals }));
  takeRefrigerantTable(engine, refrigerants);
  return { engine, globals, told };
}
