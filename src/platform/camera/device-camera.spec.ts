/*
 * Checks the phone's camera with its plugins replaced by fakes: a photo that outlives the app, the
 * choice of plugin call, and which errors become a refusal. Each test builds its own camera, and
 * two cameras on one store stand for the app before and after its end.
 */
import { firstValueFrom } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { Refusal } from '../refusal';
import { MemoryStore } from '../storage/memory-store';
import { DeviceCamera } from './device-camera';

const ADDRESS = 'file:///cache/shot.jpg';
const PURPOSE = { tag: 'dryer', projectKey: 'job' };
/**
 * Hoisted because the mock factories run before the rest of the module. The app mock replaces
 * onResult with the camera's own callback once it listens.
 */
const phone = vi.hoisted(() => ({ getPhoto: vi.fn(), onResult: (_result: unknown) => undefined as void }));

vi.mock('@capacitor/camera', () => ({
  Camera: { getPhoto: phone.getPhoto },
  CameraResultType: { Uri: 'uri' },
  CameraSource: { Camera: 'CAMERA', Photos: 'PHOTOS' },
}));
vi.mock('@capacitor/app', () => ({
  App: { addListener: async (_event: string, callback: () => void) => void (phone.onResult = callback) },
}));

beforeEach(() => void phone.getPhoto.mockReset());

const camera = (store = new MemoryStore(), system: 'android' | 'ios' = 'android') =>
  new DeviceCamera({ onDevice: true, system }, store, (work) => work());

it('hands over what a photo was for when Android ended the app meanwhile', async () => {
  const store = new MemoryStore();
  // Never settles, so the clean-up after the photo does not run and the purpose stays in the
  // store, as when the app is ended.
  phone.getPhoto.mockReturnValue(new Promise(() => undefined));
  void camera(store).take('camera', PURPOSE);
  // The purpose is stored before the plugin is called, so from here on the second camera can find
  // it.
  await vi.waitFor(() => expect(phone.getPhoto).toHaveBeenCalled());

  const late = firstValueFrom(camera(store).late);
  // A result of another plugin must be passed over without using up the stored purpose.
  phone.onResult({ pluginId: 'Filesystem', success: true, data: {} });
  phone.onResult({ pluginId: 'Camera', success: true, data: { path: ADDRESS } });
  expect(await late).toEqual({ address: ADDRESS, purpose: PURPOSE });
});

it.each(['android', 'ios'] as const)('has the phone make a JPEG of what its library holds: %s', async (system) => {
  phone.getPhoto.mockResolvedValue({ path: ADDRESS });
  // Only the camera of an iPhone takes the other plugin call; its library comes this way too.
  expect(await camera(undefined, system).take('library')).toBe(ADDRESS);
  expect(phone.getPhoto).toHaveBeenCalledWith(expect.objectContaining({ source: 'PHOTOS', resultType: 'uri' }));
});

it('tells a camera or a library that is not allowed from a photo that was not taken', async () => {
  phone.getPhoto.mockRejectedValueOnce(new Error('User denied access to camera'));
  await expect(camera().take('camera')).rejects.toBeInstanceOf(Refusal);
  phone.getPhoto.mockRejectedValueOnce(new Error('User denied access to photos'));
  await expect(camera().take('library')).rejects.toBeInstanceOf(Refusal);
  // This text fits neither pattern of a denied access, so the plugin's own error is passed on.
  phone.getPhoto.mockRejectedValueOnce(new Error('User cancelled photos app'));
  await expect(camera().take('camera')).rejects.not.toBeInstanceOf(Refusal);
});
