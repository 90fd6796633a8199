import { asMap, type Json } from '@/app/core/utils/json_value';
import { type Model, model, textRule } from '@/app/core/utils/readers';
import type { PetConversationGroupItem, PetConversationItem } from './pet_chat_models';
import { ownUserId } from './pet_manager_api';

const text = textRule({ pick: 'filled', trim: true });
const inData =
  (...keys: string[]) =>
  (frame: Json) =>
    text(...keys)(asMap(frame.data));
const kind = inData('type', 'messageType', 'msgType');
const content = inData('content', 'message', 'msg', 'body');
const previews: Record<string, string> = { 1: '[图片]', 2: '[文件]', 3: '[语音]' };

/** A chat message that comes over the socket, read from its frame. The server has several names for most fields. */
export const SocketMessage = model({
  /** The sender's user id, as the frame itself has it. */
  from: text('from'),
  conversationId: inData('conversationId', 'conversation_id', 'chatId'),
  groupId: inData('groupId'),
  /** The id of a resident, of a group or of its conversation. */
  targetId: inData('targetId'),
  receiverId: inData('recvId', 'receiverId', 'toUserId'),
  senderId: inData('sendId', 'senderId', 'fromId', 'fromUserId'),
  senderName: inData('sendNickName', 'sendName', 'nickName', 'senderName', 'name'),
  senderAvatar: inData('sendAvatar', 'avatar', 'avatarUrl'),
  preview: (frame) => previews[kind(frame)] ?? content(frame),
});
export type SocketMessage = Model<typeof SocketMessage>;

/** Where a message belongs. */
export interface MessagePlace {
  /** Missing if its conversation isn't listed yet. */
  row?: PetConversationItem;
  /** Empty for a private message. */
  groupId: string;
  group?: PetConversationGroupItem;
}

/**
 * Finds the conversation that a message belongs to. Returns undefined if the message seems to come from a group that
 * neither list has.
 */
export function findPlace(
  message: SocketMessage,
  conversations: PetConversationItem[],
  groups: PetConversationGroupItem[] = [],
): MessagePlace | undefined {
  const { conversationId, senderId, from, targetId } = message;
  const groupIds = groupIdsIn(message, conversations);
  const row =
    conversations.find(({ id }) => id !== '' && id === conversationId) ??
    conversations.find(
      (one) => one.isGroup && (groupIds.includes(one.targetId) || groupIds.includes(one.id)),
    );
  const group = groups.find(({ id }) => groupIds.includes(id));
  const listedId = row?.isGroup ? row.targetId || row.id : group?.id;
  const groupId = message.groupId || listedId || '';
  if (row || groupId) return { row, groupId, group };
  // A group's message must not be shown in the row of its sender's private chat.
  if (groupIds.length > 0) return undefined;
  return { row: findPrivate(conversations, [senderId, from, targetId]), groupId: '' };
}

/** A group is named by its own id or by its conversation's id, in any of these fields. */
function groupIdsIn(message: SocketMessage, conversations: PetConversationItem[]): string[] {
  const { conversationId, groupId, targetId, receiverId, senderId, from } = message;
  const isPerson =
    [senderId, from, ownUserId()].includes(targetId) || findPrivate(conversations, [targetId]) !== undefined;
  const isPrivate = receiverId !== '' || (targetId !== '' && isPerson);
  return (isPrivate ? [groupId] : [groupId, conversationId, targetId]).filter(Boolean);
}

/** Finds the private conversation with one of these people. */
const findPrivate = (conversations: PetConversationItem[], people: string[]) =>
  conversations.find(({ isGroup, targetId }) => !isGroup && targetId !== '' && people.includes(targetId));
