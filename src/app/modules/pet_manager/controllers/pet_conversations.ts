import { makeAutoObservable, observableRef } from 'mobx';
import { asMap, isMap, type Json } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import { preferences } from '@/platform/preferences';
import { PetConversationItem } from '../data/pet_chat_models';
import { ownUserId, PetManagerApi } from '../data/pet_manager_api';

const readKey = 'diderar_system_notifications_read_v1';
const text = textRule({ pick: 'filled', trim: true });
const previews: Record<string, string> = { 1: '[图片]', 2: '[文件]', 3: '[语音]' };

/** The rows of "消息": the service's own notices first, then whom the resident chats with. */
export class PetConversations {
  conversations: PetConversationItem[] = [];
  isConversationsLoading = false;

  constructor() {
    makeAutoObservable(this, { conversations: observableRef }, { autoBind: true });
  }

  /** Keeps the rows when the server can't be reached. */
  async loadConversations() {
    this.isConversationsLoading = true;
    try {
      this.conversations = [this.systemRow(), ...(await PetManagerApi.fetchConversations())];
    } catch {
      // The rows at hand are better than none.
    } finally {
      this.isConversationsLoading = false;
    }
  }

  /** Shows a message that just came over the socket; the server's own list follows a moment later. */
  applySocketConversationUpdate(frame: Json) {
    if (!isMap(frame.data)) return;
    const data = asMap(frame.data);
    const id = text('conversationId', 'conversation_id', 'chatId')(data);
    const sender = text('sendId', 'senderId', 'fromId', 'fromUserId')(data);
    const keys = [id, sender, text('from')(frame), text('targetId')(data)].filter(Boolean);
    if (keys.length === 0) return;
    const lastMessage =
      previews[text('type', 'messageType', 'msgType')(data)] ??
      text('content', 'message', 'msg', 'body')(data);
    const unread = sender && sender === ownUserId() ? 0 : 1;

    const rows = [...this.conversations];
    const place = rows.findIndex((row) => keys.includes(row.id) || keys.includes(row.targetId));
    const row = rows[place];
    if (row) rows[place] = { ...row, lastMessage, unread: row.unread + unread };
    else if (id || sender) {
      const name = text('sendNickName', 'sendName', 'nickName', 'senderName', 'name')(data) || '新消息';
      const avatar = text('sendAvatar', 'avatar', 'avatarUrl')(data);
      const added = { id: id || sender, targetId: sender, name, avatar, lastMessage, unread };
      rows.splice(1, 0, PetConversationItem.fromJson(added));
    }
    this.conversations = rows;
  }

  private systemRow(): PetConversationItem {
    const unread = preferences.get(readKey) === 'true' ? 0 : 1;
    const lastMessage = '欢迎使用系统服务通知服务';
    return PetConversationItem.fromJson({ id: 'ai', name: '系统服务通知', lastMessage, unread });
  }
}
