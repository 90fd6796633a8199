import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { services } from '@/app/core/services';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { type PetAiChat, readConversationId } from '@/app/modules/pet_manager/controllers/pet_ai_chat';
import { PetManagerController } from '@/app/modules/pet_manager/controllers/pet_manager_controller';
import { EmotionController } from '@/emotions/providers/emotion_controller';
import { drop } from '../../../server/control.ts';
import { eventually } from '../eventually.ts';
import { server, signIn, withServer, xiaoman, zhou } from '../stand_in.ts';

withServer({ as: xiaoman });

vi.mock('@/app/core/widgets/msg_snackbar', () => ({ msgSnackbar: vi.fn() }));
vi.mock('@/platform/speech', () => ({ speech: { isAvailable: async () => false, stop: async () => {} } }));

const historyPath = 'im/message/private/ai/history';
const friendPath = 'im/friend/ai';
let pet: PetManagerController;
const wait = { type: 'processing' };
const answer = (text: string, more = {}) => ({
  type: 'response',
  answer: text,
  message_id: `id of ${text}`,
  ...more,
});

beforeEach(() => {
  pet = new PetManagerController();
});
afterEach(() => {
  pet.chat.close();
});

const texts = (chat: PetAiChat) =>
  chat.chatMessages.map(({ role, text, failure }) => `${role}: ${text}${failure && `[${failure}]`}`);
const settled = (chat: PetAiChat) => eventually(() => expect(chat.isAiReplying).toBe(false));

async function newChat() {
  const chat = pet.changeChat();
  await chat.initializeAiChat(true, '');
  return chat;
}

/** Opens the standing conversation, whose last message is the given one. */
async function resumeAfter(lastMessageContent: string, lastMessageSender: unknown) {
  const data = { conversationId: 'c', lastMessageContent, lastMessageSender };
  server.control.next(friendPath, { envelope: { code: 200, data } });
  const chat = pet.changeChat();
  await chat.initializeAiChat(false, '');
  return chat;
}

function send(chat: PetAiChat, text: string) {
  chat.setInput(text);
  chat.sendCurrentMessage();
}

/** A page of the history, as the server returns it. */
const page = (...lines: [id: number | string, sender: unknown, text: string][]) => ({
  envelope: { code: 200, data: lines.map(([id, sendId, content]) => ({ id, sendId, content })) },
});

test('an answer grows in its bubble, and a question asked meanwhile is refused in a bubble of its own', async () => {
  const chat = await newChat();
  const isRefused = eventually(() => expect(texts(chat).at(-1)).toBe('assistant: [上一条消息仍在处理中]'));
  server.control.nextAnswer(
    { type: 'stream', content: '多喝' },
    isRefused,
    { type: 'stream', content: '水' },
    answer(''),
    { type: 'stream-end' },
  );
  send(chat, ' 口苦怎么办 ');
  await eventually(() => expect(texts(chat)).toEqual(['user: 口苦怎么办', 'assistant: 多喝']));
  send(chat, '还有呢');
  expect(chat.isAiReplying).toBe(true);
  await isRefused;
  expect(chat.isAiReplying).toBe(true);
  await settled(chat);
  expect(texts(chat)[1]).toBe('assistant: 多喝水');
});

test('an answer that breaks off keeps its text and shows the failure', async () => {
  const chat = await newChat();
  server.control.nextAnswer({ type: 'stream', content: '多喝' }, 50, drop);
  send(chat, '口苦怎么办');
  await settled(chat);
  expect(texts(chat)).toEqual(['user: 口苦怎么办', 'assistant: 多喝[连接失败]']);
});

test('without a network a question fails at once, and can be asked again', async () => {
  const chat = await newChat();
  vi.stubGlobal('navigator', { onLine: false });
  send(chat, '口苦怎么办');
  await Promise.resolve();
  vi.unstubAllGlobals();
  await settled(chat);
  expect(texts(chat)).toEqual(['user: 口苦怎么办', 'assistant: [连接失败]']);
  expect(server.control.frames).toEqual([]);
  server.control.nextAnswer(answer('多喝水'));
  if (chat.chatMessages[1]) await chat.regenerateAnswer(chat.chatMessages[1]);
  await eventually(() => expect(texts(chat)[1]).toBe('assistant: 多喝水'));
});

test('an answer without text removes the waiting dots, and counts as a failure for a picture', async () => {
  const chat = await newChat();
  server.control.nextAnswer({ type: 'stream-end' }, answer(''));
  send(chat, '去逛逛');
  await settled(chat);
  expect(texts(chat)).toEqual(['user: 去逛逛', 'assistant: ']);
  server.control.nextAnswer({ type: 'end' });
  chat.attach(new File(['x'], 'a.png', { type: 'image/png' }));
  send(chat, '');
  await settled(chat);
  expect(texts(chat).at(-1)).toBe('assistant: [文件处理失败，请重试]');
});

