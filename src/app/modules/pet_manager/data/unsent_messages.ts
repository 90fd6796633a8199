import { asMap, encodeJson } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { ownPreferences } from '@/app/data/services/own_preferences';
import type { ChatPeer } from './chat_peer';

export interface UnsentText {
  text: string;
  /** The last message that the server had when this one was written: if it has this one too, it comes later. */
  after: string;
}

const key = ({ id, isGroup }: ChatPeer) => `im_unsent_${isGroup ? 'group_' : ''}${id}`;

/** What was written in a chat and hasn't left the phone, for when the app is closed meanwhile. */
export const unsentTexts = {
  of(peer: ChatPeer): UnsentText[] {
    const kept = readJson(ownPreferences.get(key(peer)) ?? '');
    return (Array.isArray(kept) ? kept : [])
      .map(asMap)
      .map(({ text, after }) => ({ text: String(text ?? ''), after: String(after ?? '') }));
  },
  keep(peer: ChatPeer, texts: UnsentText[]) {
    if (texts.length > 0) ownPreferences.set(key(peer), encodeJson(texts));
    else if (ownPreferences.get(key(peer))) ownPreferences.remove(key(peer));
  },
};
