import { expect, test, vi } from 'vitest';
import * as toasts from '@/app/core/widgets/toast';
import { GroupCreateInfoController } from '@/app/modules/pet_manager/controllers/group_create_info_controller';
import { GroupSettingsController } from '@/app/modules/pet_manager/controllers/group_settings_controller';
import type { PetContactItem } from '@/app/modules/pet_manager/data/pet_chat_models';
import { PetManagerApi } from '@/app/modules/pet_manager/data/pet_manager_api';
import { entryOf } from '../entry_of.ts';
import { chen, server, signIn, withServer, xiaoman, zhou } from '../stand_in.ts';

withServer({ as: xiaoman });

const names = (list: { name: string }[]) => list.map(({ name }) => name);

test('a private message reaches the other resident, unread, under an id beyond 53 bits', async () => {
  const aunt = String(server.world.byPhone(zhou).id);
  await PetManagerApi.sendChatMessage(aunt, '包子很好吃！', false, 'text');
  await PetManagerApi.sendChatMessage(aunt, '7|https://files.example/a.m4a', false, 'voice');
  expect((await PetManagerApi.fetchChatHistory(aunt, false)).slice(-2)).toMatchObject([
    { content: '包子很好吃！', type: 'text', isMine: true },
    { localPath: 'https://files.example/a.m4a', type: 'voice', durationSec: 7 },
  ]);

  signIn(zhou);
  const row = async () =>
    (await PetManagerApi.fetchConversations()).find(({ targetId }) => targetId === '1001');
  expect(await row()).toMatchObject({ lastMessage: '[语音]', unread: 2, isGroup: false });
  await PetManagerApi.clearConversationUnread((await row())?.id ?? '');
  expect(await row()).toMatchObject({ unread: 0 });
});

test('an accepted request makes friends of both', async () => {
  const { id } = signIn(chen);
  const [request] = await PetManagerApi.getFriendRequestList();
  if (!request) throw new Error('the seeds have nobody who asks');
  const before = await PetManagerApi.getFriendRequestCount();
  await PetManagerApi.acceptFriendRequest(request.id);
  expect(await PetManagerApi.getFriendRequestCount()).toBe(before - 1);
  expect(names(await PetManagerApi.fetchFriends())).toContain(request.fromUserNickName);
  signIn(String(request.fromUserPhone));
  expect(await PetManagerApi.fetchFriendById(String(id))).toMatchObject({ name: '老陈修修补补' });
});

test('a group is made, renamed by its owner only, and left', async () => {
  const friend = server.world.byPhone(chen).id;
  const made = await PetManagerApi.createGroup('周末骑行', '', [friend]);
  const group = String(made?.groupId);
  await PetManagerApi.updateGroup(group, '周末骑行队', '戴好头盔');
  await PetManagerApi.sendChatMessage(group, '八点出发', true, 'text');

  signIn(chen);
  expect(await PetManagerApi.fetchGroupDetail(group)).toMatchObject({ name: '周末骑行队', unread: 1 });
  expect(await PetManagerApi.fetchGroupMembers(group)).toHaveLength(2);
  await expect(PetManagerApi.updateGroup(group, '老陈的队', '')).rejects.toThrow('温馨提示:只有群主可以修改');
  await PetManagerApi.quitGroup(group);
  expect(await PetManagerApi.fetchGroupDetail(group)).toBeUndefined();
});

test('a member who has a dissolved group still open can leave it', async () => {
  const made = await PetManagerApi.createGroup('周末骑行', '', [server.world.byPhone(chen).id]);
  const id = String(made?.groupId);
  await PetManagerApi.deleteGroup(id);
  signIn(chen);
  const close = vi.fn();
  const settings = new GroupSettingsController(entryOf({ chat_id: id, is_group: true }, { close }));
  await settings.members.open();
  expect(settings.members.error).toBe('');
  await settings.exitGroup();
  expect(close).toHaveBeenCalledWith({ removed: true });
});

test("leaving a group doesn't succeed when the sign-in has expired", async () => {
  const id = String((await PetManagerApi.createGroup('周末骑行', '', []))?.groupId);
  const close = vi.fn();
  server.control.next(`im/group/quit/${id}`, { envelope: { code: 401 } });
  await new GroupSettingsController(entryOf({ chat_id: id, is_group: true }, { close })).exitGroup();
  expect(close).not.toHaveBeenCalled();
});

test('conversations with the assistant are kept, found by a word, read page by page and deleted', async () => {
  const [latest, ...others] = await PetManagerApi.fetchAiHistory(' ');
  const found = await PetManagerApi.fetchAiHistory('冰箱');
  expect(found.map(({ title }) => title)).toEqual(['怎么去除冰箱里的异味']);
  const id = String(latest?.conversationId);
  const page = await PetManagerApi.aiLoadChatHistory(id, 1);
  expect(page.map(({ role }) => role)).toEqual(['user', 'assistant']);
  expect(await PetManagerApi.aiLoadChatHistory(id, 2)).toEqual([]);
  await PetManagerApi.deleteAiConversation(id);
  expect(await PetManagerApi.fetchAiHistory()).toHaveLength(others.length);
  await expect(PetManagerApi.deleteAiConversation(' ')).rejects.toThrow(TypeError);
});

test.each([
  { data: { records: [{ id: 7 }] } },
  { rows: [{ id: 7 }, 'stray'] },
  { data: '[{"id":7}]' },
  { data: { total: 1, result: {}, data: { list: [{ id: 7 }] } } },
])('a list is found wherever the server wraps it: %j', async (envelope) => {
  server.control.next('im/conversations/list1', { envelope: { code: 200, ...envelope } });
  expect((await PetManagerApi.fetchConversations()).map(({ id }) => id)).toEqual(['7']);
});

test.each([
  [{ data: null, rows: [{ userId: 8, nickName: '周阿姨' }] }, ['8']],
  [{ data: { userId: 8, nickName: '周阿姨' } }, ['8']],
  [{ data: { user: { uid: '8', name: '周阿姨' } } }, ['8']],
  [{ data: 8 }, ['8']],
  [{ data: ['8', 9] }, ['8', '9']],
  [{ data: { total: 0, records: [] } }, []],
])('reads found residents from a list or a single record: %j', async (envelope, ids) => {
  server.control.next('im/user/findByName', { envelope: { code: 200, ...envelope } });
  expect((await PetManagerApi.searchUsers('周阿姨')).map(({ id }) => id)).toEqual(ids);
});

test('a group counts as created only if there is a new one, not an older one with the same name', async () => {
  const friend = { id: String(server.world.byPhone(chen).id), chatId: '', name: '老陈' } as PetContactItem;
  await PetManagerApi.createGroup('周末骑行', '', [server.world.byPhone(chen).id]);
  const toast = vi.spyOn(toasts, 'toast').mockImplementation(() => {});
  let isOpen = false;
  const page = {
    replace: vi.fn(),
    get isOpen() {
      return isOpen;
    },
  };
  const { form, save } = new GroupCreateInfoController(entryOf({ selected_friends: [friend] }, page));
  form.name.text = '周末骑行';
  form.notice.text = '戴好头盔';
  // Closing the page while the older groups are being looked up creates none.
  await save();
  expect(server.control.requestsTo('im/group/create')).toHaveLength(1);
  isOpen = true;
  server.control.next('im/group/create', { loseRequest: true });
  await save();
  expect(toast).not.toHaveBeenCalledWith('创建成功');
  server.control.next('im/group/create', { loseResponse: true });
  await save();
  expect(toast).toHaveBeenLastCalledWith('创建成功');
});
