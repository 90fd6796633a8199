import { makeAutoObservable } from 'mobx';
import { refreshOrdersIfLeft } from '@/app/core/navigation/open_lists';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import { isPast } from '@/app/core/utils/days';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { Failure } from '@/app/core/utils/failure';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { once } from '@/app/core/utils/once';
import { dial } from '@/app/core/utils/outside_apps';
import { PendingChange } from '@/app/core/utils/pending_change';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { askText } from '@/app/core/widgets/text_dialog';
import { toast } from '@/app/core/widgets/toast';
import type { EmploymentReceivedOrderModel } from '@/app/data/models/employment/received_order';
import { orderStatuses } from '@/app/data/models/order/my_order';
import {
  acceptEmploymentReceivedOrder,
  completeEmploymentReceivedOrder,
  getEmploymentOrderDetail,
  rejectEmploymentReceivedOrder,
  startEmploymentReceivedOrder,
} from '@/app/data/providers/employment';
import { uploadSingleFile } from '@/app/data/providers/file';

const { employment: job } = orderStatuses;

const lateQuestion = { message: '预约时间已过，请先和客户约好新的时间再接单', confirmText: '仍然接单' };

/** The text of a button also names its action. */
export type GigAction = '联系客户' | '接单' | '拒接' | '拍照开始' | '拍照完成';

/** The worker's actions on an ordered job. Starting and finishing it each require a photo taken on the spot. */
export class EmploymentActions {
  private readonly pending = new PendingChange();

  /** `changed` is called after each change, also a failed one. `news` are the order's new fields if it was made. */
  constructor(private readonly changed: (news?: Json) => Promise<unknown>) {
    makeAutoObservable<this, 'changed'>(this, { changed: false }, { autoBind: true });
  }

  isPending = ({ order }: EmploymentReceivedOrderModel) => this.pending.id === order.id;

  run = once(async (gig: EmploymentReceivedOrderModel, text: GigAction): Promise<unknown> => {
    const { id, addressPhone, deliveryTime } = gig.order;
    if (text === '联系客户') return addressPhone ? dial(addressPhone) : toast('客户手机号为空');
    if (id <= 0) return toast('订单信息异常');
    switch (text) {
      case '接单':
        // From then on, the customer can't cancel the order.
        if (isPast(deliveryTime) && !(await askConfirm(lateQuestion))) return undefined;
        return this.send(
          id,
          () => acceptEmploymentReceivedOrder(id),
          '接单成功',
          { status: job.accepted },
          ({ order }) => order.orderStatus === job.accepted,
        );
      case '拒接':
        return this.reject(id);
      case '拍照开始': {
        const photo = await this.takePhoto();
        if (!photo) return undefined;
        return this.send(
          id,
          () => startEmploymentReceivedOrder(id, photo),
          '开工照片已提交，服务已开始',
          { status: job.accepted, startImage: photo },
          // `orderStatus` is `accepted` both before and after the start.
          (now) => now.hasStartedService,
        );
      }
      case '拍照完成':
        return this.complete(id);
      default:
        return text satisfies never;
    }
  });

  /** When no response arrives, `isDone` checks by the reloaded order whether the change was made. */
  private send(
    id: Int64,
    change: () => Promise<unknown>,
    done: string,
    news: Json,
    isDone: (now: EmploymentReceivedOrderModel) => boolean,
  ) {
    const send = () =>
      refreshOrdersIfLeft(ensureDone(change, async () => isDone(await getEmploymentOrderDetail(id))));
    return this.pending.run(id, send, done, (isMade) => this.changed(isMade ? news : undefined));
  }

  /** The address of the uploaded picture; nothing when the resident leaves the camera without one. */
  private async takePhoto(): Promise<string | undefined> {
    const photo = await CameraUtils.takePhoto();
    if (!photo) return undefined;
    const url = (await uploadSingleFile(photo)).url.trim();
    if (!url) throw new Failure('照片上传失败，请重试');
    return url;
  }

  // The dialogs below stay open, with the typed text, until `save` has succeeded.

  private reject(id: Int64) {
    return askText({
      title: '拒接原因',
      hint: '请输入不少于10字的拒接原因',
      confirmText: '提交',
      emptyText: '请至少输入10个字',
      maxLength: 200,
      lines: 4,
      save: async (reason) => {
        if ([...reason].length < 10) throw new Failure('请至少输入10个字');
        await this.send(
          id,
          () => rejectEmploymentReceivedOrder(id, reason),
          '已拒接',
          { status: job.cancelled },
          // If the customer has cancelled the order, the state is the same, but not the reason.
          ({ order, cancelReason }) => order.orderStatus === job.cancelled && cancelReason === reason,
        );
      },
    });
  }

  private complete(id: Int64) {
    return askText({
      title: '确认提交完工',
      message: '提交后将等待雇主确认，请确认服务已经完成。',
      hint: '补充完工说明（选填）',
      confirmText: '确认提交',
      maxLength: 200,
      lines: 3,
      optional: true,
      // Keeps the text in case the phone closes the app while the camera is open.
      draft: `unsent_work_${id}`,
      save: async (remark) => {
        const photo = await this.takePhoto();
        if (!photo) throw new Failure('请拍摄完工照片');
        await this.send(
          id,
          () => completeEmploymentReceivedOrder(id, photo, remark),
          '已提交完工，等待雇主确认',
          { status: job.finished, completeImage: photo },
          ({ order }) => [job.finished, job.confirmed, job.settled].includes(order.orderStatus),
        );
      },
    });
  }
}
