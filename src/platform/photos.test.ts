/*
 * Runs the choosing and shrinking of photos against a fake picker and a fake manipulator, whose
 * behaviour comes from one shared object that the tests change as they go. The dialogs are the
 * real ones: a test answers the question itself, then looks at the wait and the toasts that
 * follow.
 */
import { expect, it, vi } from 'vitest';
import { dialogs } from './dialogs';
import { pendingPhoto, pickPhoto } from './photos';

const file = vi.hoisted(() => ({ read: async () => 'iVBOR', pending: null as object | null, renewed: false }));
vi.mock('./page', () => ({ renewPage: async () => file.renewed }));
vi.mock('expo-image-picker', () => ({
  CameraType: { back: 'back' },
  getPendingResultAsync: async () => file.pending,
  // 400 by 300 stays under the limit of 500, so this photo is not resized.
  launchImageLibraryAsync: async () => ({ canceled: false, assets: [{ uri: 'file:a', width: 400, height: 300 }] }),
}));
vi.mock('expo-image-manipulator', () => ({
  SaveFormat: { JPEG: 'jpeg' },
  ImageManipulator: {
    manipulate: (uri: string) => ({
      resize: () => undefined,
      renderAsync: async () => ({ saveAsync: async () => ({ uri, base64: await file.read() }) }),
    }),
  },
}));

const GALLERY = 1;

it('asks once for a double tap, covers the screen until the photo is there, and tells of one that is none', async () => {
  let ready = (_base64: string) => {};
  file.read = () => new Promise((resolve) => (ready = resolve));
  const taps = [pickPhoto(), pickPhoto()];
  expect(dialogs.questions).toHaveLength(1);
  dialogs.question?.answer(GALLERY);
  await vi.waitFor(() => expect(dialogs.wait).toBe('Obteniendo datos'));
  ready('iVBOR');
  expect(await Promise.all(taps)).toEqual([{ uri: 'file:a', base64: 'iVBOR' }, undefined]);
  expect(dialogs.wait).toBeUndefined();

  file.read = () => Promise.reject(new Error('no picture'));
  for (const [renewed, title] of [
    [false, '¡Ha sucedido un error inesperado!'],
    [true, '¡Hay una versión nueva!'],
  ] as const) {
    file.renewed = renewed;
    const broken = pickPhoto();
    dialogs.question?.answer(GALLERY);
    expect(await broken).toBeUndefined();
    // `pickPhoto` gives its answer without waiting for the toast, which comes only after
    // `renewPage` has answered.
    await vi.waitFor(() => expect([dialogs.toasts[0]?.title, dialogs.wait]).toEqual([title, undefined]));
  }
});

it('fetches the photo that was being taken when the app ended, if there was one', async () => {
  file.read = async () => 'iVBOR';
  const asset = { uri: 'file:b', width: 4000, height: 3000 };
  // A failure has no `assets` at all and a cancelled result has null there: both must end like no
  // result, without a photo.
  for (const [pending, photo] of [
    [null, undefined],
    [{ code: 'E_FAILED', message: 'no room' }, undefined],
    [{ canceled: true, assets: null }, undefined],
    [
      { canceled: false, assets: [asset] },
      { uri: 'file:b', base64: 'iVBOR' },
    ],
  ]) {
    file.pending = pending as object | null;
    expect(await pendingPhoto()).toEqual(photo);
  }
});
