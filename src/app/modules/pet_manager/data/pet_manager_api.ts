import { AppConfig } from '@/app/core/app_config';
import { services } from '@/app/core/services';
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { asMaps, type Int64, isMap, type Json, parseInt64 } from '@/app/core/utils/json_value';
import { readDate, readJson, textRule } from '@/app/core/utils/readers';
import type { ResponseModel } from '@/app/data/models/response_model';
import { TokenService } from '@/app/data/services/token_service';
import { clock } from '@/platform/clock';
import { settings } from '@/settings';
import { PetAiHistoryItem, PetChatMessage } from './pet_assistant_models';
import {
  PetContactItem,
  PetConversationGroupItem,
  PetConversationItem,
  PetFriendRequest,
  PetImMessage,
  type PetImMessageType,
  PetVideoSignalMessage,
  petImMessageTypes,
} from './pet_chat_models';
import { PetManagerTab } from './pet_manager_tab';

/** The signed-in resident's id as text; empty when nobody is signed in. */
export function ownUserId(): string {
  return TokenService.userId > 0 ? String(TokenService.userId) : '';
}

const loading = { extra: { loading: true } };

const payload = ({ data, rows }: ResponseModel): unknown => data ?? rows;
const mapOrNothing = (value: unknown) => (isMap(value) ? value : undefined);
const numberWhenOne = (id: string) => parseInt64(id) ?? id;

/** How many messages of a group come at once. */
export const groupPageSize = 20;

const listKeys = ['list', 'records', 'rows', 'data', 'items', 'content'];

/** The server wraps its lists differently from call to call, sometimes even in JSON text. */
function readList(value: unknown, nested: string[]): Json[] {
  if (typeof value === 'string') return readList(readJson(value) ?? [], nested);
  if (!isMap(value)) return asMaps(value);
  for (const key of [...nested, ...listKeys]) {
    const list = readList(value[key], nested);
    if (list.length) return list;
  }
  return [];
}

function records({ data, rows }: ResponseModel, ...nested: string[]): Json[] {
  const list = readList(data, nested);
  return list.length ? list : readList(rows, nested);
}

const isSignal = ({ content }: Json) => PetImMessage.isVideoCallSignalContent(String(content ?? ''));

/** The first person found in an answer or in what it wraps. */
function readContact(value: unknown): PetContactItem | undefined {
  if (!isMap(value)) return undefined;
  const contact = PetContactItem.fromJson(value);
  if ([contact.id, contact.chatId, contact.name].some((text) => text.trim())) return contact;
  for (const key of ['data', 'user', 'userInfo', 'friend']) {
    const inner = readContact(value[key]);
    if (inner) return inner;
  }
  return undefined;
}

const filled = textRule({ pick: 'filled', trim: true, nullText: true });

function readBubble(json: Json): PetChatMessage {
  const sender = filled('sendId', 'senderId', 'fromId')(json);
  const isOwn = sender !== '' && sender === ownUserId();
  return new PetChatMessage(
    isOwn ? 'user' : 'assistant',
    filled('content', 'message', 'text', 'body')(json),
    {
      time: readDate(filled('sendTime', 'createTime', 'timestamp', 'time')(json)) ?? new Date(clock.now()),
      messageId: filled('id', 'messageId', 'msgId')(json),
    },
  );
}

/** Pinned ones first, then by the last message, those without a time last. */
const byImportance = (a: PetAiHistoryItem, b: PetAiHistoryItem) =>
  Number(b.isPinned) - Number(a.isPinned) ||
  (b.lastMessageTime?.getTime() ?? 0) - (a.lastMessageTime?.getTime() ?? 0);

/** Numbers by size, other ids as texts. */
function byId(a: { id: string }, b: { id: string }): number {
  const [left, right] = [parseInt64(a.id), parseInt64(b.id)];
  if (left === undefined || right === undefined) return a.id < b.id ? -1 : Number(a.id > b.id);
  return left < right ? -1 : Number(left > right);
}

async function callAction(action: string, uid: Int64, more: Record<string, string> = {}) {
  const { data } = await DioHttp.post(`im/webrtc/private/${action}`, { queryParameters: { uid, ...more } });
  return mapOrNothing(data);
}

/** The address of a websocket: "wss:" if the server's own address is "https:", else "ws:". */
function socketAddress(path: string, onTestHost: string): string {
  const { protocol, origin } = new URL(AppConfig.server);
  const isElsewhere = AppConfig.environment === 'test' && settings.testSocketHost;
  const address = isElsewhere ? `${protocol}//${settings.testSocketHost}:${onTestHost}` : origin + path;
  return address.replace(/^http/, 'ws');
}

function broadcastText(value: unknown): string {
  if (isMap(value)) return String(value.content || value.message || value.text || '');
  if (!Array.isArray(value)) return String(value ?? '');
  const parts = asMaps(value).map(({ content }) => content);
  return parts.filter(Boolean).join('\u3000');
}

