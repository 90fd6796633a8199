import { expect, test } from 'vitest';
import { CommentModel } from '@/app/data/models/comment_model';
import { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { listingOf } from '@/app/data/models/listing';
import { listingReader } from '@/app/data/models/my_listing';

const parts = [
  { type: 1, text: '周末' },
  { type: 2, text: '#夜跑' },
  { type: 3, text: '@林' },
];

test.each([
  [
    listingOf('job'),
    { id: 0, gigPostId: '15', ownerId: 8, contactName: '王师傅' },
    { id: 15, ownerId: 8, rating: 100, seller: { userId: 8, nickName: '王师傅' } },
  ],
  [listingOf('house'), { houseId: 0, houseInfoId: 12, userId: 5 }, { id: 12, ownerId: 5, isOn: true }],
  [
    listingOf('secondHand'),
    { secondHandItemId: 9, userInfo: { userId: 3 }, price: '99.9', images: ['a', ' b'], isLike: 1 },
    { id: 9, owner: { userId: 3 }, price: 99.9, reaction: { isLiked: true } },
  ],
  [listingOf('secondHand'), { itemId: 4, price: '面议' }, { id: 4, price: undefined, shipping: '包邮' }],
  [listingReader('house'), { houseInfoId: 12 }, { id: 12, source: { houseId: 12 } }],
  [
    ImgtItemModel,
    { id: '12', category: '生活', mediaUrl: 'a,, b,', description: JSON.stringify(parts), like: '1' },
    {
      id: 12,
      categoryName: '生活',
      imagesList: ['a', 'b'],
      displayText: '周末#夜跑',
      reaction: { isLiked: true },
    },
  ],
  [ImgtItemModel, { description: '[1]', title: ' 散步 ' }, { displayText: '[1]' }],
  [ImgtItemModel, { title: ' 散步 ' }, { displayText: '散步', publisherUser: undefined }],
  [
    CommentModel,
    { commentsId: '5', likeCount: '12', commenter: { userId: 3, nikeName: '林' }, childComments: null },
    { id: 5, reaction: { likeCount: 12 }, commenter: { userId: 3, nickName: '林' }, childComments: [] },
  ],
])('reads records with missing or differently named fields %#', (record, json, expected) => {
  expect(record.fromJson(json as never)).toMatchObject(expected);
});
