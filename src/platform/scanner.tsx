import { type BarcodeType, Camera, CameraView } from 'expo-camera';
import { useEffect, useRef, useState } from 'react';
import { AppState, StyleSheet } from 'react-native';

/**
 * Why there is no picture. "refused" can be asked again; "settings" and "page" are undone by the person, in the
 * phone's settings or the browser's; "reader" means that the part which reads codes could not be fetched, "renewed" that
 * it can't be had by a page that is older than the app.
 */
export type CameraTrouble = 'refused' | 'settings' | 'page' | 'unsafe' | 'missing' | 'busy' | 'reader' | 'renewed';

export interface ScannerCameraProps {
  torch: boolean;
  /** Every code seen, many times a second while it stays in view. */
  onRead: (text: string) => void;
  /** The picture is there; `light` tells whether this camera has a torch. */
  onReady: (light: boolean) => void;
  onTrouble: (trouble: CameraTrouble) => void;
}

const EVERY_TYPE: BarcodeType[] = [
  'ean13',
  'ean8',
  'upc_a',
  'upc_e',
  'code128',
  'code39',
  'code93',
  'itf14',
  'codabar',
  'qr',
  'datamatrix',
  'pdf417',
  'aztec',
];

/** The back camera, filling its parent and reading barcodes. It asks for the permission when it appears. */
export function ScannerCamera({ torch, onRead, onReady, onTrouble }: ScannerCameraProps) {
  const granted = useCameraPermission(onTrouble);
  if (!granted) return null;
  return (
    <CameraView
      style={StyleSheet.absoluteFill}
      facing="back"
      // "off" keeps focusing by itself; "on" would focus once and stay there.
      autofocus="off"
      enableTorch={torch}
      barcodeScannerSettings={{ barcodeTypes: EVERY_TYPE }}
      onBarcodeScanned={({ data }) => onRead(data)}
      onCameraReady={() => onReady(true)}
      onMountError={() => onTrouble('busy')}
    />
  );
}

function useCameraPermission(onTrouble: ScannerCameraProps['onTrouble']): boolean {
  const [granted, setGranted] = useState(false);
  const refused = useRef(onTrouble);
  refused.current = onTrouble;
  useEffect(() => {
    let open = true;
    Camera.requestCameraPermissionsAsync().then(({ granted: allowed, canAskAgain }) => {
      if (!open) return;
      setGranted(allowed);
      if (!allowed) refused.current(canAskAgain ? 'refused' : 'settings');
    });
    // Somebody comes back from the phone's settings.
    const subscription = AppState.addEventListener('change', async (state) => {
      if (state !== 'active') return;
      const permission = await Camera.getCameraPermissionsAsync();
      if (open && permission.granted) setGranted(true);
    });
    return () => {
      open = false;
      subscription.remove();
    };
  }, []);
  return granted;
}
