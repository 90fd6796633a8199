import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { Failure } from '@/app/core/utils/failure';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import { getHealthArchiveDetail } from '@/app/data/providers/health';
import { bindHealthCabin, getHealthCabinDetail } from '@/app/data/providers/health_devices';
import { HealthHomeController } from '../../../home/controllers/health_home_controller';
import { backHome } from './back_home';

export interface CabinArguments {
  cabinCode?: string;
  /** The archive that the station writes to; without one, the resident's own. */
  fileId?: Int64 | string;
}

/** Binds an archive to a health station, so that measurements taken there are stored in it. */
export class HealthScanCabinController implements Controller {
  readonly cabin = new Loaded(() => this.load());
  isAgreed = true;
  private readonly code: string;
  private readonly home?: HealthHomeController;
  /** 0 for the resident's own archive if its id isn't known yet. */
  private readonly fileId: Int64;

  constructor(private readonly entry: Entry<'/health/scan/cabin'>) {
    this.code = entry.args?.cabinCode?.trim() ?? '';
    this.home = entry.maybe(HealthHomeController);
    this.fileId = JsonValue.intValue(entry.args?.fileId) || (this.home?.selfFileId ?? 0);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.cabin.open();
    // While a relative's device is being added, the station is bound to the relative's archive.
    if (this.fileId === this.home?.selfFileId) this.home.sayWhoseResults();
  }

  private async load() {
    if (!this.code) throw new Failure('健康小屋二维码无效');
    return getHealthCabinDetail(this.code);
  }

  toggleAgreement() {
    this.isAgreed = !this.isAgreed;
  }

  joinNow = once(async () => {
    if (!this.isAgreed) return toast('请先同意健康数据采集');
    const fileId = this.fileId || (await getHealthArchiveDetail()).fileId;
    if (fileId <= 0) return toast('未找到个人健康档案');
    await bindHealthCabin(this.code, fileId);
    await this.home?.loadPage();
    toast('健康小屋绑定成功');
    if (this.entry.isOpen) backHome();
  });
}
