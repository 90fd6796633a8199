import { type Json, parseBool } from '@/app/core/utils/json_value';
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
    liked: (json: Json) => json.liked === '是' || parseBool(json.liked),
  },
  {
    get displayName() {
      return this.memberName || '匿名用户';
    },
  },
);
export type RankItemModel = Model<typeof RankItemModel>;
