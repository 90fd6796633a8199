import { settings } from '@/settings';
import css from './simulated_sheet.module.css';
import type { WechatShareMessage } from './wechat';

/** Opens a sheet in place of WeChat or Alipay, where the developer chooses the outcome. */
function ask<Choice extends string>(title: string, bold: string, choices: Record<Choice, string>) {
  return new Promise<Choice>((resolve) => {
    const sheet = document.createElement('dialog');
    sheet.className = css.sheet ?? '';
    const add = (tag: string, text: string) => {
      const element = document.createElement(tag);
      element.textContent = text;
      sheet.append(element);
      return element;
    };
    add('p', title);
    add('b', bold);
    for (const [i, choice] of (Object.keys(choices) as Choice[]).entries()) {
      const button = add('button', choices[choice]);
      button.className = i === 0 ? 'btn' : 'btn quiet';
      button.onclick = () => {
        sheet.remove();
        resolve(choice);
      };
    }
    // The Escape key must not close the sheet: it needs an answer.
    sheet.oncancel = (event) => event.preventDefault();
    document.body.append(sheet);
    sheet.showModal();
  });
}

const atCashier = (call: string, payment: string, method: string) =>
  fetch(`${settings.productionServer}cashier/${call}?payment=${encodeURIComponent(payment)}`, { method });

export async function payAtStandIn(app: string, payment: string) {
  const { data } = await (await atCashier('payment', payment, 'GET')).json();
  const outcome = await ask(`${app}（模拟） · ${data?.subject ?? '未知订单'}`, `¥${data?.yuan ?? '--'}`, {
    paid: '付款',
    cancelled: '取消付款',
    failed: '付款失败',
    /** Paid, but the app hears nothing of it. */
    silent: '付款，但不通知应用',
  });
  if (outcome !== 'paid' && outcome !== 'silent') return outcome;
  const { code } = await (await atCashier('paid', payment, 'POST')).json();
  return code === 200 ? outcome : 'failed';
}

export function shareAtStandIn({ scene, title, content }: WechatShareMessage) {
  const where = scene === 'chat' ? '发送给朋友' : '发表到朋友圈';
  return ask(`微信（模拟） · ${where}`, 'webPage' in content ? title : '[图片]', {
    sent: '发送',
    cancelled: '取消发送',
  });
}
