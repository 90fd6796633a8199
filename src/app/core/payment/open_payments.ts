import type { Int64 } from '@/app/core/utils/json_value';

/**
 * The orders for which WeChat or Alipay were opened without telling the end, by what opened them. Their money may be on
 * its way, though the server still takes them for unpaid.
 */
export const openPayments = new Map<string, Int64>();
