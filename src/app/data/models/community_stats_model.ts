import { countRule, intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule({ trim: true, nullText: true });
const count = countRule({ reals: 'round' });

/** What profiles show for residents without a name, without words about themselves, or without a known id. */
export const profileFallbacks = {
  name: '澄屿坊的粉',
  bio: '如果你从来不迫使自己走出舒适区，便永远无法进步',
  id: '*******',
};

/** A resident's profile card with the counts of their community life. */
export const CommunityStatsModel = model({
  userId: intRule({ reals: 'round' })('userId'),
  /** The resident's own words about themselves. */
  remark: text('remark'),
  nickName: text('nickName'),
  avatar: text('avatar'),
  /** The cover picture behind the card. */
  backgrounds: text('backgrounds'),
  sex: text('sex'),
  birthday: text('birthday'),
  age: countRule({ reals: 'round', fallback: undefined })('age'),
  postLikeCount: count('postLikeCount'),
  mutualFollowCount: count('mutualFollowCount'),
  followingCount: count('followingCount'),
  followerCount: count('followerCount'),
});
export type CommunityStatsModel = Model<typeof CommunityStatsModel>;
