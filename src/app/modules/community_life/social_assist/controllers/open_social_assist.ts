import { nav } from '@/app/core/navigation/navigator';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import type { SocialAssistModel } from '@/app/data/models/social_assist';
import { ensureSignedIn } from '../../ensure_signed_in';

export const openSocialAssist = (project: SocialAssistModel) =>
  nav.push('/social/assist/detail', { id: project.detailId });

/** Reminds the resident first that giving is their own decision. */
export async function helpAfterNotice(project: SocialAssistModel) {
  if (!ensureSignedIn()) return;
  const agreed = await askConfirm({
    title: '风险提示',
    message: '您参与互帮互助是帮助他人心愿变为现实的过程，请根据自己的判断选择、支持项目。',
    cancelText: '暂不帮助',
    confirmText: '确认帮助',
  });
  if (agreed) nav.push('/social/assist/help', project);
}
