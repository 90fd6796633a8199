import { makeAutoObservable, observableRef } from 'mobx';
import { noticeText } from '@/app/core/utils/failure';
import { asMap, isMap, type Json } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { textRule } from '@/app/core/utils/readers';
import { preferences } from '@/platform/preferences';
import { type ChatPeer, unnamed } from '../data/chat_peer';
import { PetConversationItem, PetImMessage } from '../data/pet_chat_models';
import { ownUserId, PetManagerApi } from '../data/pet_manager_api';
import { findPlace, type MessagePlace, SocketMessage } from '../data/socket_message';
import { PetImChat } from './pet_im_chat';

const readKey = 'diderar_system_notifications_read_v1';
const text = textRule({ pick: 'filled', trim: true });

/** The id of the first row, the system notices. */
const noticesId = 'ai';
/** Rows with this name open the system notices, whatever their id. */
export const noticesName = '系统服务通知';

const chatKey = ({ id, isGroup }: Pick<ChatPeer, 'id' | 'isGroup'>) => `${isGroup} ${id}`;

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
  /** The newest load that may still count a chat's read messages as unread, by the row's id. */
  readonly #read = new Map<string, number>();
  #hasReadNotices = false;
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
    this.failure = '';
    let failure = '';
    const rows = await PetManagerApi.fetchConversations().catch((error) => {
      failure = noticeText(error);
      return undefined;
    });
    if (rows && request > this.#shown) {
      this.#shown = request;
      const shown = rows.map(readable);
      const renewed = shown.map((row) => (this.isRead(row, request) ? { ...row, unread: 0 } : row));
      this.conversations = [this.systemRow(), ...renewed];
      for (const chat of this.#chats.values()) chat.peer = this.completed(chat.peer);
    }
    if (request !== this.#request) return;
    this.isConversationsLoading = false;
    this.hasFailed = rows === undefined;
    this.failure = failure;
  }

  /** Loads what arrived while the phone was offline or the app in the background. */
  async catchUp() {
    const chats = [...this.#chats.values()].map((chat) => chat.catchUp(this.#watched.has(chat)));
    await Promise.all([this.loadConversations(), ...chats]);
  }

  /** Returns the chat with a person or group: always the same object until the resident signs out. */
  chatWith(peer: ChatPeer): PetImChat {
    const chat = this.#chats.get(chatKey(peer)) ?? new PetImChat(peer);
    this.#chats.set(chatKey(peer), chat);
    chat.peer = this.completed({ ...peer, avatar: peer.avatar || chat.peer.avatar });
    return chat;
  }

  /** Adds the name and the avatar from the list of conversations if the chat was opened without them. */
  private completed(peer: ChatPeer): ChatPeer {
    const isNamed = peer.name !== unnamed;
    if (isNamed && peer.avatar) return peer;
    const { name = '', avatar = '' } = this.rowOf(peer) ?? {};
    return { ...peer, name: isNamed ? peer.name : name || unnamed, avatar: peer.avatar || avatar };
  }

  private rowOf({ id, isGroup }: ChatPeer): PetConversationItem | undefined {
    return this.conversations.find((row) => id !== '' && row.isGroup === isGroup && row.targetId === id);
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

  /** Whether a loaded row has no newer message than the one read, although the server may not have noted that yet. */
  private isRead({ id, lastMessage }: PetConversationItem, request: number): boolean {
    const shown = this.conversations.find((row) => row.id === id);
    return request <= (this.#read.get(id) ?? 0) && shown?.unread === 0 && shown.lastMessage === lastMessage;
  }

  /** Marks the chat as read. The server refuses this when nothing was unread, which is no failure. */
  async markRead({ peer }: PetImChat) {
    if (!this.rowOf(peer)) await this.loadConversations();
    const row = this.rowOf(peer);
    if (row) this.change(row, { unread: 0 });
    const id = row?.id || peer.conversationId;
    this.#read.set(id, Number.POSITIVE_INFINITY);
    await PetManagerApi.clearConversationUnread(id).catch(() => undefined);
    // Once the server knows, `clearConversationUnread` loads the list again, and that load counts.
    this.#read.set(id, this.#request - 1);
  }

  private change(row: PetConversationItem, changes: Partial<PetConversationItem>) {
    this.conversations = this.conversations.map((other) => (other === row ? { ...row, ...changes } : other));
  }

  /** Shows a message that just came over the socket; the server's own list follows a moment later. */
  applySocketConversationUpdate(frame: Json) {
    if (!isMap(frame.data)) return;
    const message = SocketMessage.fromJson(frame);
    const { senderId, from, preview: lastMessage } = message;
    const place = findPlace(message, this.conversations, this.groups.value);
    // The conversations are loaded again, because the message may come from a group that isn't listed yet.
    if (!place) return void this.catchUp();

    const { row, groupId } = place;
    const isOwn = senderId !== '' && senderId === ownUserId();
    if (!isOwn) this.hand(frame, { id: groupId || senderId || from, isGroup: groupId !== '' });
    const unread = isOwn ? 0 : 1;
    if (row) this.change(row, { lastMessage, unread: row.unread + unread });
    else this.addRow(message, place, unread);
  }

  /** Adds a row for a message whose conversation isn't listed yet, below the system notices. */
  private addRow(message: SocketMessage, { groupId, group }: MessagePlace, unread: number) {
    const { conversationId, senderId, senderName, senderAvatar, preview: lastMessage } = message;
    const id = conversationId || groupId || senderId;
    if (!id) return;
    const partner = groupId
      ? { isGroup: true, targetId: groupId, name: group?.name, avatar: group?.avatar }
      : { isGroup: false, targetId: senderId, name: senderName, avatar: senderAvatar };
    const row = { ...partner, id, name: partner.name || '新消息', lastMessage, unread };
    this.conversations = this.conversations.toSpliced(1, 0, readable(PetConversationItem.fromJson(row)));
  }

  /** Gives a message to the chat that it belongs to, if the resident has opened that one before. */
  private hand(frame: Json, peer: Pick<ChatPeer, 'id' | 'isGroup'>) {
    const chat = this.#chats.get(chatKey(peer));
    if (!chat) return;
    const data = asMap(frame.data);
    const content = text('content')(data) || text('content')(frame);
    chat.receive(PetImMessage.fromJson({ ...data, content }, ownUserId()));
    // Earlier ones may be missing, but the connection works again.
    if (chat.failure && !chat.isLoading && this.#watched.has(chat)) chat.loadHistory();
  }

  /** Tells the server once after each sign-in or start of the app, as there may be new notices. */
  async markSystemNotificationsRead() {
    if (this.#hasReadNotices || !ownUserId()) return;
    this.#hasReadNotices = true;
    preferences.set(readKey, 'true');
    const [first, ...rows] = this.conversations;
    if (first) this.conversations = [{ ...first, unread: 0 }, ...rows];
    await PetManagerApi.clearConversationUnread(noticesId).catch(() => undefined);
  }

  private systemRow(): PetConversationItem {
    const unread = preferences.get(readKey) === 'true' ? 0 : 1;
    const lastMessage = '欢迎使用系统服务通知服务';
    return PetConversationItem.fromJson({ id: noticesId, name: noticesName, lastMessage, unread });
  }
}

/** Returns a welcome notice when the server has none. */
async function fetchNotices(): Promise<Json[]> {
  const notices = await PetManagerApi.fetchPetManagerSystemNotifications();
  if (notices.length > 0) return notices;
  return [{ title: '系统服务通知', content: '欢迎使用系统服务通知服务', createTime: '刚刚' }];
}

/** A resident or group whose name passes for that of the system notices, also with blanks, signs or emojis in it. */
const isImpostor = ({ name, targetId, isGroup }: PetConversationItem) =>
  (isGroup || targetId !== '') && name.replace(/\P{Script=Han}/gu, '') === noticesName;

/** Shows "[通话]" instead of a call signal, whose content is technical, and no impostor's name. */
const readable = (row: PetConversationItem): PetConversationItem => ({
  ...row,
  name: isImpostor(row) ? unnamed : row.name,
  lastMessage: PetImMessage.isVideoCallSignalContent(row.lastMessage) ? '[通话]' : row.lastMessage,
});
