import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { Failure } from '@/app/core/utils/failure';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { ownRelation } from '@/app/data/models/health/health_relation_model';
import { getHealthArchiveDetail } from '@/app/data/providers/health';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { pressureStandard } from './pressure_standard';

/** Fields that an archive must have before a device can be connected, with their labels. */
const needed = { name: '姓名', sex: '性别', birthday: '生日', phone: '联系电话' };

/** Whose pulse is measured, and what their health archive says for it. */
export class MeasuredPerson {
  readonly archive = new Loaded(() => getHealthArchiveDetail(this.givenFileId || undefined));

  constructor(private readonly entry: Entry<'/health/pulse-measurement'>) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get name(): string {
    return this.archive.value?.name || this.relation?.name || '--';
  }

  private get relation() {
    const { relations, selectedId } = this.entry.args ?? {};
    return relations?.find(({ relationId }) => relationId === selectedId);
  }

  /** The archive that the page was opened for; 0 for the resident's own. */
  get givenFileId(): Int64 {
    return JsonValue.intValue(this.entry.args?.fileId) || (this.relation?.fileId ?? 0);
  }

  /** 0 until the resident's own archive has loaded. */
  get fileId(): Int64 {
    return this.givenFileId || (this.archive.value?.fileId ?? 0);
  }

  /** Whether a device may be connected. If the archive lacks something, the resident is asked to complete it first. */
  async isArchiveComplete(): Promise<boolean> {
    await this.archive.refresh();
    if (!this.entry.isOpen) return false;
    if (this.archive.error || this.missing.length === 0) return true;
    await this.askForArchive(`个人健康档案信息不完整，无法授权脉诊设备。还缺少${this.missing.join('、')}`);
    return !this.archive.error && this.missing.length === 0;
  }

  /** The labels of required fields that are empty in the archive. */
  private get missing(): string[] {
    const { value } = this.archive;
    const keys = Object.keys(needed) as (keyof typeof needed)[];
    return value ? keys.filter((key) => !value[key].trim()).map((key) => needed[key]) : [];
  }

  async askForArchive(message: string) {
    if (!(await askConfirm({ message, confirmText: '去完善' }))) return;
    const relation = this.relation ?? ownRelation();
    // With `fromAddMember`, the archive page returns here after saving, instead of going to the health page.
    await nav.push('/health/archive', { fileId: this.fileId, relation, fromAddMember: true });
    await this.archive.refresh();
  }

  /** The pressure with which the device has to measure; undefined if the archive lacks the sex or age. */
  async readStandard(): Promise<string | undefined> {
    await this.archive.refresh();
    const { value, error } = this.archive;
    if (error || !value) throw new Failure(error);
    if (this.fileId <= 0) throw new Failure('未找到有效的健康档案，无法开始测量');
    // The archive's code for the sex can only be read with the server's dictionary: codes differ between servers.
    const dictionaries = DictionaryService.to;
    if (dictionaries.getOptions('sys_user_sex').length === 0) await dictionaries.refreshFrontDictMap();
    return pressureStandard(value);
  }
}
