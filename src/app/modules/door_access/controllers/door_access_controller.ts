import { makeAutoObservable, observableRef } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { localTimeText } from '@/app/core/utils/common';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { Camera } from '@/app/core/widgets/camera/camera';
import { toast } from '@/app/core/widgets/toast';
import {
  type DoorOpenResult,
  doorDeviceOf,
  getDoorRecommendations,
  isDoorQrCode,
  openDoor,
} from '@/app/data/providers/door_access';

/** Scans the code at a door and has the server open it. */
export class DoorAccessController implements Controller {
  readonly camera = new Camera('back', false, {
    refused: '请开启相机权限后重试',
    missing: '扫一扫启动失败',
    busy: '扫一扫启动失败',
  });
  readonly products = new Loaded(getDoorRecommendations);
  /** Nothing until the door has answered. */
  reply?: DoorOpenResult = undefined;
  #device = '';

  constructor(private readonly entry: Entry<'/door-access'>) {
    makeAutoObservable(this, { reply: observableRef }, { autoBind: true });
  }

  onInit() {
    const code = String(this.entry.arg('rawValue') ?? '').trim();
    if (code) this.verifyAndOpen(code);
  }

  get isOpening() {
    return this.open.isRunning;
  }

  verifyAndOpen(code: string) {
    if (this.isOpening || this.reply) return;
    const device = doorDeviceOf(code);
    if (!isDoorQrCode(code)) return toast('请扫描小区门禁二维码');
    if (!device) return toast('未识别到有效门禁设备');
    this.#device = device;
    this.open();
  }

  /** Opens the scanned door. Also called to try again after a refusal. */
  open = once(async () => {
    this.camera.isOn = false;
    this.reply = undefined;
    this.products.refresh();
    const reply = await openDoor(this.#device);
    const time = localTimeText().slice(0, 16);
    this.reply = reply.isOpen ? { ...reply, time: reply.time || time } : reply;
  });

  scanAgain() {
    this.reply = undefined;
    this.camera.isOn = true;
  }

  closePage() {
    this.entry.close();
  }
}
