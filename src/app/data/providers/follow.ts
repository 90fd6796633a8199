/*
 * Reads and changes whether the resident follows another user. Both changes await the server
 * before reporting the action, so a request that throws goes unreported.
 */
import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { type Int64, parseBool } from '@/app/core/utils/json_value';

export async function isFollowingMyFriend(userId: Int64): Promise<boolean> {
  const { data, rows } = requireSignIn(await DioHttp.get(`im/myFriend/isFollowing/${userId}`));
  // `??` keeps a `data` of false; `rows` counts only when `data` is null or undefined.
  return parseBool(data ?? rows);
}

export async function followMyFriend(userId: Int64) {
  const reply = await DioHttp.post(`im/myFriend/follow/${userId}`);
  BehaviorReporter.instance.reportCurrentAction('关注用户', 'follow', { targetId: String(userId) });
  return reply;
}

export async function unfollowMyFriend(userId: Int64) {
  const reply = await DioHttp.delete(`im/myFriend/unfollow/${userId}`);
  BehaviorReporter.instance.reportCurrentAction('取消关注', 'follow', { targetId: String(userId) });
  return reply;
}
