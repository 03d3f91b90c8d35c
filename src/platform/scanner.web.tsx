import { useEffect, useRef, useState } from 'react';
import type { ReaderOptions } from 'zxing-wasm/reader';
import readerFile from 'zxing-wasm/reader/zxing_reader.wasm';
import { renewPage } from './page';
import type { CameraTrouble, ScannerCameraProps } from './scanner';

/** Milliseconds between two looks at the picture. */
const PAUSE = 120;

/** The same object each time: the reader is started again when it changes. */
const READER = { locateFile: () => readerFile };

/** Longer side of the picture that is read: enough for a code across a third of it, and read in a few milliseconds. */
const LARGEST = 800;

const OPTIONS: ReaderOptions = {
  formats: ['EANUPC', 'Code128', 'Code39', 'Code93', 'ITF', 'Codabar', 'QRCode', 'DataMatrix', 'PDF417', 'Aztec'],
  tryInvert: false,
  maxNumberOfSymbols: 1,
};

class Trouble extends Error {
  constructor(readonly kind: CameraTrouble) {
    super(kind);
  }
}

/** The back camera, or the only one, filling its parent and reading barcodes. */
export function ScannerCamera(props: ScannerCameraProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [track, setTrack] = useState<MediaStreamTrack>();
  const latest = useRef(props);
  latest.current = props;

  useEffect(() => {
    const closing = new AbortController();
    const { signal } = closing;
    const show = (camera: MediaStreamTrack) => {
      setTrack(camera);
      latest.current.onReady(hasLight(camera));
    };
    if (video.current) {
      watch(video.current, signal, show, (text) => latest.current.onRead(text)).catch((error: unknown) => {
        if (!signal.aborted) latest.current.onTrouble(error instanceof Trouble ? error.kind : 'busy');
      });
    }
    return () => closing.abort();
  }, []);

  useEffect(() => {
    if (track && hasLight(track)) {
      track.applyConstraints({ advanced: [{ torch: props.torch } as MediaTrackConstraintSet] }).catch(() => undefined);
    }
  }, [track, props.torch]);

  return <video ref={video} muted playsInline style={FILL} />;
}

const FILL = { position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'cover' } as const;

const hasLight = (track: MediaStreamTrack): boolean => 'torch' in (track.getCapabilities?.() ?? {});

/** Shows the camera and reads what it sees until the signal ends it. */
async function watch(
  video: HTMLVideoElement,
  signal: AbortSignal,
  onOpen: (track: MediaStreamTrack) => void,
  onRead: (text: string) => void,
): Promise<void> {
  const loading = loadReader();
  loading.catch(() => undefined);
  const stream = await openCamera();
  try {
    if (signal.aborted) return;
    video.srcObject = stream;
    await video.play();
    onOpen(stream.getVideoTracks()[0]);
    const read = await loading;
    while (!signal.aborted) {
      const picture = visiblePart(video);
      const text = picture && (await read(picture));
      if (text && !signal.aborted) onRead(text);
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
      if (!stream.active) throw new Trouble('missing');
    }
  } finally {
    for (const track of stream.getTracks()) track.stop();
  }
}

async function openCamera(): Promise<MediaStream> {
  // Browsers give cameras only to pages that came over a safe connection.
  if (!navigator.mediaDevices) throw new Trouble('unsafe');
  try {
    return await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
    });
  } catch (error) {
    const name = error instanceof Error ? error.name : '';
    if (name === 'NotAllowedError') throw new Trouble((await isBlocked()) ? 'page' : 'refused');
    throw new Trouble(name === 'NotFoundError' ? 'missing' : 'busy');
  }
}

/** True when the browser will not ask again. */
async function isBlocked(): Promise<boolean> {
  try {
    return (await navigator.permissions.query({ name: 'camera' })).state === 'denied';
  } catch {
    return false;
  }
}

type Read = (picture: ImageData) => Promise<string | undefined>;

/** Fetched from the app's own server when the first scanner opens. */
async function loadReader(): Promise<Read> {
  try {
    const reader = await import('zxing-wasm/reader');
    try {
      await reader.prepareZXingModule({ overrides: READER, fireImmediately: true });
    } catch (error) {
      // Or the next try would get the same failure back.
      reader.purgeZXingModule();
      throw error;
    }
    return async (picture) => (await reader.readBarcodes(picture, OPTIONS))[0]?.text;
  } catch {
    throw new Trouble((await renewPage()) ? 'renewed' : 'reader');
  }
}

const canvas = typeof document === 'undefined' ? undefined : document.createElement('canvas');
const context = canvas?.getContext('2d', { willReadFrequently: true });

/** What a person sees of the picture: its edges are cut where the panel has another shape. */
function visiblePart(video: HTMLVideoElement): ImageData | undefined {
  const { videoWidth, videoHeight, clientWidth, clientHeight } = video;
  if (!canvas || !context || !videoWidth || !clientWidth || !clientHeight) return undefined;
  const scale = Math.max(clientWidth / videoWidth, clientHeight / videoHeight);
  const width = clientWidth / scale;
  const height = clientHeight / scale;
  const shrink = Math.min(1, LARGEST / Math.max(width, height));
  canvas.width = Math.round(width * shrink);
  canvas.height = Math.round(height * shrink);
  const from = [(videoWidth - width) / 2, (videoHeight - height) / 2, width, height] as const;
  context.drawImage(video, ...from, 0, 0, canvas.width, canvas.height);
  return context.getImageData(0, 0, canvas.width, canvas.height);
}
