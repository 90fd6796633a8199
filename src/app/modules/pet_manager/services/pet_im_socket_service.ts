import { reaction } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { EventStream } from '@/app/core/utils/event_stream';
import { encodeJson, isMap, type Json, JsonValue, parseInt64 } from '@/app/core/utils/json_value';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { TokenService } from '@/app/data/services/token_service';
import { onForegroundChange } from '@/platform/app_lifecycle';
import { clock, within } from '@/platform/clock';
import { onConnection } from '@/platform/connection';
import { PetImMessage, petImMessageTypes } from '../data/pet_chat_models';
import { ownUserId, PetManagerApi } from '../data/pet_manager_api';
import { PetManagerTab } from '../data/pet_manager_tab';
import { PetSocketConnection } from './pet_socket_connection';
import { callRoute, type PetCallMode, type PetVideoCallScreenConfig } from './pet_video_call_context';

const mostPending = 100;
/** Until the server's own list knows of a message that it has just delivered. */
const reloadDelay = 350;

/** A chat message that has just arrived. */
export interface PetImSocketChatEvent {
  /** The sender's user id. */
  from: string;
  content: string;
  /** The whole frame as JSON text. */
  raw: string;
  /** The message's id; empty when the server gave none. */
  id: string;
}

function toChatEvent(frame: Json, data: Json): PetImSocketChatEvent {
  return {
    from: String(frame.from || data.sendId || ''),
    content: String(frame.content || data.content || encodeJson(data)),
    raw: encodeJson(frame),
    id: String(data.id ?? ''),
  };
}

