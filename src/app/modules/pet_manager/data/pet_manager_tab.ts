import type { Json } from '@/app/core/utils/json_value';
import { nameOf } from '@/app/core/utils/readers';

export type PetTopTab = 'assistant' | 'chat';
export type PetChatSubTab = 'contacts' | 'messages';

const topTabs = {
  assistant: ['assistant', 'home', 'pet_assistant'],
  chat: ['chat', 'message', 'messages', 'my_chat'],
};
const chatSubTabs = { contacts: ['contacts', 'contact'], messages: ['messages', 'message', 'news'] };

const word = (value: unknown) =>
  String(value ?? '')
    .trim()
    .toLowerCase();

/** The tab that a route argument or an answer names, if any. */
export const parseTopTab = (value: unknown): PetTopTab | undefined => nameOf(topTabs, word(value));
export const parseChatSubTab = (value: unknown): PetChatSubTab | undefined =>
  nameOf(chatSubTabs, word(value));

/**
 * What sockets, server calls and answers may do with the assistant. They reach `PetManagerController` through this
 * class, because importing the controller itself would load players and recorders when the app starts.
 */
export abstract class PetManagerTab {
  abstract switchTopTab(tab: PetTopTab): void;
  abstract switchChatSubTab(tab: PetChatSubTab): void;
  abstract loadConversations(): Promise<void>;
  /** Fetches the messages that came while the socket was closed, and the number of friend requests. */
  abstract catchUp(): Promise<void>;
  /** Shows a message that just arrived in the list of conversations. */
  abstract applySocketConversationUpdate(frame: Json): void;
  /** To be awaited before another tab plays a video: the assistant may still be talking or recording. */
  abstract waitForAudioTransition(): Promise<void>;
}
