import { asMap } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import type { PetContactItem, PetConversationGroupItem, PetConversationItem } from './pet_chat_models';

/** Whom a chat is with. */
export interface ChatPeer {
  /** The other resident's user id, or the group's id. */
  id: string;
  isGroup: boolean;
  name: string;
  avatar: string;
  /**
   * For marking the chat as read. If the chat has a row in the list of conversations, that row's id is used instead.
   */
  conversationId: string;
}

/** Describes a person or group where a chat is opened without an object from a list. */
export interface ChatMap {
  chat_id?: string;
  targetId?: string;
  userId?: string;
  chat_name?: string;
  name?: string;
  avatar?: string;
  is_group?: boolean;
  conversationId?: string;
}

export type ChatArgs = PetContactItem | PetConversationItem | PetConversationGroupItem | ChatMap;

/** The name of a chat that was opened without one. */
export const unnamed = '联系人';

const text = textRule({ pick: 'filled', trim: true });
const chatId = text('chat_id', 'chatId', 'conversationId', 'id');
const personId = text('targetId', 'friendId', 'userId', 'peerId', 'sendId');
const groupId = text('targetId', 'groupId');

/** Reads whatever a chat was opened with: a contact, a row of the conversations or groups, or a map. */
export function readChatPeer(args: unknown): ChatPeer {
  const json = asMap(args);
  const isGroup = json.isGroup === true || json.is_group === true;
  // Only in a contact, `id` is the id of the person. In a conversation it is that of the conversation.
  const isContact = 'subtitle' in json;
  const id = isContact ? text('id', 'chatId')(json) : (isGroup ? groupId : personId)(json) || chatId(json);
  return {
    id,
    isGroup,
    name: text('chat_name', 'chatName', 'name', 'title')(json) || unnamed,
    avatar: text('avatar', 'avatarUrl')(json),
    conversationId: text('conversationId', 'chatId', 'id')(json) || id,
  };
}
