/** Labels for the server's names of card scopes, record types and card states. */
const scopes: Record<string, string> = {
  GENERAL: '通用卡',
  HOME_SERVICE: '上门服务卡',
  GROUP_BUY: '到店团购卡',
  COMMUNITY_GROUP_BUY: '社区团购卡',
};
export const cardScopes = Object.keys(scopes);
export const scopeLabel = (scope: string): string => scopes[scope.toUpperCase()] ?? '通用卡';

const types: Record<string, string> = {
  RECHARGE: '充值成功',
  CONSUME: '消费',
  REFUND: '消费退款',
  EXPIRE: '过期扣减',
  ADJUST: '余额调整',
};
export const ledgerTypeLabel = (type: string): string => types[type.toUpperCase()] ?? (type || '卡包明细');

export const cardStates = [
  { value: 'ACTIVE', label: '可使用' },
  { value: 'USED', label: '已用完' },
  { value: 'FROZEN', label: '已冻结' },
  { value: 'EXPIRED', label: '已过期' },
];
export const cardStatusLabel = (status: string): string =>
  cardStates.find(({ value }) => value === status.toUpperCase())?.label ?? (status || '状态未知');
