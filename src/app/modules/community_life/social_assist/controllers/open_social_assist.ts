import { nav } from '@/app/core/navigation/navigator';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import type { SocialAssistModel } from '@/app/data/models/social_assist';
import { TokenService } from '@/app/data/services/token_service';

export const openSocialAssist = (project: SocialAssistModel) =>
  nav.push('/social/assist/detail', { id: project.detailId });

/** Returns whether the resident is signed in. If not, it asks whether to open the login page. */
export function askToSignIn(): boolean {
  if (TokenService.isSignedIn) return true;
  const question = { message: '进行该操作，您需要先登录？', cancelText: '暂不登录', confirmText: '去登录' };
  askConfirm(question).then((isAgreed) => isAgreed && nav.push('/login'));
  return false;
}

/** Opens the donation form, after a notice that the resident has to accept. */
export async function openDonationForm(project: SocialAssistModel) {
  if (!askToSignIn()) return;
  const agreed = await askConfirm({
    title: '风险提示',
    message: '您参与互帮互助是帮助他人心愿变为现实的过程，请根据自己的判断选择、支持项目。',
    cancelText: '暂不帮助',
    confirmText: '确认帮助',
  });
  if (agreed) nav.push('/social/assist/help', project);
}
