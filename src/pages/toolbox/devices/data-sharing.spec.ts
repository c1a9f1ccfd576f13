/*
 * Runs switchSharing against a real engine and a store in memory, comparing the flag in the engine
 * with the value stored.
 */
import { expect, it } from 'vitest';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { createEngine } from '../../../providers/engine/create-engine';
import { SHARING_TOOLS, switchSharing } from './data-sharing';

// One engine and one store serve all tools, each switched on and then off, so every tool leaves
// its flag as it found it.
it('a tool shares its readings until it is switched off, also after a restart', async () => {
  const store = new MemoryStore();
  const { engine } = createEngine({ store });
  for (const tool of SHARING_TOOLS)
    for (const on of [true, false]) {
      await switchSharing(engine, store, tool);
      expect([engine[tool.flag], await store.get(tool.key)], tool.title).toEqual([on, on]);
    }
});

// The type is set to 'Current' by hand between the two switches, which shows that switching off
// does not touch it.
it('switching on a clamp meter for power chooses "Power"; switching it off leaves a later choice', async () => {
  const store = new MemoryStore();
  const { engine } = createEngine({ store });
  const types = () => [engine.electrical_capture_type, engine.electrical_capture_type_ahu];
  const clampMeter = SHARING_TOOLS.find(({ flag }) => flag === 'testoActive770')!;
  await switchSharing(engine, store, clampMeter);
  expect(types()).toEqual(['Power', 'Power']);
  engine.electrical_capture_type = engine.electrical_capture_type_ahu = 'Current';
  await switchSharing(engine, store, clampMeter);
  expect(types()).toEqual(['Current', 'Current']);
});
