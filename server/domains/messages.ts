import type { WebSocket } from 'ws';
import { asMap, decodeJson, encodeJson, type Int64, type Json } from '../../src/app/core/utils/json_value.ts';
import {
  byId,
  historyPage,
  type MakeDomain,
  refuse,
  requireFields,
  residentOf,
  timeText,
} from '../domain.ts';
import { broadcasts, groups as groupSeeds, notifications, privateChats } from '../seeds/messages.ts';
import { privateMessages } from '../shared/private_messages.ts';
import type { Resident } from '../world.ts';
import { person } from './account.ts';

interface Group {
  id: Int64;
  name: string;
  notice: string;
  /** Below /files/. */
  picture: string;
  owner: Resident;
  members: Resident[];
}

interface Message {
  id: Int64;
  from: Resident;
  to: Resident | Group;
  /** 0 text, 1 picture, 2 file, 3 voice, or `callEnd`. */
  type: number;
  content: string;
  time: number;
}

const minute = 60_000;
const isGroup = (chat: Resident | Group): chat is Group => 'members' in chat;
const isSignal = ({ content }: Message) => content.includes('[VIDEOCALL_SIGNAL]');
const callEnd = 4;
const talked = '已结束';
/** Whether a message counts as unread. Signals of a call don't, nor does the end of a call in which both took part. */
const isNews = (message: Message) =>
  !isSignal(message) && !(message.type === callEnd && message.content.endsWith(talked));
const previews = ['', '[图片]', '[文件]', '[语音]', ''];

