import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { PetManagerApi } from '@/app/modules/pet_manager/data/pet_manager_api';
import { PetManagerTab } from '@/app/modules/pet_manager/data/pet_manager_tab';
import { PetImSocketService } from '@/app/modules/pet_manager/services/pet_im_socket_service';
import { openBlankPages } from '../blank_pages.ts';
import { eventually } from '../eventually.ts';
import { postAs, server, signIn, signOut, withServer, writeToXiaoman, xiaoman, zhou } from '../stand_in.ts';
import { time } from '../time.ts';

withServer();

let socket: PetImSocketService;
const tab = { applySocketConversationUpdate: vi.fn(), loadConversations: vi.fn(), catchUp: vi.fn() };

const connected = () => eventually(() => expect(socket.isConnected).toBe(true));
const sent = () => server.control.framesTo('/im') as Record<string, unknown>[];

beforeEach(async () => {
  services.put(PetManagerTab, tab as never);
  await openBlankPages('/main/tab', '/pet-manager/video-call');
  vi.clearAllMocks();
  socket = await new PetImSocketService().init();
});
afterEach(() => {
  socket.onClose();
});

test('reconnects at once when the phone is online again, and loads what it has missed', async () => {
  const phone = new EventTarget();
  vi.stubGlobal('addEventListener', phone.addEventListener.bind(phone));
  vi.stubGlobal('removeEventListener', phone.removeEventListener.bind(phone));
  socket.onClose();
  socket = await new PetImSocketService().init();
  signIn(xiaoman);
  await connected();
  time.stop();
  server.breakSockets();
  await eventually(() => expect(socket.isConnected).toBe(false));
  tab.catchUp.mockClear();
  phone.dispatchEvent(new Event('online'));
  await connected();
  await time.advance(3000);
  expect(tab.catchUp).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
});

test('connects after the sign-in, sends the waiting frames, and disconnects at the sign-out', async () => {
  const { id } = signIn(xiaoman);
  for (let i = 0; i <= 100; i++) socket.sendRaw(`{"note":${i}}`);
  await connected();
  await eventually(() => expect(sent()).toHaveLength(101));
  expect(sent()[0]).toMatchObject({ cmd: '0', data: { accessToken: expect.stringContaining('.') } });
  expect(
    sent()
      .slice(1)
      .map(({ note }) => note),
  ).toEqual(Array.from({ length: 100 }, (_, i) => i + 1));

  signIn(zhou);
  await eventually(() => expect(server.control.frames.at(-1)?.resident.id).not.toBe(id));
  signOut();
  socket.sendRaw('{"note":"nobody"}');
  const closed = { path: '/im', code: 1000, reason: 'close' };
  await eventually(() => expect(server.control.closes).toEqual([closed, closed]));
  expect(socket.isConnected).toBe(false);
});

test('messages are emitted and shown in the list, but call signals are only emitted', async () => {
  signIn(xiaoman);
  await connected();
  const aunt = async () => (await PetManagerApi.fetchConversations()).find(({ name }) => name === '周阿姨');
  const unread = Number((await aunt())?.unread);
  const heard: string[] = [];
  socket.chatStream.listen(({ content }) => heard.push(content));
  const signal = '{"prefix":"[VIDEOCALL_SIGNAL]","action":"leave","traceId":"1"}';
  for (const [type, content] of [
    [0, '在家吗？'],
    [0, signal],
    [2, '菜谱.pdf|https://files.example/1'],
  ] as const)
    await writeToXiaoman(zhou, content, type);
  await eventually(() => expect(heard).toEqual(['在家吗？', signal, '菜谱.pdf|https://files.example/1']));
  expect(tab.applySocketConversationUpdate).toHaveBeenCalledTimes(2);
  await eventually(() => expect(tab.loadConversations).toHaveBeenCalledTimes(2));

  expect(await aunt()).toMatchObject({ lastMessage: '[文件]', unread: unread + 2 });
});

/** 周阿姨 calls, and the phone has heard of it. */
async function callXiaoman(mode: string) {
  tab.applySocketConversationUpdate.mockClear();
  await postAs(zhou, `im/webrtc/private/setup?uid=1001&mode=${mode}`);
  await writeToXiaoman(zhou, '接一下', 0);
  await eventually(() => expect(tab.applySocketConversationUpdate).toHaveBeenCalled());
}

test('an invitation opens the call once, with the name of the caller', async () => {
  signIn(xiaoman);
  await connected();
  await callXiaoman('video');
  await eventually(() => expect(nav.current).toBe('/pet-manager/video-call'));
  const caller = String(server.world.byPhone(zhou).id);
  expect(nav.page?.args).toMatchObject({
    roomId: '1001',
    sendId: caller,
    displayName: '周阿姨',
    isCaller: false,
    mode: 'video',
  });

  await callXiaoman('audio');
  expect(nav.pages).toHaveLength(2);
});

test.each([true, false])(
  'a call that arrives while the page of the last one closes rings afterwards (last one made here: %s)',
  async (isCaller) => {
    signIn(xiaoman);
    await connected();
    const last = { sendId: String(server.world.byPhone(zhou).id), isCaller, isOver: true };
    if (isCaller) socket.beginCall(last as never);
    socket.isCalled = !isCaller;
    nav.push('/pet-manager/video-call', last as never).then(() => {
      socket.outgoing = undefined;
      socket.isCalled = false;
    });
    await callXiaoman('audio');
    expect(nav.page?.args).toBe(last);
    nav.pop();
    await eventually(() => expect(nav.page?.args).toMatchObject({ isCaller: false, mode: 'audio' }));
    expect(nav.page?.args).not.toHaveProperty('isAnswered');
  },
);
