import { failureText } from '@/app/core/utils/failure';
import { asMap, isMap, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { printDebug } from '@/app/data/services/logger_service';
import { withTimeout } from '@/platform/clock';
import { deliverScript, goBackScript } from './merchant_bridge_script';
import { merchantMethods } from './merchant_methods';

const closing = ['closePage', 'goBack', 'navigateBack', 'uni.navigateBack'];

/** Reads a request. Instead of JSON, a page may also post just the name of a method. */
function readRequest(message: string) {
  const read = readJson(message);
  const request: Json = isMap(read) ? read : { method: message };
  return {
    requestId: String(request.requestId ?? ''),
    method: String(request.method ?? ''),
    params: asMap(request.params),
  };
}

export interface ShopPage {
  /** Runs a script in the shop's page; rejects when another site is in view. */
  run: (script: string) => Promise<unknown>;
  closePage: () => void;
  isOpen: () => boolean;
}

/** What the merchant's shop can ask of the phone. Every request gets exactly one answer. */
export class MerchantWebBridge {
  constructor(private readonly page: ShopPage) {}

  async handle(message: string): Promise<void> {
    const { requestId, method, params } = readRequest(message);
    const isClosing = closing.includes(method);
    const result = isClosing ? { success: true, granted: false } : await this.answer(method, params);
    // First the answer: the page is gone afterwards.
    await this.page
      .run(deliverScript({ requestId, method, ...result }))
      .catch((error) => printDebug(`[MerchantH5] result of ${method} skipped: ${failureText(error)}`));
    if (isClosing) this.page.closePage();
  }

  private async answer(method: string, params: Json): Promise<Json> {
    const perform = Object.hasOwn(merchantMethods, method) ? merchantMethods[method] : undefined;
    const refused = { success: false, granted: false };
    if (!perform) return { ...refused, message: `Unsupported native method: ${method}` };
    try {
      return await perform(params, this.page);
    } catch (error) {
      return { ...refused, message: failureText(error) };
    }
  }

  /** Goes back within the shop's own pages; resolves with false when that isn't possible. */
  async navigateBackWithinMerchant(): Promise<boolean> {
    // If the shop doesn't respond, the resident can still leave.
    const answer = await withTimeout(1500, this.page.run(goBackScript)).catch(() => false);
    return String(answer).toLowerCase() === 'true';
  }
}
