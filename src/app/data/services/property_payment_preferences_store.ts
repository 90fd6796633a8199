import { Failure } from '@/app/core/utils/failure';
import { encodeJson, type Int64 } from '@/app/core/utils/json_value';
import { countRule, intRule, model, readJson, textRule } from '@/app/core/utils/readers';
import { payApps, payChannels } from '@/app/data/providers/pay';
import type { PropertyPaymentRequest } from '@/app/data/providers/property_payment';
import { preferences } from '@/platform/preferences';
import { TokenService } from './token_service';

/** A payment whose outcome is unknown. `payments` knows whether money may have been paid. */
export interface UnfinishedPropertyPayment extends PropertyPaymentRequest {
  /** The bill's amount at that time, and the part of it that points were to pay. In fen. */
  dueFen: number;
  deductedFen: number;
}

const text = textRule();
const count = countRule();
const channels = payApps.map((app) => payChannels[app]);
const Stored = model({
  billId: intRule()('billId'),
  idempotencyKey: text('idempotencyKey'),
  subject: text('subject'),
  channel: (json) => channels.find((one) => one === json.channel) ?? payChannels.wechat,
  usePoints: (json) => json.usePoints === true,
  dueFen: count('dueFen'),
  deductedFen: count('deductedFen'),
});

/**
 * Stores one unfinished payment per bill, for the resident who is signed in when the store is created: they may be
 * signed out while they pay.
 */
export class PropertyPaymentPreferencesStore {
  readonly #userId = TokenService.userId;
  #keyOf = (billId: Int64) => `property_payment_intent_${this.#userId}_${billId}`;

  find(billId: Int64): UnfinishedPropertyPayment | undefined {
    const stored = Stored.fromJson(readJson(preferences.get(this.#keyOf(billId)) ?? ''));
    const isWhole = stored.billId === billId && /^[1-9]\d{12}$/.test(stored.idempotencyKey);
    return isWhole ? stored : undefined;
  }

  save(payment: UnfinishedPropertyPayment) {
    if (this.#userId <= 0) throw new Failure('请登录后支付物业费');
    preferences.set(this.#keyOf(payment.billId), encodeJson(payment));
  }

  remove = (billId: Int64) => preferences.remove(this.#keyOf(billId));
}
