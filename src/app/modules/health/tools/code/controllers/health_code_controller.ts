import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { stopIfClosed } from '@/app/core/navigation/stop_if_left';
import { Failure } from '@/app/core/utils/failure';
import { JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { maskCodePhone } from '@/app/core/utils/phone_number';
import { toast } from '@/app/core/widgets/toast';
import { getHealthArchiveIndexInfo } from '@/app/data/providers/health';
import { TokenService } from '@/app/data/services/token_service';
import { HealthHomeController } from '@/app/modules/health/home/controllers/health_home_controller';
import { clock } from '@/platform/clock';

/** The code by which a health station finds the resident's archive. */
export class HealthCodeController {
  generatedAt = clock.now();
  readonly archive = new Loaded(() => this.findArchive());
  private readonly home?: HealthHomeController;

  constructor(private readonly entry: Entry<'/health/code'>) {
    this.home = entry.maybe(HealthHomeController);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  private async findArchive() {
    const known = this.home?.selfFileId || JsonValue.intValue(this.entry.arg('fileId'));
    const fileId = known > 0 ? known : (await getHealthArchiveIndexInfo(0)).fileId;
    if (fileId <= 0) throw new Failure('当前档案不存在');
    return fileId;
  }

  get displayName(): string {
    const { name, userName } = this.entry.args ?? {};
    const names = [this.home?.selfName, name, userName].map((one) => one?.trim() ?? '');
    return names.find((one) => one !== '' && one !== '自己') ?? '自己';
  }

  get displayCode(): string {
    const phone = TokenService.to.userInfo?.phone || this.home?.selfPhone || this.entry.args?.phone;
    return maskCodePhone(phone ?? '');
  }

  get qrPayload(): string {
    return `user_${this.archive.value}_${this.generatedAt}`;
  }

  refreshCode = once(async () => {
    await this.home?.loadPage();
    await stopIfClosed(this.entry, this.archive.refresh());
    if (this.archive.error) throw new Failure(this.archive.error);
    this.generatedAt = clock.now();
    toast('健康码已刷新');
  });
}
