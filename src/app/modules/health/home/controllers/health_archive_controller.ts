import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { Failure } from '@/app/core/utils/failure';
import { encodeJson, type Int64, type Json, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { toast } from '@/app/core/widgets/toast';
import { HealthRelationModel } from '@/app/data/models/health/health_relation_model';
import {
  getHealthArchiveDetail,
  getHealthArchiveIndexInfo,
  updateHealthArchive,
} from '@/app/data/providers/health';
import { TokenService } from '@/app/data/services/token_service';
import { preferences } from '@/platform/preferences';
import { ArchiveForm } from './archive_form';
import { HealthHomeController } from './health_home_controller';

export interface ArchiveArguments {
  fileId?: Int64 | string;
  /** Whose archive it is, where its id isn't known. */
  relationId?: Int64 | string;
  relation?: HealthRelationModel;
  readOnly?: boolean;
  /** Answers with the member once their archive is saved. */
  fromAddMember?: boolean;
  /** What is known from elsewhere, such as a phone number. */
  prefill?: Json;
}

/** One person's archive, to be read and corrected. */
export class HealthArchiveController implements Controller {
  readonly form = new ArchiveForm();
  readonly archive = new Loaded(() => this.load());
  readonly #args: ArchiveArguments;
  #fileId: Int64 = 0;
  /** The form as it was when it was filled. */
  #before = '';

  constructor(private readonly entry: Entry<'/health/archive'>) {
    this.#args = entry.args ?? {};
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.entry.onBack = () =>
      !this.isChanged ||
      askConfirm({ message: '修改还没有保存，确定离开吗？', confirmText: '离开', cancelText: '继续编辑' });
  }

  get isReadOnly() {
    return this.#args.readOnly === true;
  }

  private get isChanged() {
    return (
      this.#before !== '' && !this.isReadOnly && this.#before !== encodeJson(this.form.toJson(this.#fileId))
    );
  }

  private async load() {
    const { relation, relationId } = this.#args;
    const known = JsonValue.intValue(this.#args.fileId) || (relation?.fileId ?? 0);
    const fileId =
      known > 0 || relationId === undefined
        ? known
        : (await getHealthArchiveIndexInfo(JsonValue.intValue(relationId))).fileId;
    if (fileId <= 0 && relationId !== undefined) throw new Failure('档案ID缺失');
    const archive = await getHealthArchiveDetail(fileId > 0 ? fileId : undefined);
    this.#fileId = archive.fileId || fileId;
    if (this.#fileId <= 0) throw new Failure('档案ID缺失');
    await this.form.fill(archive);
    this.#before = encodeJson(this.form.toJson(this.#fileId));
    await this.form.prefill(this.#args.prefill);
    return archive;
  }

  submit = once(async () => {
    // What hasn't been read yet would be wiped.
    if (!this.archive.value || this.isReadOnly) return;
    const { problem } = this.form;
    if (problem) return toast(problem);
    await updateHealthArchive(this.form.toJson(this.#fileId));
    toast('保存成功');
    const { userId } = TokenService;
    await preferences.set('diderar_prefs_profile_completed', 'true');
    if (userId > 0) await TokenService.to.saveProfilePending(false, userId);
    this.leave();
  });

  private leave() {
    const { relation, fromAddMember } = this.#args;
    if (fromAddMember && relation) {
      const { name, phone } = this.form;
      const label = name.text.trim();
      this.entry.close(
        HealthRelationModel.with(relation, { label, phone: phone.text, fileId: this.#fileId }),
      );
      return;
    }
    this.entry.maybe(HealthHomeController)?.loadPage();
    if (!nav.popUntil(['/main/tab', '/health/home'])) nav.reset('/main/tab');
  }
}
