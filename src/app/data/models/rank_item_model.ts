import type { Json } from '@/app/core/utils/json_value';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { countRule, intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();
const count = countRule();

/** One neighbour on the honour roll. */
export const RankItemModel = model(
  {
    id: intRule()('id'),
    ranking: count('ranking'),
    memberId: intRule()('memberId'),
    memberName: text('memberName'),
    memberAvatar: text('memberAvatar'),
    honorValue: count('honorValue'),
    liked: ({ liked }: Json) => ['true', '1', '是'].includes(String(liked).toLowerCase()),
  },
  {
    get displayName() {
      return maskPhoneNumber(this.memberName) || '匿名用户';
    },
  },
);
export type RankItemModel = Model<typeof RankItemModel>;