/** The server calls of the assistant, the chats and the calls between residents. */
export const PetManagerApi = {
  get imWs() {
    return socketAddress('/im', '8878/im');
  },
  get aiTextWs() {
    return socketAddress('/prod-api/frontend/ws/voice/stream', '9999/frontend/ws/voice/stream');
  },
  get visionWs() {
    return socketAddress('/prod-api/camera/', '20112/');
  },

  // The assistant

  async fetchAiHistory(keyword = ''): Promise<PetAiHistoryItem[]> {
    const queryParameters = { keyword: keyword.trim() || undefined };
    const reply = await DioHttp.get('im/conversations/ai/list', { queryParameters });
    return records(reply).map(PetAiHistoryItem.fromJson).sort(byImportance);
  },

  async deleteAiConversation(conversationId: string) {
    const id = conversationId.trim();
    if (!id) throw new TypeError('conversationId is blank');
    await DioHttp.delete(`im/conversations/ai/${encodeURIComponent(id)}`);
  },

  /** The resident's standing conversation with the assistant. */
  async fetchAiFriend(): Promise<Json> {
    return mapOrNothing(payload(await DioHttp.get('im/friend/ai'))) ?? {};
  },

  async createAiConversation(): Promise<Json> {
    const value = payload(await DioHttp.post('im/friend/ai/conversation', { data: {} }));
    if (isMap(value)) return value;
    const conversationId = ['string', 'number', 'bigint'].includes(typeof value) ? String(value).trim() : '';
    return conversationId ? { conversationId } : {};
  },

  /** Ten messages, oldest first; page 1 holds the newest. */
  async aiLoadChatHistory(conversationId: string, page: number): Promise<PetChatMessage[]> {
    const queryParameters = { conversationId, page, size: 10 };
    const reply = requireSignIn(await DioHttp.get('im/message/private/ai/history', { queryParameters }));
    return records(reply)
      .map(readBubble)
      .filter((message) => message.text);
  },

  /** Completes with the file's address. */
  async uploadFile(file: File): Promise<string> {
    const form = new FormData();
    form.append('file', file);
    form.append('question', '');
    const { data } = await DioHttp.post('file/upload', { data: form });
    return String((isMap(data) ? (data.url ?? data.fileUrl) : data) ?? '');
  },

  /** Uploads a document and asks about it; completes with the answer, which may be empty. */
  async askAboutDocument(file: File, question: string): Promise<string> {
    const form = new FormData();
    form.append('include_content', 'true');
    form.append('file', await PetManagerApi.uploadFile(file));
    form.append('question', question);
    const { data } = await DioHttp.post('mcp/api/knowledge/upload', {
      data: form,
      extra: { onlyReads: true },
    });
    return isMap(data) ? String(data.answer ?? '').trim() : '';
  },

  getFocusFeed: () => DioHttp.get('community/posts/focusFeedVoice'),

  getRecommendedUsers: () =>
    DioHttp.post('mcp/api/recommend/user', {
      data: { user_id: ownUserId() || '0', top_k: 3 },
      extra: { onlyReads: true },
    }),

  async fetchHomeBroadcast(): Promise<string> {
    const value = payload(await DioHttp.get('im/home/messages'));
    return broadcastText(value) || '欢迎使用宠物管家，有什么可以帮您的吗';
  },

  // Conversations and messages

  async fetchConversations(): Promise<PetConversationItem[]> {
    return records(await DioHttp.get('im/conversations/list1')).map(PetConversationItem.fromJson);
  },

  async clearConversationUnread(conversationId: string) {
    await DioHttp.put('im/conversations/clearUnread', { queryParameters: { conversationId } });
    services.maybe(PetManagerTab)?.loadConversations();
  },

  /** Returns messages, oldest first: all of a private chat, or one page of a group chat. Page 1 is the newest. */
  async fetchChatHistory(id: string, isGroup: boolean, page = 1): Promise<PetImMessage[]> {
    if (!id) return [];
    const reply = isGroup
      ? await DioHttp.get('im/message/group/history', {
          queryParameters: { groupId: id, page, size: groupPageSize },
        })
      : await DioHttp.get('im/message/private/historyMessage', {
          queryParameters: { friendId: id, chatId: id },
        });
    const own = ownUserId();
    return records(reply)
      .filter((json) => !isSignal(json))
      .map((json) => PetImMessage.fromJson(json, own));
  },

  async sendChatMessage(id: string, content: string, isGroup: boolean, kind: PetImMessageType) {
    const type = petImMessageTypes.indexOf(kind);
    const { data } = isGroup
      ? await DioHttp.post('im/message/group/send', {
          data: { groupId: numberWhenOne(id), content, receipt: null, atUserIds: [], type },
        })
      : await DioHttp.post('im/message/private/send', {
          data: { recvId: numberWhenOne(id), conversationType: '', isTemporary: false, content, type },
        });
    return mapOrNothing(data);
  },

  /** The call signals exchanged with somebody, oldest first. */
  async fetchVideoSignalHistory(peerId: string): Promise<PetVideoSignalMessage[]> {
    if (!peerId) return [];
    const queryParameters = { id: peerId, chatId: peerId, friendId: peerId };
    const reply = await DioHttp.get('im/message/private/historyMessage', { queryParameters });
    return records(reply)
      .filter(isSignal)
      .map(PetVideoSignalMessage.fromJson)
      .filter((signal) => signal.isValid)
      .sort(byId);
  },

  async fetchPetManagerSystemNotifications(): Promise<Json[]> {
    const queryParameters = { minSeqNo: 0 };
    return records(await DioHttp.get('im/message/system/pullOfflineMessage', { queryParameters }));
  },

  // Friends

  async fetchFriends(): Promise<PetContactItem[]> {
    return records(await DioHttp.get('im/myFriend/mutualList')).map(PetContactItem.fromJson);
  },

  async fetchFollowing(): Promise<PetContactItem[]> {
    return records(await DioHttp.get('im/myFriend/following'), 'following').map(PetContactItem.fromJson);
  },

  async fetchFollowers(): Promise<PetContactItem[]> {
    return records(await DioHttp.get('im/myFriend/followers'), 'followers').map(PetContactItem.fromJson);
  },

  async searchUsers(name: string): Promise<PetContactItem[]> {
    const reply = await DioHttp.get('im/user/findByName', { queryParameters: { name } });
    const people = records(reply).map(PetContactItem.fromJson);
    if (people.length > 0) return people;
    // A single match may come without a list, and a person as a bare id.
    const found = payload(reply);
    return (Array.isArray(found) ? found : [found]).flatMap((one) => {
      const person = readContact(isMap(one) ? one : { id: one, name: one });
      return person?.id ? person : [];
    });
  },

  /** Anybody's name and picture; friends are found even when the server won't show their profile. */
  async fetchFriendById(userId: string): Promise<PetContactItem | undefined> {
    const id = userId.trim();
    if (!id) return undefined;
    try {
      const reply = await DioHttp.get('user/info/', { queryParameters: { ownerId: numberWhenOne(id) } });
      const contact = readContact(payload(reply));
      if (contact?.name.trim()) return contact;
    } catch {
      // The list of friends may still know them.
    }
    const friends = await PetManagerApi.fetchFriends();
    return friends.find((friend) => [friend.id.trim(), friend.chatId.trim()].includes(id));
  },

  async applyFriend(toUserId: string) {
    await DioHttp.post('im/friendRequest/apply', { queryParameters: { toUserId }, data: {}, ...loading });
  },

  async getFriendRequestList(): Promise<PetFriendRequest[]> {
    const { data } = requireSignIn(await DioHttp.get('im/friendRequest/requests'));
    return asMaps(isMap(data) ? data.data : data).map(PetFriendRequest.fromJson);
  },

  async getFriendRequestCount(): Promise<number> {
    const { data } = await DioHttp.get('im/friendRequest/requests/count');
    return Number.isInteger(data) ? Number(data) : 0;
  },

  async acceptFriendRequest(requestId: Int64) {
    await DioHttp.post('im/friendRequest/handle', {
      queryParameters: { requestId, agree: true },
      ...loading,
    });
  },

  // Groups

  async fetchGroups(): Promise<PetConversationGroupItem[]> {
    return records(requireSignIn(await DioHttp.get('im/group/list'))).map(PetConversationGroupItem.fromJson);
  },

  async fetchGroupDetail(groupId: string): Promise<PetConversationGroupItem | undefined> {
    if (!groupId) return undefined;
    return (await PetManagerApi.fetchGroups()).find((group) => group.id === groupId);
  },

  async fetchGroupMembers(groupId: string): Promise<Json[]> {
    if (!groupId) return [];
    return records(await DioHttp.get(`im/group/members/${encodeURIComponent(groupId)}`));
  },

  async createGroup(name: string, notice: string, friendIds: Int64[]) {
    const data = { name, notice, ...(friendIds.length && { friendIds }) };
    return mapOrNothing((await DioHttp.post('im/group/create', { data })).data);
  },

  async updateGroup(groupId: string, name: string, notice: string) {
    const data = { id: groupId, groupId, name, showGroupName: name, notice };
    await DioHttp.put('im/group/modify', { data });
  },

  async quitGroup(groupId: string) {
    if (groupId) await DioHttp.put(`im/group/quit/${encodeURIComponent(groupId)}`);
  },

  async deleteGroup(groupId: string) {
    if (groupId) await DioHttp.delete(`im/group/delete/${encodeURIComponent(groupId)}`);
  },

  // Calls between residents. `PetImVideoCallSignaling` connects the phones; these tell the server what happens.

  startPrivateCall: (mode: 'audio' | 'video', userId: Int64) => callAction('setup', userId, { mode }),
  acceptPrivateCall: (userId: Int64) => callAction('accept', userId),
  rejectPrivateCall: (userId: Int64) => callAction('reject', userId),
  cancelPrivateCall: (userId: Int64) => callAction('cancel', userId),
  failPrivateCall: (userId: Int64) => callAction('failed', userId, { reason: 'connection_failed' }),
  hangupPrivateCall: (userId: Int64) => callAction('handup', userId),
};
