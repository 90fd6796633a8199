import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();
const int = intRule({ fallback: undefined, reals: 'refuse' });

/** A friend in the resident's messages. */
export const MyFriend = model({
  id: int('id'),
  nickName: text('nickName'),
  headImage: text('headImage'),
  friendType: int('friendType'),
  friendPhone: text('friendPhone'),
});
export type MyFriend = Model<typeof MyFriend>;