/** Chats, groups and calls between residents. */
export const messages: MakeDomain = (world) => {
  const sockets = new Map<Resident, Set<WebSocket>>();
  const sent: Message[] = [];
  const groups: Group[] = [];
  /** Up to where residents have read their chats, by `readKey`: messages with greater ids are unread. */
  const read = new Map<string, Int64>();
  const calls = new Map<Resident, string>();
  /** The ids of chats in each resident's list, by `readKey`. They aren't the ids of the other resident or group. */
  const conversations = new Map<string, Int64>();

  const byPhone = (phone: string) => world.byPhone(phone);
  const groupOf = (id: unknown, member: Resident): Group => {
    const group = byId(groups, id);
    return group?.members.includes(member) ? group : refuse('您不在该群聊中');
  };

  function add(from: Resident, to: Resident | Group, content: string, type = 0, time = Date.now()): Message {
    const message = { id: world.newId(), from, to, type, content, time };
    sent.push(message);
    // Writing marks the chat as read. Ending a call doesn't.
    if (!isSignal(message) && type !== callEnd) markRead(from, to);
    return message;
  }

  function history(me: Resident, chat: Resident | Group) {
    return sent.filter(({ from, to }) =>
      isGroup(chat) ? to === chat : (from === me && to === chat) || (from === chat && to === me),
    );
  }

  function conversationOf(me: Resident, chat: Resident | Group): Int64 {
    const key = readKey(me, chat);
    const id = conversations.get(key) ?? world.newId();
    conversations.set(key, id);
    return id;
  }
  const chatOf = (me: Resident, id: unknown): Resident | Group =>
    [...world.residents, ...groupsOf(me)].find(
      (chat) => String(conversations.get(readKey(me, chat))) === String(id),
    ) ?? refuse('会话不存在');

  const readKey = (me: Resident, chat: Resident | Group) => `${me.id}:${chat.id}`;
  const markRead = (me: Resident, chat: Resident | Group) => read.set(readKey(me, chat), world.newId());
  const unread = (me: Resident, chat: Resident | Group) =>
    history(me, chat).filter(
      (message) => message.from !== me && isNews(message) && message.id > (read.get(readKey(me, chat)) ?? 0),
    ).length;

  const show = (message: Message) => ({
    id: message.id,
    type: message.type,
    content: message.content,
    sendTime: timeText(message.time),
    sendId: message.from.id,
    sendNickName: message.from.nickName,
    sendAvatar: world.file(message.from.avatar),
    ...(isGroup(message.to) ? { groupId: message.to.id } : { recvId: message.to.id }),
  });

  function push(to: Resident, from: Resident, data: Json) {
    const frame = encodeJson({ from: String(from.id), content: data.content, data });
    for (const socket of sockets.get(to) ?? []) socket.send(frame);
  }

  function deliver(message: Message) {
    const { from, to } = message;
    const others = isGroup(to) ? to.members.filter((member) => member !== from) : [to];
    for (const other of others) {
      const conversationId = conversationOf(other, isGroup(to) ? to : from);
      push(other, from, { ...show(message), conversationId });
    }
    return show(message);
  }

  privateMessages(world).write = (from, to, text) => deliver(add(from, to, text));

  function row(me: Resident, chat: Resident | Group) {
    const last = history(me, chat).findLast((message) => !isSignal(message));
    const common = {
      id: conversationOf(me, chat),
      targetId: chat.id,
      lastMessage: last && (previews[last.type] || last.content),
      updateTime: timeText(last?.time ?? 0),
      unreadCount: unread(me, chat),
    };
    return isGroup(chat)
      ? { ...common, type: 'group', showGroupName: chat.name, notice: chat.notice, ...groupFace(chat) }
      : {
          ...common,
          type: 'private',
          name: chat.nickName,
          avatar: world.file(chat.avatar),
        };
  }
  const groupFace = (group: Group) => ({ avatar: world.file(group.picture), ownerId: group.owner.id });
  const groupsOf = (me: Resident) => groups.filter((group) => group.members.includes(me));

  function seed() {
    const now = Date.now();
    for (const lines of privateChats) {
      const people = [...new Set(lines.map(([phone]) => byPhone(phone)))];
      for (const [phone, text, ago] of lines) {
        const from = byPhone(phone);
        add(from, people.find((one) => one !== from) as Resident, text, 0, now - ago * minute);
      }
    }
    groupSeeds.forEach(({ name, notice, picture, members, lines }) => {
      const people = members.map(byPhone);
      const group = {
        id: world.newId(),
        name,
        notice,
        picture,
        owner: people[0] as Resident,
        members: people,
      };
      groups.push(group);
      for (const [phone, text, ago] of lines) add(byPhone(phone), group, text, 0, now - ago * minute);
    });
  }

  const knownResident = (id: unknown) => residentOf(world, id);

  /** Ends a call and adds a message about it to the chat. */
  const endCall = (how: string) => (call: { resident: Resident; query: Record<string, string> }) => {
    const other = knownResident(call.query.uid);
    const kind = calls.get(call.resident) ?? calls.get(other);
    if (kind) deliver(add(call.resident, other, `${kind}${how}`, callEnd));
    calls.delete(call.resident);
    calls.delete(other);
  };

  seed();

  return {
    calls: {
      'GET im/conversations/list1': ({ resident }) => {
        const people = new Set(
          sent.flatMap(({ from, to }) =>
            from === resident && !isGroup(to) ? [to] : to === resident ? [from] : [],
          ),
        );
        return [...people, ...groupsOf(resident)]
          .map((chat) => row(resident, chat))
          .filter(({ lastMessage }) => lastMessage)
          .sort((a, b) => b.updateTime.localeCompare(a.updateTime));
      },
      'PUT im/conversations/clearUnread': ({ resident, query }) => {
        if (query.conversationId === 'ai') return;
        const chat = chatOf(resident, query.conversationId);
        if (!unread(resident, chat)) refuse('没有未读消息');
        markRead(resident, chat);
      },

      'GET im/message/private/historyMessage': ({ resident, query }) => {
        requireFields(query, { texts: 'friendId chatId' });
        return history(resident, knownResident(query.friendId)).map(show);
      },
      'POST im/message/private/send': ({ resident, body }) => {
        requireFields(body, { numbers: 'recvId type', texts: 'conversationType content' });
        if (body.isTemporary !== false) refuse('参数不正确：isTemporary');
        return deliver(add(resident, knownResident(body.recvId), String(body.content), Number(body.type)));
      },
      'GET im/message/group/history': ({ resident, query }) => {
        requireFields(query, { texts: 'groupId page size' });
        return historyPage(history(resident, groupOf(query.groupId, resident)), query).map(show);
      },
      'POST im/message/group/send': ({ resident, body }) => {
        requireFields(body, { numbers: 'groupId type', texts: 'content' });
        if (body.receipt !== null || !Array.isArray(body.atUserIds)) refuse('参数不正确：receipt、atUserIds');
        return deliver(
          add(resident, groupOf(body.groupId, resident), String(body.content), Number(body.type)),
        );
      },

      'GET im/message/system/pullOfflineMessage': () =>
        notifications.map(({ title, content, hoursAgo }, i) => ({
          id: i + 1,
          title,
          content,
          createTime: timeText(Date.now() - hoursAgo * 60 * minute),
        })),
      'GET im/home/messages': () => broadcasts.map((content) => ({ content })),

      'GET user/info/': ({ query }) => person(world, knownResident(query.ownerId)),

      'GET im/group/list': ({ resident }) =>
        groupsOf(resident).map((group) => ({ ...row(resident, group), id: group.id })),
      'GET im/group/members/:id': ({ resident, params }) =>
        groupOf(params.id, resident).members.map((member) => person(world, member)),
      'POST im/group/create': ({ resident, body }) => {
        requireFields(body, { texts: 'name notice' });
        const friends = ((body.friendIds ?? []) as unknown[]).map(knownResident);
        const group: Group = {
          id: world.newId(),
          name: String(body.name),
          notice: String(body.notice ?? ''),
          picture: 'neighbourhood/playground.webp',
          owner: resident,
          members: [resident, ...friends],
        };
        groups.push(group);
        return { ...row(resident, group), id: group.id, groupId: group.id };
      },
      'PUT im/group/modify': ({ resident, body }) => {
        requireFields(body, { texts: 'id groupId name showGroupName notice' });
        const group = groupOf(body.groupId, resident);
        if (group.owner !== resident) refuse('只有群主可以修改');
        Object.assign(group, { name: String(body.name), notice: String(body.notice) });
      },
      'PUT im/group/quit/:id': ({ resident, params }) => {
        const group = groupOf(params.id, resident);
        group.members = group.members.filter((member) => member !== resident);
      },
      'DELETE im/group/delete/:id': ({ resident, params }) => {
        const group = groupOf(params.id, resident);
        if (group.owner !== resident) refuse('只有群主可以解散');
        group.members = [];
      },

      'POST im/webrtc/private/setup': ({ resident, query }) => {
        const other = knownResident(query.uid);
        if (query.mode !== 'audio' && query.mode !== 'video') refuse('参数不正确：mode');
        const isVideo = query.mode === 'video';
        calls.set(resident, isVideo ? '视频通话' : '语音通话');
        const caller = { sendId: resident.id, sendNickName: resident.nickName };
        push(other, resident, { type: isVideo ? 101 : 100, ...caller });
      },
      'POST im/webrtc/private/accept': () => undefined,
      'POST im/webrtc/private/reject': endCall('已拒绝'),
      'POST im/webrtc/private/cancel': endCall('已取消'),
      'POST im/webrtc/private/failed': endCall('未接通'),
      'POST im/webrtc/private/handup': endCall(talked),
    },

    sockets: {
      '/im': (socket, { resident }) => {
        const open = sockets.get(resident) ?? new Set();
        sockets.set(resident, open.add(socket));
        socket.once('message', (frame) => {
          const { cmd, data } = asMap(decodeJson(frame.toString()));
          const isGreeting = cmd === '0' && world.byToken(String(asMap(data).accessToken)) === resident;
          if (!isGreeting) socket.close(1008, 'accessToken');
        });
        socket.on('close', () => open.delete(socket));
      },
    },
  };
};
