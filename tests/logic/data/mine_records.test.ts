import { expect, test } from 'vitest';
import { CommunityStatsModel } from '@/app/data/models/community_stats_model';
import { CommunityWatchHistoryItemModel } from '@/app/data/models/community_watch_history_item_model';
import { MyVideoItemModel } from '@/app/data/models/my_video_item_model';
import { SocialContactModel } from '@/app/data/models/social_contact_model';

test.each([
  [MyVideoItemModel, { id: '12', type: 2.0, title: null }, { id: 12, type: 2, title: '' }],
  [
    CommunityStatsModel,
    { age: 'null', followerCount: 'abc', remark: ' 种花 ', sex: 'null' },
    { age: undefined, followerCount: 0, remark: '种花', sex: '' },
  ],
  [CommunityStatsModel, { age: 30.5 }, { age: 31 }],
  [SocialContactModel, { userId: null, friendId: '7', nickname: ' ', name: 'Q' }, { id: 7, name: 'Q' }],
  [SocialContactModel, { userId: 0, friendId: 9 }, { id: 0 }],
  [
    CommunityWatchHistoryItemModel,
    { fouseUser: {}, focusUser: { nickName: 'A' }, focusUserId: 3 },
    { authorName: 'A', authorId: 3 },
  ],
  [
    CommunityWatchHistoryItemModel,
    { sysUser: { userName: 'B', avatar: 'b.png' } },
    { authorName: 'B', authorAvatar: 'b.png' },
  ],
])('reads records with missing or differently named fields %#', (record, json, expected) => {
  expect(record.fromJson(json)).toMatchObject(expected);
});
