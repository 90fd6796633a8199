import { Failure } from '@/app/core/utils/failure';
import { encodeJson, type Int64 } from '@/app/core/utils/json_value';
import { intRule, model, readJson, textRule } from '@/app/core/utils/readers';
import type { PropertyPaymentRequest } from '@/app/data/providers/property_payment';
import { preferences } from '@/platform/preferences';
import { TokenService } from './token_service';

/** A payment whose end the app hasn't seen. The phone may end the app while the resident is in WeChat or Alipay. */
export interface UnfinishedPropertyPayment extends PropertyPaymentRequest {
  /** False once the resident has come back without paying. */
  mayBePaid: boolean;
}

const text = textRule();
const Stored = model({
  billId: intRule()('billId'),
  idempotencyKey: text('idempotencyKey'),
  subject: text('subject'),
  channel: (json): PropertyPaymentRequest['channel'] =>
    json.channel === 'ALIPAY_APP' ? 'ALIPAY_APP' : 'WX_APP',
  usePoints: (json) => json.usePoints === true,
  mayBePaid: (json) => json.mayBePaid !== false,
});

const keyOf = (billId: Int64) => `property_payment_intent_${TokenService.userId}_${billId}`;

/** One for each resident and bill. */
export const PropertyPaymentPreferencesStore = {
  find(billId: Int64): UnfinishedPropertyPayment | undefined {
    const stored = Stored.fromJson(readJson(preferences.get(keyOf(billId)) ?? ''));
    const isWhole = stored.billId === billId && /^[1-9]\d{12}$/.test(stored.idempotencyKey);
    return isWhole ? stored : undefined;
  },
  save(payment: UnfinishedPropertyPayment) {
    if (TokenService.userId <= 0) throw new Failure('请登录后支付物业费');
    preferences.set(keyOf(payment.billId), encodeJson(payment));
  },
  remove: (billId: Int64) => preferences.remove(keyOf(billId)),
};
