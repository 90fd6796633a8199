import { expect, test } from 'vitest';
import {
  PetAiHistoryItem,
  PetAiStreamResult,
  PetRecommendFocusFeedModel,
} from '@/app/modules/pet_manager/data/pet_assistant_models';
import {
  PetContactItem,
  PetConversationItem,
  PetFriendRequest,
  PetImMessage,
  PetVideoSignalMessage,
} from '@/app/modules/pet_manager/data/pet_chat_models';

test.each([
  ['1767225600', 1767225600000],
  [1767225600000, 1767225600000],
  ['2026-01-01 08:30:00', new Date(2026, 0, 1, 8, 30).getTime()],
  ['2026-01-01', new Date(2026, 0, 1).getTime()],
  ['2026-01-01T00:30:00Z', Date.UTC(2026, 0, 1, 0, 30)],
  ['昨天 8', undefined],
  ['2026-13-45', undefined],
  [9e18, undefined],
  [{}, undefined],
])('reads %j as a time, or leaves an invalid one out', (value, expected) => {
  expect(PetFriendRequest.fromJson({ createdTime: value }).createdTime?.getTime()).toBe(expected);
  expect(PetAiHistoryItem.fromJson({ lastMessageTime: value }).lastMessageTime?.getTime()).toBe(expected);
});

test('names and ids are read from the first field that is filled', () => {
  const contact = PetContactItem.fromJson({ userId: 1948327650219483137n, nickname: ' ', name: '林小满' });
  expect(contact).toMatchObject({
    id: '1948327650219483137',
    name: '林小满',
    chatId: '1948327650219483137',
    unread: 0,
  });
  expect(PetConversationItem.fromJson({ type: 'group', unread: '3' })).toMatchObject({
    isGroup: true,
    unread: 3,
  });
  expect(PetConversationItem.fromJson({ isGroup: 'true' }).isGroup).toBe(false);
});

test.each([
  [
    { type: 2, content: '菜谱|旧版|https://f/1' },
    { type: 'file', content: '菜谱', localPath: 'https://f/1' },
  ],
  [
    { type: '3', content: '7|https://f/2' },
    { type: 'voice', content: 'https://f/2', durationSec: 7 },
  ],
  [
    { type: 3, content: 'https://f/2' },
    { type: 'voice', localPath: 'https://f/2', durationSec: 0 },
  ],
  [
    { type: 0, content: 'a|b' },
    { type: 'text', content: 'a|b', localPath: 'a|b' },
  ],
  [{ type: -1, content: 'x' }, { type: 'text' }],
  [{ sendId: 12 }, { isMine: true }],
  [{ sendId: 13, self: 'true' }, { isMine: false }],
])('reads the message %j', (json, expected) => {
  expect(PetImMessage.fromJson(json, '12')).toMatchObject(expected);
});

test('isMine is false while nobody is signed in', () => {
  expect(PetImMessage.fromJson({ content: 'x' }, '').isMine).toBe(false);
});

test('a call signal is read from the text of its message', () => {
  const content = '{"roomId":"9","traceId":"t","senderUserId":""}';
  expect(PetVideoSignalMessage.fromJson({ content, sendId: 5 })).toMatchObject({
    roomId: '9',
    senderUserId: '',
    isValid: true,
  });
  expect(PetVideoSignalMessage.fromJson({ content: '你好', sendId: 5 })).toMatchObject({
    senderUserId: '5',
    isValid: false,
  });
});

test('reads the task type of an answer, and keeps only links to web pages', () => {
  const result = PetAiStreamResult.fromJson({
    task_type: 2,
    audio: { data: 'UklG' },
    cards: [
      { title: ' ', name: '草莓', url: 'javascript:alert(1)' },
      '草莓',
      { jumpUrl: 'https://shop.example/1' },
    ],
  });
  expect(result).toMatchObject({ taskType: 'activity', audio: 'UklG', answer: '' });
  expect(result.cards.map(({ title, detailUrl }) => [title, detailUrl])).toEqual([
    ['草莓', ''],
    ['', 'https://shop.example/1'],
  ]);
  expect(PetAiStreamResult.fromJson({ task_type: 'constructor' }).taskType).toBe('text');
});

test('reads recommended posts from one list or one for each type, inside "data" or not', () => {
  const video = {
    type: ' VIDEO ',
    description: '[{"text":"早餐"},{"text":" "},{"text":"三分钟"}]',
    author: {},
  };
  const [post] = PetRecommendFocusFeedModel.fromJson({
    data: { type: 2, video: [video], image_text: [{}, {}] },
  }).currentItems;
  expect(post).toMatchObject({ isVideo: true, titleText: '早餐\n三分钟', authorNameText: '匿名作者' });
  const both = PetRecommendFocusFeedModel.fromJson({ posts: [{ title: '花园' }], data: { posts: [{}, {}] } });
  expect(both.currentItems.map(({ titleText }) => titleText)).toEqual(['花园']);
});
