import type { DeviceKind } from '../../../../platform/device-kind';
import type { GlobalVars } from '../../../global-vars/global-vars';
import type { HeatingKey } from '../heating-keys';
import type { Reading } from '../keys';
import { readAnalyzerCode, type AnalyzerTest } from '../programs/analyzer-code';
import { processImages, type PhotoBlock, type PhotoSource } from '../programs/photos';
import { decodedDataController, isGasInputCustom, setSourceAndValue } from '../programs/scanned-test';
import { gatherProjectData, type ProjectSubmission } from '../programs/submission';
import { RecordsSide } from '../records/records-side';
import { gasFurnaceDemoData, loadDemoSet } from './demo-sets';
import { kickOffDemo } from './playback';

/** Readings from elsewhere than live instruments, and what a program gets of a project. */
export abstract class DemoSide extends RecordsSide {
  declare readonly globalVars: RecordsSide['globalVars'] & Pick<GlobalVars, 'app_version'>;

  /** The device's system, as submissions name it. */
  deviceSystem: DeviceKind['system'] = 'browser';
  /** The service that keeps the photos takes its place. */
  photoManager: PhotoSource = { reduceSizeAndGetBase64: async () => null };

  // Demo data: callers set the test mode

  defaultData(): void {
    loadDemoSet(this, 'normal');
  }

  defaultDataR22(): void {
    loadDemoSet(this, 'normalR22');
  }

  defaultHeatPumpData(): void {
    loadDemoSet(this, 'heatPump');
  }

  defaultNISTDataHP(): void {
    loadDemoSet(this, 'nonInvasiveHeatPump');
  }

  defaultNISTData(): void {
    loadDemoSet(this, 'nonInvasive');
  }

  fixedLowAirflowData(): void {
    loadDemoSet(this, 'lowAirflow');
  }

  refrigerantOverchargeData(): void {
    loadDemoSet(this, 'overcharged');
  }

  refrigerationDemoData(): void {
    loadDemoSet(this, 'refrigeration');
  }

  emulatorData(): void {
    loadDemoSet(this, 'emulator');
  }

  gasFurnaceDemoData(): void {
    gasFurnaceDemoData(this);
  }

  kickOffDemo(): void {
    kickOffDemo(this);
  }

  // A combustion analyzer's QR code

  /** Null when the text is another code; `decodedDataController` then tells the user. */
  qrDecoder(text: string): AnalyzerTest | null {
    return readAnalyzerCode(text);
  }

  decodedDataController(test: AnalyzerTest | null): void {
    decodedDataController(this, test);
  }

  setSourceAndValue(key: HeatingKey, value: Reading): void {
    setSourceAndValue(this, key, value);
  }

  isGasInputCustom(): boolean {
    return isGasInputCustom(this);
  }

  // What a program gets

  /** With `testInfo` only that test goes along. The caller stores the records afterwards. */
  gatherProjectData(projectKey: string, testInfo?: Record<string, unknown>): Promise<ProjectSubmission> {
    return gatherProjectData(this, projectKey, testInfo);
  }

  processImages(projectKey: string): Promise<PhotoBlock | null> {
    return processImages(this.photoManager, projectKey, this.globalVars.equipmentOf(projectKey) ?? {});
  }
}
