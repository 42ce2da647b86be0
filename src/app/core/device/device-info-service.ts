import { Service, signal } from '@angular/core';
import type { DeviceInfo as PluginInfo } from '@capacitor/device';
import { storageKeys } from '../constants/storage-keys';
import { deviceName } from './device-name';

export type DeviceInfo = Partial<PluginInfo> & {
  /** Model and version of the operating system. */
  deviceModel: string;
  /** Name of the device, or of the browser where the device has none. */
  device: string;
};

/** Tells the activity log and the chat servers what device the user works on. */
@Service()
export class DeviceInfoService {
  private readonly info = signal<DeviceInfo | undefined>(undefined);

  /** Unset until `getDeviceInfo` has finished. */
  readonly deviceInfo = this.info.asReadonly();

  async getDeviceInfo(): Promise<void> {
    const { Device } = await import('@capacitor/device');
    const reported = await Device.getInfo();
    if (!reported) return;
    const info = {
      ...reported,
      deviceModel: `${reported.model}-${reported.osVersion}`,
      device: deviceName(navigator.userAgent),
    };
    this.info.set(info);
    localStorage.setItem(storageKeys.deviceInfo, JSON.stringify(info));
  }

  async getDeviceID(): Promise<void> {
    const { Device } = await import('@capacitor/device');
    const { identifier } = await Device.getId();
    localStorage.setItem(storageKeys.deviceID, identifier);
  }

  getDeviceType(): string | undefined {
    return this.info()?.device;
  }
}
