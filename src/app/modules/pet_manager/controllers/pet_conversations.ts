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

/** The id of the row "系统服务通知". */
export const noticesId = 'ai';

const isOf = (group: string, id: string, people: string[]) => (row: PetConversationItem) =>
  (id !== '' && row.id === id) ||
  (row.isGroup
    ? group !== '' && row.targetId === group
    : row.targetId !== '' && people.includes(row.targetId));

/** The conversations listed under "消息", with the system notices as the first row, and the chats opened from them. */
export class PetConversations {
  conversations: PetConversationItem[] = [];
  isConversationsLoading = false;
  /** The newest load couldn't reach the server. */
  hasFailed = false;
  /** The reason for the resident; empty when unknown. */
  failure = '';
  readonly groups = new Loaded(PetManagerApi.fetchGroups);
  readonly notices = new Loaded(fetchNotices);
  /** Numbers of the newest load and of the shown one. A response is dropped if a newer one is shown already. */
  #request = 0;
  #shown = 0;
  #chats = new Map<string, PetImChat>();
  /** The chats that are open, with the number of their open pages. */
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

  /** Loads what arrived while the phone was offline or the app in the background. */
  async catchUp() {
    await Promise.all([
      this.loadConversations(),
      ...[...this.#watched.keys()].map((chat) => chat.loadHistory()),
    ]);
  }

  /** Returns the chat with a person or group: always the same object until the resident signs out. */
  chatWith(peer: ChatPeer): PetImChat {
    const key = `${peer.isGroup} ${peer.id}`;
    const chat = this.#chats.get(key) ?? new PetImChat(peer);
    this.#chats.set(key, chat);
    chat.peer = this.withPicture({ ...peer, avatar: peer.avatar || chat.peer.avatar });
    return chat;
  }

  /** Adds the avatar from the list of conversations if the chat was opened without one. */
  private withPicture(peer: ChatPeer): ChatPeer {
    return peer.avatar ? peer : { ...peer, avatar: this.rowOf(peer)?.avatar ?? '' };
  }

  private rowOf({ id, isGroup }: ChatPeer): PetConversationItem | undefined {
    return this.conversations.find(isOf(isGroup ? id : '', '', isGroup ? [] : [id]));
  }

  /** Marks the chat as open, so that `catchUp` reloads it. Returns a function that ends this. */
  watch(chat: PetImChat): () => void {
    this.#watched.set(chat, (this.#watched.get(chat) ?? 0) + 1);
    return () => {
      const left = (this.#watched.get(chat) ?? 1) - 1;
      if (left > 0) this.#watched.set(chat, left);
      else this.#watched.delete(chat);
    };
  }

  /** Marks the chat as read. The server refuses this when nothing was unread, which is no failure. */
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
    // A group is named by its own id or by its conversation's id, in any of these fields.
    const names = [text('groupId')(data), ...(isPrivate ? [] : [id, target])].filter(Boolean);
    const known =
      rows.find((row) => id !== '' && row.id === id) ??
      rows.find((row) => row.isGroup && (names.includes(row.targetId) || names.includes(row.id)));
    const joined = this.groups.value?.find((one) => names.includes(one.id));
    const group = text('groupId')(data) || (known?.isGroup ? known.targetId || known.id : (joined?.id ?? ''));
    // The message may come from a group that isn't listed yet, so the conversations are loaded again.
    if (names.length > 0 && !known && !group) return void this.catchUp();
    // A group's message must not be shown in the row of its sender's private chat.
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

/** Returns a welcome notice when the server has none. */
async function fetchNotices(): Promise<Json[]> {
  const notices = await PetManagerApi.fetchPetManagerSystemNotifications();
  if (notices.length > 0) return notices;
  return [{ title: '系统服务通知', content: '欢迎使用系统服务通知服务', createTime: '刚刚' }];
}

/** Shows "[通话]" instead of a call signal, whose content is technical. */
const readable = (row: PetConversationItem): PetConversationItem =>
  PetImMessage.isVideoCallSignalContent(row.lastMessage) ? { ...row, lastMessage: '[通话]' } : row;
