import { makeAutoObservable, observableRef } from 'mobx';
import { asMap, isMap, type Json } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import { preferences } from '@/platform/preferences';
import { PetConversationItem } from '../data/pet_chat_models';
import { ownUserId, PetManagerApi } from '../data/pet_manager_api';

const readKey = 'diderar_system_notifications_read_v1';
const text = textRule({ pick: 'filled', trim: true });
const previews: Record<string, string> = { 1: '[图片]', 2: '[文件]', 3: '[语音]' };

const isWith = (key: string) => (row: PetConversationItem) =>
  row.id === key || (!row.isGroup && row.targetId === key);

/** The rows of "消息": the service's own notices first, then whom the resident chats with. */
export class PetConversations {
  conversations: PetConversationItem[] = [];
  isConversationsLoading = false;
  /** Of several loads, an earlier one that comes late changes nothing. */
  private request = 0;
  private shown = 0;

  constructor() {
    makeAutoObservable<this, 'request' | 'shown'>(
      this,
      { conversations: observableRef, request: false, shown: false },
      { autoBind: true },
    );
  }

  /** Keeps the rows when the server can't be reached. */
  async loadConversations() {
    const request = ++this.request;
    this.isConversationsLoading = true;
    const rows = await PetManagerApi.fetchConversations().catch(() => undefined);
    if (rows && request > this.shown) {
      this.shown = request;
      this.conversations = [this.systemRow(), ...rows];
    }
    if (request === this.request) this.isConversationsLoading = false;
  }

  /** Shows a message that just came over the socket; the server's own list follows a moment later. */
  applySocketConversationUpdate(frame: Json) {
    if (!isMap(frame.data)) return;
    const data = asMap(frame.data);
    const group = text('groupId')(data);
    const id = text('conversationId', 'conversation_id', 'chatId')(data) || group;
    const sender = text('sendId', 'senderId', 'fromId', 'fromUserId')(data);
    // The sender of a group's message may have a row as well.
    const people = group ? [] : [sender, text('from')(frame), text('targetId')(data)];
    const lastMessage =
      previews[text('type', 'messageType', 'msgType')(data)] ??
      text('content', 'message', 'msg', 'body')(data);
    const unread = sender && sender === ownUserId() ? 0 : 1;

    const rows = this.conversations;
    const row = [id, ...people].map((key) => key && rows.find(isWith(key))).find(Boolean);
    if (row) {
      const changed = { ...row, lastMessage, unread: row.unread + unread };
      this.conversations = rows.map((other) => (other === row ? changed : other));
    } else if (id || sender) {
      const name = !group && text('sendNickName', 'sendName', 'nickName', 'senderName', 'name')(data);
      const avatar = group ? '' : text('sendAvatar', 'avatar', 'avatarUrl')(data);
      const targetId = group ? '' : sender;
      const added = { id: id || sender, targetId, name: name || '新消息', avatar, lastMessage, unread };
      const isGroup = group !== '';
      this.conversations = rows.toSpliced(1, 0, PetConversationItem.fromJson({ ...added, isGroup }));
    }
  }

  private systemRow(): PetConversationItem {
    const unread = preferences.get(readKey) === 'true' ? 0 : 1;
    const lastMessage = '欢迎使用系统服务通知服务';
    return PetConversationItem.fromJson({ id: 'ai', name: '系统服务通知', lastMessage, unread });
  }
}
