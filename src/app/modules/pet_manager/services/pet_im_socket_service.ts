import { reaction } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { EventStream } from '@/app/core/utils/event_stream';
import { encodeJson, isMap, type Json, JsonValue, parseInt64 } from '@/app/core/utils/json_value';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { TokenService } from '@/app/data/services/token_service';
import { onForegroundChange } from '@/platform/app_lifecycle';
import { clock, wait, withTimeout } from '@/platform/clock';
import { onReconnect } from '@/platform/connection';
import { PetImMessage, petImMessageTypes } from '../data/pet_chat_models';
import { ownUserId, PetManagerApi } from '../data/pet_manager_api';
import { PetManagerTab } from '../data/pet_manager_tab';
import { PetSocketConnection } from './pet_socket_connection';
import { callRoute, type PetCallMode, type PetVideoCallScreenConfig } from './pet_video_call_context';

const mostPending = 100;
/** In milliseconds: how long the server needs to add a delivered message to its list of conversations. */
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

/** The permanent socket for the resident's messages and calls. It connects on sign-in and closes on sign-out. */
export class PetImSocketService {
  readonly chatStream = new EventStream<PetImSocketChatEvent>();
  #connection = new PetSocketConnection({
    address: PetManagerApi.imWs,
    query: (token) => ({ token }),
    onReady: () => this.#greet(),
    onFrame: (_, frame) => frame && this.#receive(frame),
    onLost: () => {
      this.#wasLost = true;
      this.#stopHeartbeat?.();
      return true;
    },
  });
  /** Written while offline, oldest first. */
  #pending: string[] = [];
  #stopHeartbeat?: () => void;
  #wasLost = false;
  #ends: (() => void)[] = [];
  /** The call that the resident is making. Set before the other phone rings. */
  outgoing?: PetVideoCallScreenConfig;
  /** Opens the call that came from the other resident at the same time, in case the resident's own call fails. */
  #openOther?: () => void;
  /** An incoming call is ringing or going on, or its page is still closing. */
  isCalled = false;
  /** The signals that have arrived since the invitation, for the call page that is still opening. */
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
    const connectAgain = () => {
      this.#connection.forgetFailures();
      this.connect();
    };
    this.#ends = [
      reaction(() => services.maybe(TokenService)?.token, change, { fireImmediately: true }),
      // Connects at once: the next planned attempt may be 30 s away, and an incoming call can't wait for it.
      onReconnect(connectAgain),
      // In the background, phones soon load nothing more, and a call couldn't ring.
      onForegroundChange((isInForeground) => (isInForeground ? connectAgain() : nav.prepare(callRoute))),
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
    // After a restart of the server, all phones are back within a second, so they ask for what they have missed in turn.
    clock.after(this.#wasLost ? 3000 * Math.random() : 0, () => {
      if (this.isConnected) services.maybe(PetManagerTab)?.catchUp();
    });
    this.#wasLost = false;
    this.#stopHeartbeat = clock.every(10_000, () =>
      this.#connection.sendJson({ type: 'ping', timestamp: clock.now() }),
    );
  }

  #receive(frame: Json) {
    if (!isMap(frame.data)) return;
    const type = Number(JsonValue.intValue(frame.data.type, Number.NaN));
    if (type === 100) this.#takeCall(frame, frame.data, 'audio');
    else if (type === 101) this.#takeCall(frame, frame.data, 'video');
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

  /** Notes the call that the resident makes. If the other resident is calling too, only one of the calls goes on. */
  beginCall(call: PetVideoCallScreenConfig) {
    this.outgoing = call;
    this.#openOther = undefined;
  }

  /** Called when the resident's own call has failed. Returns whether a call from the other resident replaces it. */
  giveWay(): boolean {
    this.#openOther?.();
    return this.outgoing?.isCrossed === true;
  }

  /** Opens an incoming call, unless the resident is calling somebody else. */
  async #takeCall(frame: Json, data: Json, mode: PetCallMode) {
    const callerId = String(data.sendId ?? '');
    const own = ownUserId();
    if (!callerId || callerId === own) return;
    const signals = this.#early;
    const earlier = signals.length;
    // On slow networks, a call that follows another one at once can arrive while the page of that one is closing.
    const last = callPage();
    if (last?.arg('isOver')) await last.result.then(() => wait(0));
    if (ownUserId() !== own) return;
    const { outgoing } = this;
    const open = () => this.#openCall(frame, callerId, mode, signals.slice(earlier));
    if (!outgoing) return void open();
    if (outgoing.isCrossed || outgoing.sendId !== callerId) return;
    if (answersInstead(callerId)) open();
    else this.#openOther = open;
  }

  async #openCall(frame: Json, callerId: string, mode: PetCallMode, early: PetImSocketChatEvent[]) {
    if (this.isCalled) return;
    this.isCalled = true;
    this.#early = early;
    const own = ownUserId();
    const { outgoing } = this;
    try {
      const displayName = outgoing?.displayName ?? (await this.#findName(frame, callerId));
      // The resident may have signed out meanwhile.
      if (ownUserId() !== own) return;
      const call = { roomId: own || callerId, sendId: callerId, displayName, isCaller: false, mode, early };
      await (outgoing ? openInstead(outgoing, call) : nav.push(callRoute, call));
    } finally {
      this.#early = [];
      this.isCalled = false;
      // The server has noted in the chat with the caller how the call ended.
      services.maybe(PetManagerTab)?.catchUp();
    }
  }

  async #findName(frame: Json, callerId: string): Promise<string> {
    const known = nameInFrame(frame, callerId) ?? this.#names.get(callerId);
    const asked = () => withTimeout(3000, PetManagerApi.fetchFriendById(callerId)).catch(() => undefined);
    const name = known ?? (await asked())?.name.trim();
    if (name) this.#names.set(callerId, name);
    return name || callerId;
  }
}

/** If two residents call each other, both would wait for an answer. So the one with the higher id answers. */
const answersInstead = (callerId: string) => (parseInt64(ownUserId()) ?? 0) > (parseInt64(callerId) ?? 0);

const callPage = () => nav.pages.find(({ name }) => name === callRoute);

/** Opens the other resident's call in place of the own one. It needs no tap, unless it would switch on the camera. */
function openInstead(outgoing: PetVideoCallScreenConfig, call: PetVideoCallScreenConfig) {
  outgoing.isCrossed = true;
  const isAnswered = call.mode === 'audio' || outgoing.mode === 'video';
  const answer = { ...call, isAnswered, switchedOff: outgoing.switchedOff };
  const page = callPage();
  return page ? page.replace(callRoute, answer) : nav.push(callRoute, answer);
}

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
 * The caller's name, if the server sends it with the invitation. "content" is not searched: callers write it themselves
 * and could pretend to be somebody else.
 */
const nameInFrame = (frame: Json, callerId: string) =>
  [frame, frame.data].flatMap(namesIn).find((name) => name && name !== callerId);
