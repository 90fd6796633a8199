import { makeAutoObservable, observableRef } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { AlbumUtils } from '@/app/core/utils/album_utils';
import { noticeText } from '@/app/core/utils/failure';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { once, showFailure } from '@/app/core/utils/once';
import { copyText } from '@/app/core/utils/outside_apps';
import { Camera } from '@/app/core/widgets/camera/camera';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import type { HealthDeviceItem, HealthDeviceKind } from '@/app/data/models/health/health_device_item';
import {
  type DeviceArguments,
  HealthDeviceController,
} from '@/app/modules/health/tools/device/controllers/health_device_controller';
import type { PetContactItem } from '@/app/modules/pet_manager/data/pet_chat_models';
import { PetManagerApi } from '@/app/modules/pet_manager/data/pet_manager_api';
import { readScanned, type ScanMode } from './scan_grammar';
import { signedInLink } from './signed_in_link';

/** The inherited arguments say whose device is bound. The page that shows the device gets them, too. */
export interface ScanArguments extends DeviceArguments {
  /** "unified" or "family"; anything else binds a device. */
  scanType?: string;
  /** The device to bind. */
  deviceType?: string;
  deviceTitle?: string;
  /** The archive to bind a scanned device or station to. */
  fileId?: Int64;
  /** "manual" starts with typing a code, "success" or "failed" with the outcome of a binding, else the camera. */
  state?: string;
}

type ScanState = 'scan' | 'manual' | 'success' | 'failed';
const otherStarts: ScanState[] = ['manual', 'success', 'failed'];

/** The search for a neighbour by a scanned text that isn't one of the app's own codes. */
export interface Neighbour {
  text: string;
  isLoading: boolean;
  found?: PetContactItem;
  /** A friend request is on its way to them. */
  isAsked?: boolean;
  error: string;
}

const kinds: HealthDeviceKind[] = ['watch', 'ring', 'scale'];

/** Reads codes from the camera, the album or the keyboard, and opens the page or binds the device they are for. */
export class HealthScanController {
  readonly camera = new Camera('back', false, { refused: '请开启相机权限后重试' });
  readonly typed = new TextController();
  state: ScanState;
  /** Why a device could not be bound. */
  problem = '';
  #bound?: HealthDeviceItem;
  neighbour?: Neighbour = undefined;
  readonly mode: ScanMode;
  readonly #args: ScanArguments;

  constructor(
    private readonly entry: Entry,
    fixed: ScanArguments = {},
  ) {
    this.#args = { ...(entry.args as ScanArguments | undefined), ...fixed };
    const { scanType, fileId, state } = this.#args;
    this.state = otherStarts.find((one) => one === state) ?? 'scan';
    this.camera.isOn = this.state === 'scan';
    this.mode = {
      scanType: scanType === 'unified' || scanType === 'family' ? scanType : 'device',
      fileId: JsonValue.intValue(fileId),
    };
    makeAutoObservable(this, { mode: false, neighbour: observableRef }, { autoBind: true });
  }

  get bindsDevices() {
    return this.mode.scanType === 'device';
  }

  /** One code at a time. */
  onConfirmScanResult = once(async (scanned: string) => {
    const meant = readScanned(scanned, this.mode);
    // The camera stays on. It reports a code only once while it is in view, so the toast isn't repeated.
    if (meant.use === 'nothing') return toast('请扫描有效二维码');
    this.camera.isOn = false;
    if (meant.use === 'page') {
      const { page, args } = meant;
      const isWeb = typeof args === 'object' && 'url' in args;
      this.entry.replace(page, isWeb ? { ...args, url: signedInLink(String(args.url)) } : args);
      return;
    }
    // Not awaited, so that another code can be scanned while the search runs.
    if (meant.use === 'neighbour') this.lookUp(meant.text);
    else await this.bind(meant.text);
  });

  pickImageAndScan = once(
    async () => {
      const text = await AlbumUtils.pickCode();
      if (text === '') toast('未识别到二维码');
      // The camera may have read a code meanwhile, which has replaced this page.
      else if (text && this.entry.isOpen) await this.onConfirmScanResult(text);
    },
    () => toast('相册识别失败，请重试'),
  );

  openManualInput() {
    this.camera.isOn = false;
    this.state = 'manual';
  }

  async submitManualCode() {
    const text = this.typed.text.trim();
    if (text) await this.onConfirmScanResult(text);
    else toast('请输入设备编码');
  }

  backToScan() {
    this.neighbour = undefined;
    this.state = 'scan';
    this.camera.isOn = true;
  }

  // A device

  private async bind(code: string) {
    const { deviceType, deviceTitle: title = '智能手表' } = this.#args;
    const kind = kinds.find((one) => one === deviceType) ?? 'watch';
    const { fileId } = this.mode;
    this.problem = '';
    try {
      const devices = this.entry.find(HealthDeviceController);
      this.#bound = await devices.bindScannedDevice({ code, title, kind, fileId });
      this.state = 'success';
      if (this.entry.isOpen) return;
      // The resident has left this page, and the open list of devices was loaded before.
      toast('设备绑定成功');
      devices.myDevices.refresh();
    } catch (error) {
      showFailure(error, (reason) => {
        this.problem = reason;
        if (!this.entry.isOpen) toast(reason);
      });
      this.state = 'failed';
    }
  }

  showDevice() {
    // If no device page is open below, the detail page needs these arguments to know whose device it shows.
    this.entry.replace('/health/device/detail', { ...this.#args, device: this.#bound });
  }

  // A neighbour

  private async lookUp(text: string) {
    const asked: Neighbour = { text, isLoading: true, error: '' };
    this.neighbour = asked;
    const answer = await PetManagerApi.searchUsers(text).then(
      (people) => {
        const all = people.filter(({ id }) => id !== '');
        const found = all.find(({ name }) => name === text) ?? all[0];
        return { found, error: found ? '' : '未查询到用户信息' };
      },
      (error) => ({ error: noticeText(error) }),
    );
    if (this.neighbour === asked) this.neighbour = { text, isLoading: false, ...answer };
  }

  addUnifiedFriend = once(
    async (neighbour: Neighbour) => {
      if (!neighbour.found) return;
      if (!(await askConfirm({ message: '确认添加好友并发送好友添加申请？' }))) return;
      await PetManagerApi.applyFriend(neighbour.found.id);
      if (this.neighbour === neighbour) this.neighbour = { ...neighbour, isAsked: true };
      toast('好友申请已发送');
    },
    () => toast('好友申请发送失败，请重试'),
  );

  copyUnifiedResult() {
    if (this.neighbour) copyText(this.neighbour.text, '已复制扫码结果');
  }
}
