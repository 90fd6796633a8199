import { makeAutoObservable, observableRef } from 'mobx';
import { noticeText } from '@/app/core/utils/failure';
import { asMap, isMap, type Json } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { textRule } from '@/app/core/utils/readers';
import { preferences } from '@/platform/preferences';
import type { ChatPeer } from '../data/chat_peer';
import { PetConversationItem, PetImMessage } from '../data/pet_chat_models';
import { ownUserId, PetManagerApi } from '../data/pet_manager_api';
import { PetImChat } from './pet_im_chat';

const readKey = 'diderar_system_notifications_read_v1';
const text = textRule({ pick: 'filled', trim: true });
const previews: Record<string, string> = { 1: '[图片]', 2: '[文件]', 3: '[语音]' };

/** The row of the service's own notices. */
export const noticesId = 'ai';

const isOf = (group: string, id: string, people: string[]) => (row: PetConversationItem) =>
  (id !== '' && row.id === id) ||
  (row.isGroup
    ? group !== '' && row.targetId === group
    : row.targetId !== '' && people.includes(row.targetId));

/** The rows of "消息", the service's own notices first, and the chats behind them. */
export class PetConversations {
  conversations: PetConversationItem[] = [];
  isConversationsLoading = false;
  /** The newest load couldn't reach the server. */
  hasFailed = false;
  /** Why not, where that is known. */
  failure = '';
  readonly groups = new Loaded(PetManagerApi.fetchGroups);
  readonly notices = new Loaded(fetchNotices);
  /** Of several loads, an earlier one that comes late changes nothing. */
  #request = 0;
  #shown = 0;
  #chats = new Map<string, PetImChat>();
  /** Those that the resident is looking at. */
  #watched = new Map<PetImChat, number>();

  constructor() {
    makeAutoObservable(this, { conversations: observableRef }, { autoBind: true });
  }