/** The resident's one permanent socket for messages and calls. It follows the sign-in. */
export class PetImSocketService {
  readonly chatStream = new EventStream<PetImSocketChatEvent>();
  #connection = new PetSocketConnection({
    address: PetManagerApi.imWs,
    query: (token) => ({ token }),
    onReady: () => this.#greet(),
    onFrame: (_, frame) => frame && this.#receive(frame),
    onLost: () => {
      this.#stopHeartbeat?.();
      return true;
    },
  });
  /** Written while offline, oldest first. */
  #pending: string[] = [];
  #stopHeartbeat?: () => void;
  #ends: (() => void)[] = [];
  /** The call that the resident is making, from before the other phone rings. */
  outgoing?: PetVideoCallScreenConfig;
  /** Opens the other one's call, should the resident's own not get through. */
  #openOther?: () => void;
  /** Somebody is calling the resident, or talking to them after having called. */
  isCalled = false;
  /** What the caller has signalled since the invitation. */
  #early: PetImSocketChatEvent[] = [];
  #names = new Map<string, string>();

  static get to() {
    return services.find(PetImSocketService);
  }

  async init() {
    const change = () => {
      this.#names.clear();
      this.#pending = [];
      this.disconnect();
      this.connect();
    };
    this.#ends = [
      reaction(() => services.maybe(TokenService)?.token, change, { fireImmediately: true }),
      // The next attempt may be half a minute away, and somebody calling.
      onConnection(() => this.connect()),
      onForegroundChange((isInForeground) => isInForeground && this.connect()),
    ];
    return this;
  }

  get isConnected() {
    return this.#connection.isReady;
  }

  /** Does nothing while nobody is signed in. Never fails: what didn't open is tried again. */
  async connect() {
    if (TokenService.isSignedIn) await this.#connection.connect().catch(() => undefined);
  }

  disconnect() {
    this.#stopHeartbeat?.();
    this.#connection.close();
  }

  /** Sends one frame, now or when the connection is back. */
  sendRaw(frame: string) {
    if (this.isConnected) return this.#connection.send(frame);
    this.#pending = [...this.#pending, frame].slice(-mostPending);
    this.connect();
  }

  onClose() {
    for (const end of this.#ends.splice(0)) end();
    this.disconnect();
    this.chatStream.close();
  }

  #greet() {
    this.#connection.sendJson({ cmd: '0', data: { accessToken: services.maybe(TokenService)?.token } });
    for (const frame of this.#pending.splice(0)) this.#connection.send(frame);
    services.maybe(PetManagerTab)?.catchUp();
    this.#stopHeartbeat = clock.every(10_000, () =>
      this.#connection.sendJson({ type: 'ping', timestamp: clock.now() }),
    );
  }

  #receive(frame: Json) {
    if (!isMap(frame.data)) return;
    const type = Number(JsonValue.intValue(frame.data.type, Number.NaN));
    if (type === 100) this.#openCall(frame, frame.data, 'audio');
    else if (type === 101) this.#openCall(frame, frame.data, 'video');
    else if (petImMessageTypes[type]) this.#takeChat(frame, frame.data);
  }

  #takeChat(frame: Json, data: Json) {
    const event = toChatEvent(frame, data);
    this.chatStream.publish(event);
    // Calls signal through private messages; the list of conversations has nothing to show for them.
    if (PetImMessage.isVideoCallSignalContent(event.content)) return void this.#early.push(event);
    services.maybe(PetManagerTab)?.applySocketConversationUpdate(frame);
    clock.after(reloadDelay, () => {
      if (this.isConnected) services.maybe(PetManagerTab)?.loadConversations();
    });
  }

  /** The resident calls somebody, who may be calling them at the same moment: only one of the two calls goes on. */
  beginCall(call: PetVideoCallScreenConfig) {
    this.outgoing = call;
    this.#openOther = undefined;
  }

  /** The resident's call didn't get through. Answers whether that of the other one has taken its place. */
  giveWay(): boolean {
    this.#openOther?.();
    return this.outgoing?.isCrossed === true;
  }

  async #openCall(frame: Json, data: Json, mode: PetCallMode, isWanted = false) {
    const sendId = String(data.sendId ?? '');
    const own = ownUserId();
    if (this.isCalled || !sendId || sendId === own) return;
    const { outgoing } = this;
    if (outgoing && (outgoing.isCrossed || outgoing.sendId !== sendId)) return;
    if (outgoing && !isWanted && !answersInstead(sendId)) {
      this.#openOther = () => this.#openCall(frame, data, mode, true);
      return;
    }
    this.isCalled = true;
    const early: PetImSocketChatEvent[] = [];
    this.#early = early;
    try {
      const displayName = outgoing?.displayName ?? (await this.#findName(frame, sendId));
      if (ownUserId() !== own) return;
      const call = { roomId: own || sendId, sendId, displayName, isCaller: false, mode, early };
      if (!outgoing) return await nav.push(callRoute, call);
      outgoing.isCrossed = true;
      const isAnswered = mode === 'audio' || outgoing.mode === 'video';
      const crossed = { ...call, isAnswered, off: outgoing.off };
      const given = nav.pages.find(({ name }) => name === callRoute);
      await (given ? given.replace(callRoute, crossed) : nav.push(callRoute, crossed));
    } finally {
      this.#early = [];
      this.isCalled = false;
      // What came of the call stands in the chat with the caller.
      services.maybe(PetManagerTab)?.catchUp();
    }
  }

  async #findName(frame: Json, callerId: string): Promise<string> {
    const known = nameInFrame(frame, callerId) ?? this.#names.get(callerId);
    const asked = () => within(3000, PetManagerApi.fetchFriendById(callerId)).catch(() => undefined);
    const name = known ?? (await asked())?.name.trim();
    if (name) this.#names.set(callerId, name);
    return name || callerId;
  }
}

/** Two who call each other would both wait: the one with the higher id answers. */
const answersInstead = (callerId: string) => (parseInt64(ownUserId()) ?? 0) > (parseInt64(callerId) ?? 0);

const nameKeys = [
  'sendNickName',
  'senderNickName',
  'nickName',
  'nickname',
  'displayName',
  'sendName',
  'senderName',
  'userName',
  'username',
  'friendName',
  'name',
];
const personKeys = ['sender', 'sendUser', 'fromUser', 'user'];

function namesIn(value: unknown): string[] {
  if (!isMap(value)) return [];
  const own = nameKeys.map((key) => maskPhoneNumber(String(value[key] ?? '').trim()));
  return [...own, ...personKeys.flatMap((key) => namesIn(value[key]))];
}

/**
 * The caller's name, where the server says it with the invitation. Not from the "content", which callers write themselves:
 * they could ring as somebody's daughter.
 */
const nameInFrame = (frame: Json, callerId: string) =>
  [frame, frame.data].flatMap(namesIn).find((name) => name && name !== callerId);
