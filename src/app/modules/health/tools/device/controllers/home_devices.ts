import { makeAutoObservable } from 'mobx';
import { asMaps, encodeJson } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { type HealthDeviceItem, homeDevice } from '@/app/data/models/health/health_device_item';
import { ownPreferences } from '@/app/data/services/own_preferences';

const key = 'home_health_devices';

/** Devices in the resident's home, bound by serial number. The server has no list of them, so the phone keeps one. */
export class HomeDevices {
  all: HealthDeviceItem[] = asMaps(readJson(ownPreferences.get(key) ?? '')).map(homeDevice);

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  add(device: HealthDeviceItem) {
    this.remove(device);
    this.keep([...this.all, device]);
  }

  remove({ deviceCode }: HealthDeviceItem) {
    this.keep(this.all.filter((one) => one.deviceCode !== deviceCode));
  }

  private keep(devices: HealthDeviceItem[]) {
    this.all = devices;
    ownPreferences.set(key, encodeJson(devices.map(({ rawData }) => rawData)));
  }
}
