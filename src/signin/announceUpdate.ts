import { AppConfig, Edition } from '../core/config';
import { demandUpdate, versionState } from '../core/versionCheck';

/** Tells, before anybody signs in, that this version is too old; home is what insists. */
export async function announceUpdate(): Promise<void> {
  if (AppConfig.COMPANY_TYPE_ID === Edition.ONLINE_INVOICING) return;
  try {
    if ((await versionState()) === 0) await demandUpdate();
  } catch {
    // Without an answer nobody is held up.
  }
}
