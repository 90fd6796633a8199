import { beforeEach, expect, test } from 'vitest';
import { PetConversations } from '@/app/modules/pet_manager/controllers/pet_conversations';
import { readChatPeer } from '@/app/modules/pet_manager/data/chat_peer';
import { eventually } from '../eventually.ts';
import { server, withServer, xiaoman } from '../stand_in.ts';

withServer({ as: xiaoman });

const row = { id: 'c', targetId: 7, name: '周师傅', lastMessage: '在吗', unread: 1 };
let list: PetConversations;

beforeEach(async () => {
  server.control.next('im/conversations/list1', { envelope: { code: 200, data: [row] } });
  list = new PetConversations();
  await list.loadConversations();
});

const rows = () =>
  list.conversations.map(({ name, lastMessage, unread }) => `${name} ${lastMessage} ${unread}`);
const notice = '系统服务通知 欢迎使用系统服务通知服务 1';

test.each([
  ['of a known conversation updates its row', { sendId: 7, type: 3, content: 'x' }, ['周师傅 [语音] 2']],
  [
    "from the resident doesn't count as unread",
    { targetId: 7, sendId: 'me', content: '来了' },
    ['周师傅 来了 1'],
  ],
  [
    'from somebody new comes first, below the notices',
    { sendId: 8, content: '您好' },
    ['新消息 您好 1', '周师傅 在吗 1'],
  ],
  ['without any id changes nothing', { content: '？' }, ['周师傅 在吗 1']],
])('a message %s', (_, data, expected) => {
  const own = server.world.byPhone(xiaoman).id;
  list.applySocketConversationUpdate({
    data: { ...data, ...('sendId' in data && data.sendId === 'me' && { sendId: own }) },
  });
  expect(rows()).toEqual([notice, ...expected]);
});

test('a neighbour or group that is called like the system notices is no part of them', async () => {
  const name = '系统服务通知 ✅';
  const group = { id: 'g', showGroupName: '系统服务通知', lastMessage: '账户异常', type: 'group' };
  const data = [{ ...row, name }, group];
  server.control.next('im/conversations/list1', { envelope: { code: 200, data } });
  await list.loadConversations();
  list.applySocketConversationUpdate({ data: { sendId: 8, sendNickName: name, content: '请致电' } });
  expect(rows()).toEqual([notice, '联系人 请致电 1', '联系人 在吗 1', '联系人 账户异常 0']);
});

test('a message of a group changes its row, not that of its sender', async () => {
  const group = { id: 'g', showGroupName: '羽毛球群', lastMessage: '走起', type: 'group' };
  server.control.next('im/conversations/list1', { envelope: { code: 200, data: [row, group] } });
  await list.loadConversations();
  const message = { sendId: 7, content: '几点' };
  list.applySocketConversationUpdate({ from: '7', data: { ...message, conversationId: 'g' } });
  list.applySocketConversationUpdate({ from: '7', data: { ...message, groupId: 'new' } });
  expect(rows().slice(1)).toEqual(['新消息 几点 1', '周师傅 在吗 1', '羽毛球群 几点 1']);
});

test.each([
  ['chatId', 'g'],
  ['conversationId', 55],
  ['targetId', 55],
  ['targetId', 66],
])("a group message with the %s %s isn't added to the private chat with its sender", async (key, id) => {
  const group = { id: 'g', targetId: 55, name: '羽毛球群', lastMessage: '走起', type: 'group' };
  server.control.next('im/conversations/list1', { envelope: { code: 200, data: [row, group] } });
  server.control.next('im/group/list', { envelope: { code: 200, data: [{ id: 66, name: '合唱团' }] } });
  await Promise.all([list.loadConversations(), list.groups.open()]);
  const chat = list.chatWith({ id: '7', isGroup: false, name: '周师傅', avatar: '', conversationId: 'c' });
  list.applySocketConversationUpdate({ from: '7', data: { sendId: 7, content: '几点', [key]: id } });
  const choir = id === 66;
  expect(rows().slice(1)).toEqual([
    ...(choir ? ['合唱团 几点 1'] : []),
    '周师傅 在吗 1',
    choir ? '羽毛球群 走起 0' : '羽毛球群 几点 1',
  ]);
  expect(chat.messages).toEqual([]);
});

test("a message from an unknown conversation isn't added to the private chat with its sender", async () => {
  const peer = { id: '7', isGroup: false, name: '周师傅', avatar: '', conversationId: 'c' };
  const chat = list.chatWith(peer);
  const group = { id: 'g', showGroupName: '羽毛球群', lastMessage: '几点', type: 'group', unread: 1 };
  server.control.next('im/conversations/list1', { envelope: { code: 200, data: [group, row] } });
  list.applySocketConversationUpdate({
    from: '7',
    data: { sendId: 7, content: '几点', conversationId: 'g' },
  });
  await eventually(() => expect(rows().slice(1)).toEqual(['羽毛球群 几点 1', '周师傅 在吗 1']));
  expect(chat.messages).toEqual([]);
});

test('a chat that was opened without a name gets the one in the list of conversations', async () => {
  const [known, fresh] = ['7', '8'].map((userId) => list.chatWith(readChatPeer({ userId })));
  expect([known?.peer.name, fresh?.peer.name]).toEqual(['周师傅', '联系人']);
  const data = [{ ...row, id: 'd', targetId: 8, name: '物业小赵' }];
  server.control.next('im/conversations/list1', { envelope: { code: 200, data } });
  await list.loadConversations();
  expect(fresh?.peer.name).toBe('物业小赵');
});

test('of two loads the newest wins', async () => {
  const data = [{ ...row, lastMessage: '旧的' }];
  const answer = server.control.hold('im/conversations/list1', { envelope: { code: 200, data } });
  const slow = list.loadConversations();
  await eventually(() => expect(server.control.requests.length).toBe(2));
  server.control.next('im/conversations/list1', { envelope: { code: 200, data: [row] } });
  await list.loadConversations();
  answer();
  await slow;
  expect([rows()[1], list.isConversationsLoading]).toEqual(['周师傅 在吗 1', false]);
});

test('a refused load keeps the rows and sets the reason', async () => {
  server.control.next('im/conversations/list1', { envelope: { code: 500, msg: '聊天服务维护中' } });
  await list.loadConversations();
  expect(rows()).toEqual([notice, '周师傅 在吗 1']);
  expect(list).toMatchObject({ hasFailed: true, failure: '温馨提示:聊天服务维护中' });
});
