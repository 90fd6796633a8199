import { countRule, intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();
const strict = { fallback: undefined, reals: 'refuse' } as const;

/** A friend in the resident's messages. */
export const MyFriend = model({
  id: intRule(strict)('id'),
  nickName: text('nickName'),
  headImage: text('headImage'),
  friendType: countRule(strict)('friendType'),
  friendPhone: text('friendPhone'),
});
export type MyFriend = Model<typeof MyFriend>;