test('a regenerated answer replaces the old one, which comes back when that fails', async () => {
  const chat = await newChat();
  server.control.nextAnswer(answer('第一次'));
  server.control.nextAnswer(wait, 20, drop);
  server.control.nextAnswer(answer('第三次'));
  send(chat, '口苦怎么办');
  await settled(chat);
  const [, bubble] = chat.chatMessages;
  if (!bubble) throw new Error('no answer');

  chat.regenerateAnswer(bubble);
  expect(bubble.text).toBe('……');
  await settled(chat);
  expect(bubble).toMatchObject({ text: '第一次', messageId: 'id of 第一次', isComplete: true });

  chat.regenerateAnswer(bubble);
  await settled(chat);
  expect(texts(chat)).toEqual(['user: 口苦怎么办', 'assistant: 第三次']);
});

test('only answers to questions can be regenerated, and only one at a time', async () => {
  const chat = await newChat();
  server.control.nextAnswer(answer('多喝水'));
  server.control.nextAnswer(wait);
  chat.receiveLocalSocketMessage('你想了解健康相关的内容');
  send(chat, '口苦怎么办');
  await settled(chat);
  chat.receiveLocalSocketMessage('你想了解商圈相关的内容');
  expect([0, 2, 3].map(chat.isAnswer)).toEqual([false, true, false]);

  send(chat, '还有呢');
  const [, , bubble] = chat.chatMessages;
  if (bubble) await chat.regenerateAnswer(bubble);
  expect(msgSnackbar).toHaveBeenCalledWith('上一条消息仍在处理中');
  expect(bubble?.text).toBe('多喝水');
});

test('regenerating the first answer of a visit finds its question on the server', async () => {
  const chat = pet.changeChat();
  await chat.initializeAiChat(false, '');
  const [bubble] = chat.chatMessages;
  server.control.nextAnswer(answer('再说一次'));
  if (bubble) await chat.regenerateAnswer(bubble);
  await settled(chat);
  expect(texts(chat)).toEqual(['user: 换季容易感冒如何预防', 'assistant: 再说一次']);
});

test('late responses for one conversation never show in another', async () => {
  server.control.next(historyPath, { ...page([1, 'ai', '旧的']), delay: 60 });
  const old = pet.changeChat();
  const opening = old.openHistory('old');
  const next = await newChat();
  server.control.nextAnswer(wait, 60, answer('太晚了'));
  send(next, '在吗');
  const last = await newChat();
  await opening;
  await new Promise((resolve) => setTimeout(resolve, 80));
  expect([texts(old), texts(last), last.isAiReplying, last.isNew]).toEqual([
    ['assistant: 旧的'],
    [],
    false,
    true,
  ]);
});

test('older messages are added on top without repeating those already shown', async () => {
  const own = server.world.byPhone(xiaoman).id;
  const chat = await resumeAfter('您好', own);
  server.control.nextAnswer(answer('在的'));
  send(chat, '在吗');
  await settled(chat);
  expect(texts(chat)).toEqual(['user: 您好', 'user: 在吗', 'assistant: 在的']);

  const shown: [number, unknown, string][] = [
    [5, own, '您好'],
    [6, own, '在吗'],
  ];
  server.control.next(historyPath, page(...shown));
  server.control.next(historyPath, page([3, own, '在吗'], [4, 'ai', '一直在'], [5, own, '您好']));
  server.control.next(historyPath, page());
  await chat.loadChatHistory();
  expect(texts(chat).slice(0, 3)).toEqual(['user: 在吗', 'assistant: 一直在', 'user: 您好']);
  expect([chat.chatMessages.length, chat.hasOlder]).toEqual([5, true]);
  await chat.loadChatHistory();
  expect([chat.chatMessages.length, chat.hasOlder]).toEqual([5, false]);
});

test('repeating an earlier question keeps the earlier one in the history', async () => {
  const chat = pet.changeChat();
  await chat.initializeAiChat(false, '');
  server.control.nextAnswer(wait);
  send(chat, '换季容易感冒如何预防');
  await chat.loadChatHistory();
  const [question, , ...rest] = texts(chat);
  expect(rest).toEqual([question, 'assistant: ……']);
});

test('a page of the history that loads during an answer adds only older messages', async () => {
  const own = server.world.byPhone(xiaoman).id;
  const chat = await resumeAfter('您好', 'ai');
  server.control.nextAnswer({ type: 'stream', content: '您' }, 200, answer('您好'));
  send(chat, '在吗');
  await eventually(() => expect(texts(chat).at(-1)).toBe('assistant: 您'));
  server.control.next(
    historyPath,
    page([1, own, '在吗'], [2, 'ai', '您好'], [3, own, '在吗'], [4, 'ai', '您好']),
  );
  await chat.loadChatHistory();
  expect(texts(chat)).toEqual(['user: 在吗', 'assistant: 您好', 'user: 在吗', 'assistant: 您']);
});

