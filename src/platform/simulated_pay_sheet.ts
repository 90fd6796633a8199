import { settings } from '@/settings';
import css from './simulated_pay_sheet.module.css';

const choices = {
  paid: '付款',
  cancelled: '取消付款',
  failed: '付款失败',
  /** Paid, but the app hears nothing of it. */
  silent: '付款，但不通知应用',
};
type Outcome = keyof typeof choices;

const atCashier = (call: string, payment: string, method: string) =>
  fetch(`${settings.productionServer}cashier/${call}?payment=${encodeURIComponent(payment)}`, { method });

/** Stands for the other app where there is none: whoever tries the app decides what becomes of the payment. */
export async function payAtStandIn(app: string, payment: string): Promise<Outcome> {
  const { data } = await (await atCashier('payment', payment, 'GET')).json();
  const outcome = await new Promise<Outcome>((resolve) => {
    const sheet = document.createElement('dialog');
    sheet.className = css.sheet ?? '';
    const add = (tag: string, text: string) => {
      const element = document.createElement(tag);
      element.textContent = text;
      sheet.append(element);
      return element;
    };
    add('p', `${app}（模拟） · ${data?.subject ?? '未知订单'}`);
    add('b', `¥${data?.yuan ?? '--'}`);
    for (const [choice, text] of Object.entries(choices)) {
      const button = add('button', text);
      button.className = choice === 'paid' ? 'btn' : 'btn quiet';
      button.onclick = () => {
        sheet.remove();
        resolve(choice as Outcome);
      };
    }
    // Like the other app, it only goes with an answer.
    sheet.oncancel = (event) => event.preventDefault();
    document.body.append(sheet);
    sheet.showModal();
  });
  if (outcome !== 'paid' && outcome !== 'silent') return outcome;
  const { code } = await (await atCashier('paid', payment, 'POST')).json();
  return code === 200 ? outcome : 'failed';
}
