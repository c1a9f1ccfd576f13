/*
 * Checks that the function which ends a choice writes one change and closes one page, even when
 * two taps arrive before the first has finished.
 */
import { Injector, runInInjectionContext } from '@angular/core';
import { expect, it, vi } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { recordChoice } from './record-choice';

it('takes the first of two quick taps, and closes one page', async () => {
  const { globals } = createEngine();
  const navigation = { pop: vi.fn() };
  const providers = [
    { provide: GlobalVars, useValue: globals },
    { provide: Navigation, useValue: navigation },
  ];
  // recordChoice() injects its services, so it has to be called inside an injection context.
  const save = runInInjectionContext(Injector.create({ providers }), recordChoice);
  const record = globals.equipmentOf();
  // Without a record nothing happens, and the one permitted ending is not used up.
  await save(undefined, { metering_device: 'AXV' });
  // Both calls start before either is awaited; the second finds the flag already set.
  await Promise.all([save(record, { metering_device: 'EXV' }), save(record, { metering_device: 'TXV' })]);
  expect(record?.metering_device).toBe('EXV');
  expect(navigation.pop).toHaveBeenCalledTimes(1);
});
