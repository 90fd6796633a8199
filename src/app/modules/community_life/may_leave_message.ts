import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import type { TextController } from '@/app/core/widgets/element/text_controller';

/** Words to a neighbour aren't thrown away by accident. */
export const mayLeaveMessage = ({ text }: TextController): boolean | Promise<boolean> =>
  !text.trim() || askConfirm({ message: '留言还没有发送，确定离开吗？', confirmText: '离开', danger: true });
