import { asMaps, encodeJson } from '@/app/core/utils/json_value';
import { countRule, type Model, model, readJson, textRule } from '@/app/core/utils/readers';
import { ownPreferences } from '@/app/data/services/own_preferences';
import type { ChatPeer } from './chat_peer';
import { petImMessageTypes } from './pet_chat_models';

const text = textRule();
const count = countRule();

export const UnsentMessage = model({
  type: ({ type }) => petImMessageTypes.find((known) => known === type) ?? 'text',
  /** The text; for a picture or file its name. */
  text: text('text'),
  /** The length of a voice message. */
  seconds: count('seconds'),
  /** The content as the server will store it; empty until the file is uploaded. */
  content: text('content'),
  /** The key in `pendingUploads` of the file to upload. */
  file: text('file'),
  /** Id of the server's newest message when this one was written. If the server has this one too, it comes later. */
  after: text('after'),
  /** When this one was written, in milliseconds. */
  written: count('written'),
});
export type UnsentMessage = Model<typeof UnsentMessage>;

const key = ({ id, isGroup }: ChatPeer) => `im_unsent_${isGroup ? 'group_' : ''}${id}`;

/** The messages of each chat that are not sent yet, stored so that they survive a restart of the app. */
export const unsentMessages = {
  of: (peer: ChatPeer): UnsentMessage[] =>
    asMaps(readJson(ownPreferences.get(key(peer)) ?? '')).map(UnsentMessage.fromJson),
  keep(peer: ChatPeer, messages: UnsentMessage[]) {
    if (messages.length > 0) ownPreferences.set(key(peer), encodeJson(messages));
    else if (ownPreferences.get(key(peer))) ownPreferences.remove(key(peer));
  },
};
