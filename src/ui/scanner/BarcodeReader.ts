import { makeAutoObservable } from 'mobx';
import { storedCode } from '../../core/barcodes';
import { openAppSettings } from '../../platform/links';
import type { CameraTrouble } from '../../platform/scanner';
import { sounds } from '../../platform/sounds';
import { RENEWED } from '../../platform/unsavedWork';

/** Milliseconds without reading after each code, so that one look at a product counts it once. */
const REST = 2000;

interface TroubleText {
  title: string;
  text: string;
  action: string;
}

const TROUBLES: Record<CameraTrouble, TroubleText> = {
  refused: {
    title: 'Falta el permiso de la cámara',
    text: 'Permita usar la cámara para leer los códigos.',
    action: 'Permitir cámara',
  },
  settings: {
    title: 'La cámara está bloqueada',
    text: 'Actívela para esta aplicación en los ajustes del teléfono.',
    action: 'Abrir ajustes',
  },
  page: {
    title: 'La cámara está bloqueada',
    text: 'Actívela en los permisos de esta página, junto a la dirección.',
    action: 'Reintentar',
  },
  unsafe: {
    title: 'Esta página no puede usar la cámara',
    text: 'Abra la aplicación con una dirección segura, que empieza con https.',
    action: 'Reintentar',
  },
  missing: {
    title: 'No se encontró una cámara',
    text: 'Conecte una, o escriba el código a mano.',
    action: 'Reintentar',
  },
  busy: {
    title: 'La cámara no responde',
    text: 'Cierre la aplicación que la esté usando.',
    action: 'Reintentar',
  },
  reader: {
    title: 'No se pudo cargar el lector',
    text: 'Revisa tu conexión a internet',
    action: 'Reintentar',
  },
  renewed: { title: RENEWED[0], text: RENEWED[1], action: 'Reintentar' },
};

/** Hands over each code that the camera reads, once, and tells what to do when there is no camera. */
export class BarcodeReader {
  /** The torch is on. */
  flash = false;
  /** The camera's picture is there. */
  ready = false;
  /** This camera has a torch. */
  light = false;
  trouble: CameraTrouble | null = null;
  /** Counts the tries to open the camera: each one starts it afresh. */
  attempt = 0;
  private restsUntil = 0;

  constructor(
    private readonly deliver: (code: string) => void,
    /** Whether codes are taken: below a window the camera often sees the very product that opened it. */
    private readonly hears = () => true,
  ) {
    makeAutoObservable<this, 'deliver' | 'hears' | 'restsUntil'>(
      this,
      { deliver: false, hears: false, restsUntil: false },
      { autoBind: true },
    );
  }

  get troubleText(): TroubleText | undefined {
    return this.trouble ? TROUBLES[this.trouble] : undefined;
  }

  onBarCodeRead(data: string): void {
    if (!data || performance.now() < this.restsUntil) return;
    this.restsUntil = performance.now() + REST;
    if (!this.hears()) return;
    sounds.scan();
    this.deliver(storedCode(data));
  }

  handleTourch(): void {
    this.flash = !this.flash;
  }

  onReady(light: boolean): void {
    this.ready = true;
    this.light = light;
    this.trouble = null;
  }

  onTrouble(trouble: CameraTrouble): void {
    this.trouble = trouble;
    this.ready = false;
    this.light = false;
    this.flash = false;
  }

  /** The one button under a trouble. */
  retry(): void {
    if (this.trouble === 'settings') {
      openAppSettings();
      return;
    }
    this.trouble = null;
    this.attempt += 1;
  }
}