  /** Keeps the rows when the server can't be reached. */
  async loadConversations() {
    const request = ++this.#request;
    this.isConversationsLoading = true;
    let failure = '';
    const rows = await PetManagerApi.fetchConversations().catch((error) => {
      failure = noticeText(error);
      return undefined;
    });
    if (rows && request > this.#shown) {
      this.#shown = request;
      this.conversations = [this.systemRow(), ...rows.map(readable)];
      for (const chat of this.#chats.values()) chat.peer = this.withPicture(chat.peer);
    }
    if (request !== this.#request) return;
    this.isConversationsLoading = false;
    this.hasFailed = rows === undefined;
    this.failure = failure;
  }

  /** What came while the phone was offline or put away. */
  async catchUp() {
    await Promise.all([
      this.loadConversations(),
      ...[...this.#watched.keys()].map((chat) => chat.loadHistory()),
    ]);
  }

  /** The same for the same person or group, as long as the resident is signed in. */
  chatWith(peer: ChatPeer): PetImChat {
    const key = `${peer.isGroup} ${peer.id}`;
    const chat = this.#chats.get(key) ?? new PetImChat(peer);
    this.#chats.set(key, chat);
    chat.peer = this.withPicture({ ...peer, avatar: peer.avatar || chat.peer.avatar });
    return chat;
  }

  /** Not everybody who opens a chat knows the other's picture. */
  private withPicture(peer: ChatPeer): ChatPeer {
    return peer.avatar ? peer : { ...peer, avatar: this.rowOf(peer)?.avatar ?? '' };
  }

  private rowOf({ id, isGroup }: ChatPeer): PetConversationItem | undefined {
    return this.conversations.find(isOf(isGroup ? id : '', '', isGroup ? [] : [id]));
  }

  /** The chat is on the screen; answers how to end that. */
  watch(chat: PetImChat): () => void {
    this.#watched.set(chat, (this.#watched.get(chat) ?? 0) + 1);
    return () => {
      const left = (this.#watched.get(chat) ?? 1) - 1;
      if (left > 0) this.#watched.set(chat, left);
      else this.#watched.delete(chat);
    };
  }

  /** Everything in the chat has been seen. The server refuses when there was nothing new; that is no failure. */
  async markRead({ peer }: PetImChat) {
    if (!this.rowOf(peer)) await this.loadConversations();
    const row = this.rowOf(peer);
    this.conversations = this.conversations.map((other) => (other === row ? { ...other, unread: 0 } : other));
    await PetManagerApi.clearConversationUnread(row?.id || peer.conversationId).catch(() => undefined);
  }

  /** Shows a message that just came over the socket; the server's own list follows a moment later. */
  applySocketConversationUpdate(frame: Json) {
    if (!isMap(frame.data)) return;
    const data = asMap(frame.data);
    const id = text('conversationId', 'conversation_id', 'chatId')(data);
    const sender = text('sendId', 'senderId', 'fromId', 'fromUserId')(data);
    const from = text('from')(frame);
    const rows = this.conversations;
    const target = text('targetId')(data);
    const isOwn = sender !== '' && sender === ownUserId();
    const isPerson = [sender, from, ownUserId()].includes(target) || rows.some(isOf('', '', [target]));
    const isPrivate = text('recvId', 'receiverId', 'toUserId')(data) !== '' || (target !== '' && isPerson);
    // A group goes by the id of its conversation or by its own, under any of these names.
    const names = [text('groupId')(data), ...(isPrivate ? [] : [id, target])].filter(Boolean);
    const known =
      rows.find((row) => id !== '' && row.id === id) ??
      rows.find((row) => row.isGroup && (names.includes(row.targetId) || names.includes(row.id)));
    const joined = this.groups.value?.find((one) => names.includes(one.id));
    const group = text('groupId')(data) || (known?.isGroup ? known.targetId || known.id : (joined?.id ?? ''));
    // Only the server's lists tell whether this came from a group.
    if (names.length > 0 && !known && !group) return void this.catchUp();
    // The sender of a group's message may have a row as well.
    const people = group ? [] : [sender, from, target].filter(Boolean);
    if (!isOwn) this.hand(frame, group, sender || from);

    const type = text('type', 'messageType', 'msgType')(data);
    const lastMessage = previews[type] ?? text('content', 'message', 'msg', 'body')(data);
    const unread = isOwn ? 0 : 1;
    const row = known ?? rows.find(isOf(group, id, people));
    if (row) {
      const changed = { ...row, lastMessage, unread: row.unread + unread };
      this.conversations = rows.map((other) => (other === row ? changed : other));
    } else if (id || group || sender) {
      const name = group
        ? joined?.name
        : text('sendNickName', 'sendName', 'nickName', 'senderName', 'name')(data);
      const avatar = group ? joined?.avatar : text('sendAvatar', 'avatar', 'avatarUrl')(data);
      const added = { id: id || group || sender, targetId: group || sender, name: name || '新消息', avatar };
      const isGroup = group !== '';
      const item = PetConversationItem.fromJson({ ...added, lastMessage, unread, isGroup });
      this.conversations = rows.toSpliced(1, 0, item);
    }
  }

  /** Gives a message to the chat that it belongs to, if the resident has opened that one before. */
  private hand(frame: Json, group: string, sender: string) {
    const chat = this.#chats.get(group ? `true ${group}` : `false ${sender}`);
    const data = asMap(frame.data);
    const content = text('content')(data) || text('content')(frame);
    chat?.take(PetImMessage.fromJson({ ...data, content }, ownUserId()));
  }

  /** The resident has opened the notices. */
  async markSystemNotificationsRead() {
    if (preferences.get(readKey) === 'true') return;
    preferences.set(readKey, 'true');
    const [first, ...rows] = this.conversations;
    if (first) this.conversations = [{ ...first, unread: 0 }, ...rows];
    await PetManagerApi.clearConversationUnread(noticesId).catch(() => undefined);
  }

  private systemRow(): PetConversationItem {
    const unread = preferences.get(readKey) === 'true' ? 0 : 1;
    const lastMessage = '欢迎使用系统服务通知服务';
    return PetConversationItem.fromJson({ id: noticesId, name: '系统服务通知', lastMessage, unread });
  }
}

/** There is always one. */
async function fetchNotices(): Promise<Json[]> {
  const notices = await PetManagerApi.fetchPetManagerSystemNotifications();
  if (notices.length > 0) return notices;
  return [{ title: '系统服务通知', content: '欢迎使用系统服务通知服务', createTime: '刚刚' }];
}

/** Calls are set up through messages that nobody is meant to read. */
const readable = (row: PetConversationItem): PetConversationItem =>
  PetImMessage.isVideoCallSignalContent(row.lastMessage) ? { ...row, lastMessage: '[通话]' } : row;
