import { asMaps, encodeJson } from '@/app/core/utils/json_value';
import { countRule, type Model, model, readJson, textRule } from '@/app/core/utils/readers';
import { ownPreferences } from '@/app/data/services/own_preferences';
import type { ChatPeer } from './chat_peer';
import { petImMessageTypes } from './pet_chat_models';

const text = textRule();
const count = countRule();

export const UnsentMessage = model({
  type: ({ type }) => petImMessageTypes.find((known) => known === type) ?? 'text',
  /** Of a picture or file its name. */
  text: text('text'),
  /** How long somebody speaks. */
  seconds: count('seconds'),
  /** As the server will have it; empty while something has to be uploaded first. */
  content: text('content'),
  /** Under which `keptFiles` has what is to be uploaded. */
  file: text('file'),
  /** The last message that the server had when this one was written: if it has this one too, it comes later. */
  after: text('after'),
  /** When that was. */
  written: count('written'),
});
export type UnsentMessage = Model<typeof UnsentMessage>;

const key = ({ id, isGroup }: ChatPeer) => `im_unsent_${isGroup ? 'group_' : ''}${id}`;

/** What was written in a chat and hasn't left the phone, for when the app is closed meanwhile. */
export const unsentMessages = {
  of: (peer: ChatPeer): UnsentMessage[] =>
    asMaps(readJson(ownPreferences.get(key(peer)) ?? '')).map(UnsentMessage.fromJson),
  keep(peer: ChatPeer, messages: UnsentMessage[]) {
    if (messages.length > 0) ownPreferences.set(key(peer), encodeJson(messages));
    else if (ownPreferences.get(key(peer))) ownPreferences.remove(key(peer));
  },
};
