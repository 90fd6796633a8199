import { makeAutoObservable, observableRef } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { onReturn } from '@/app/core/navigation/on_return';
import { once, showFailure } from '@/app/core/utils/once';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { type HealthDeviceItem, homeDevice, homeDeviceId } from '@/app/data/models/health/health_device_item';
import { getHomeHealthDeviceDetail } from '@/app/data/providers/health_devices';
import { DfuService } from '@/app/data/services/dfu_service';
import { HealthDeviceController } from './health_device_controller';
import { RingConnection } from './ring_connection';

export class HealthDeviceDetailController implements Controller {
  device?: HealthDeviceItem;
  /** Only for rings. */
  readonly ring?: RingConnection;
  private readonly devices: HealthDeviceController;

  constructor(private readonly entry: Entry<'/health/device/detail'>) {
    this.devices = entry.find(HealthDeviceController);
    const device = entry.args?.device;
    this.device = device;
    const { relations, selectedRelationId } = this.devices;
    const wearer = relations.find(({ relationId }) => relationId === selectedRelationId);
    if (device?.kind === 'ring') this.ring = new RingConnection(device, selectedRelationId, wearer?.name);
    makeAutoObservable(this, { device: observableRef }, { autoBind: true });
  }

  onInit() {
    this.ring?.open();
    onReturn(this.entry, () => this.ring?.readInfo());
    if (this.device && !this.device.isWearable) this.readHomeDevice(this.device);
  }

  /** Adds what the server knows about a home device, if its binding has an id to request that by. */
  private async readHomeDevice(known: HealthDeviceItem) {
    const id = homeDeviceId(known);
    if (id <= 0) return;
    try {
      const { rawData, bindingId } = known;
      const said = Object.entries(await getHomeHealthDeviceDetail(id));
      const news = Object.fromEntries(said.filter(([, value]) => value !== null && value !== ''));
      this.device = homeDevice({ ...rawData, ...news, bindingId });
    } catch (error) {
      showFailure(error);
    }
  }

  onClose() {
    this.ring?.close();
  }

  /** Whom the ring measures, if that isn't the one whose device this page shows. */
  get otherWearer(): string | undefined {
    const { relations, selectedRelationId } = this.devices;
    const { relativeId } = DfuService.to;
    if (!this.ring?.isConnected || this.ring.open.isRunning || relativeId === selectedRelationId)
      return undefined;
    return relativeId === 0 ? '您' : relations.find(({ relationId }) => relationId === relativeId)?.name;
  }

  unbind = once(async () => {
    const agreed = await askConfirm({
      title: '确定解绑此设备',
      message: '解绑后，相关基础体征数据将不再更新',
      confirmText: '确定解绑',
      danger: true,
    });
    // As it is listed: the server's details may name another code.
    const device = this.entry.args?.device;
    if (agreed && device && (await this.devices.unbind(device))) this.entry.close(true);
  });
}