test.each<[string, (chat: PetAiChat) => void]>([
  ['小屿 has said something by itself', (chat) => ['商圈', '广场'].forEach(chat.receiveLocalSocketMessage)],
  [
    'it is asked once more, today',
    (chat) => {
      server.control.nextAnswer(wait);
      send(chat, '在吗');
    },
  ],
])('a question that was asked twice with the same answer is listed twice when %s', async (_, act) => {
  const own = server.world.byPhone(xiaoman).id;
  const chat = await resumeAfter('您好', 'ai');
  act(chat);
  const earlier = page([1, own, '在吗'], [2, 'ai', '您好'], [3, own, '在吗'], [4, 'ai', '您好']);
  for (const line of earlier.envelope.data) Object.assign(line, { sendTime: '2026-01-05 08:00:00' });
  server.control.next(historyPath, earlier);
  await chat.loadChatHistory();
  const exchange = ['user: 在吗', 'assistant: 您好'];
  expect(texts(chat).slice(0, -2)).toEqual([...exchange, ...exchange]);
});

test('an answer is not confused with the last one of the previous visit that has the same text', async () => {
  const own = server.world.byPhone(xiaoman).id;
  const chat = await resumeAfter('您好', 'ai');
  server.control.nextAnswer(answer('您好'));
  send(chat, '在吗');
  await settled(chat);
  server.control.next(historyPath, page([3, own, '在吗'], ['id of 您好', 'ai', '您好']));
  server.control.next(historyPath, page([1, own, '早'], [2, 'ai', '您好']));
  await chat.loadChatHistory();
  expect(texts(chat)).toEqual(['user: 早', 'assistant: 您好', 'user: 在吗', 'assistant: 您好']);
});

test('the history ends when the server repeats its last page', async () => {
  const last = page([1, 'ai', '您好'], [2, 'ai', '在的']);
  for (let i = 0; i < 9; i++) server.control.next(historyPath, last);
  const chat = pet.changeChat();
  await chat.openHistory('old');
  await chat.loadChatHistory();
  expect([texts(chat), chat.hasOlder]).toEqual([['assistant: 您好', 'assistant: 在的'], false]);
  expect(server.control.requestsTo(historyPath)).toHaveLength(3);
});

test('nothing of a chat is left when another resident has signed in', async () => {
  const chat = await newChat();
  send(chat, '我的秘密');
  chat.setInput('写到一半');
  pet.switchTopTab('chat');
  const emotions = services.put(EmotionController, new EmotionController());
  emotions.updateFromServer('angry');
  signIn(zhou);
  expect(emotions.currentEmotion.name).toBe('idle');
  expect([texts(pet.chat), pet.chat.inputText, pet.topTab, chat.isAiReplying]).toEqual([
    [],
    '',
    'assistant',
    false,
  ]);
});

test("a slow search for conversations has its result, but doesn't bring back a deleted one", async () => {
  await pet.history.fetchAiHistory();
  const [first, ...others] = pet.history.aiHistory ?? [];
  server.control.next('im/conversations/ai/list', {
    delay: 60,
    envelope: { code: 200, data: [{ id: first?.conversationId }] },
  });
  const slow = pet.history.fetchAiHistory('冰箱');
  expect(await pet.history.deleteAiConversation(first?.conversationId ?? '')).toBe(true);
  await slow;
  expect(pet.history.aiHistory).toEqual(others.filter(({ title }) => title.includes('冰箱')));
  expect(pet.history.keyword).toBe('冰箱');
  expect(await pet.history.deleteAiConversation('none')).toBe(false);
});

test.each([
  [{ conversationId: ' ', chatId: 7 }, '7'],
  [{ data: { conversation: { id: 'c' } } }, 'c'],
  [{ data: { result: { chat: { id: 'too deep' } } } }, ''],
])('the conversation in %j is "%s"', (record, id) => {
  expect(readConversationId(record)).toBe(id);
});

test.each([
  ['a.png', 'image/png', '[图片]'],
  ['通知.pdf', 'application/pdf', '[文件]'],
])('sending %s needs no text, and a failed upload is shown in the answer', async (name, type, shown) => {
  const chat = await newChat();
  server.control.next('file/upload', { envelope: { code: 500, msg: '空间不足' } });
  for (const isAnswered of [false, true]) {
    // For a question with a file, `regenerateAnswer` puts the file back to be sent again.
    if (isAnswered) await chat.regenerateAnswer(chat.chatMessages.at(-1) as never);
    else chat.attach(new File(['x'], name, { type }));
    expect(chat.inputText).toBe('');
    chat.sendCurrentMessage();
    await settled(chat);
    const [question, answer] = chat.chatMessages.slice(-2);
    expect([question?.text, answer?.failure === '', answer?.text !== '']).toEqual([
      shown,
      isAnswered,
      isAnswered,
    ]);
  }
});
