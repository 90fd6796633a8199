import { loadingUtils } from '@/app/core/utils/loading_utils';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';

/** Answers the way back from a form: not while it is being published, and not by accident when something would be lost. */
export const mayLeave = (isWritten: boolean): boolean | Promise<boolean> =>
  !loadingUtils.isLoading &&
  (!isWritten || askConfirm({ message: '内容还没有发布，确定离开吗？', confirmText: '离开', danger: true }));

/** Said when a form opens with what was written the last time, when the app or the sign-in ended. */
export const restored = '上次没有发布的内容已恢复';
