import { makeAutoObservable, observableRef } from 'mobx';
import { noticeText, SignedOut } from '@/app/core/utils/failure';
import { fileAddress } from '@/app/core/utils/file_address';
import { bySameResident } from '@/app/core/utils/same_resident';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { OwnDraft } from '@/app/data/services/own_draft';
import { TokenService } from '@/app/data/services/token_service';
import { soundAddress } from '@/platform/audio_player';
import type { ChatPeer } from '../data/chat_peer';
import { PetImMessage, type PetImMessageType } from '../data/pet_chat_models';
import { groupPageSize, PetManagerApi } from '../data/pet_manager_api';
import { unsentMessages } from '../data/unsent_messages';
import { OutgoingMessage } from './outgoing_message';

const failTexts: Partial<Record<PetImMessageType, string>> = {
  image: '图片发送失败',
  file: '文件发送失败',
  voice: '语音发送失败',
};

/**
 * Loads a chat's messages: all of a private chat; of a group the newest page, or all pages back to the message `since`.
 */
async function readHistory({ id, isGroup }: ChatPeer, since = ''): Promise<PetImMessage[]> {
  const history: PetImMessage[] = [];
  for (let page = 1; page <= 50; page++) {
    const rows = await PetManagerApi.fetchChatHistory(id, isGroup, page);
    const known = new Set(history.map((message) => message.id));
    history.unshift(...rows.filter((message) => !known.has(message.id)));
    const isWhole = !isGroup || rows.length < groupPageSize;
    if (isWhole || !since || rows.some((message) => message.id === since)) break;
  }
  return history;
}

/**
 * The chat with one resident or group. It outlives its page, so that typed text and unsent messages are still there
 * when the resident comes back.
 */
export class PetImChat {
  /** Oldest first. */
  messages: PetImMessage[] = [];
  readonly input = new TextController();
  isLoading = false;
  /** The history has been loaded at least once. */
  hasHistory = false;
  /** Why the history couldn't be read. */
  failure = '';
  /** A group may have older messages than the ones shown. */
  hasOlder = false;
  private isLoadingOlder = false;
  /** The newest load of the history, and its number. */
  #loading: Promise<boolean> = Promise.resolve(false);
  #load = 0;
  /** Id of the newest message when the history was last loaded. */
  #newest = '';
  /** Messages may be missing after that one, because the connection was lost since. */
  #mayHaveGap = false;
  /** For the messages that were written on this phone. Those that came from the server have none. */
  #outgoing = new WeakMap<PetImMessage, OutgoingMessage>();
  private readonly owner = TokenService.userId;
  /** The request of the last message. The next message waits for it, so that they arrive in the order written. */
  #lastSent: Promise<unknown> = Promise.resolve();

  constructor(public peer: ChatPeer) {
    makeAutoObservable(this, { peer: observableRef, messages: observableRef }, { autoBind: true });
    if (!peer.id) return;
    for (const unsent of unsentMessages.of(peer)) this.add(OutgoingMessage.restore(unsent));
    new OwnDraft(`im_draft_${peer.isGroup ? 'group_' : ''}${peer.id}`).keep(this.input);
  }

  private add(outgoing: OutgoingMessage) {
    this.#outgoing.set(outgoing.message, outgoing);
    this.messages = [...this.messages, outgoing.message];
  }

  private keepUnsent() {
    // After a sign-out, the author's stored messages stay as they are, and nothing is stored for the next resident.
    if (TokenService.userId !== this.owner) return;
    const unsent = this.messages.filter(({ isSent }) => !isSent);
    unsentMessages.keep(
      this.peer,
      unsent.flatMap((message) => this.#outgoing.get(message)?.stored ?? []),
    );
  }

  /** Resolves to whether the history could be loaded. */
  loadHistory(): Promise<boolean> {
    if (!this.peer.id) return Promise.resolve(false);
    this.#loading = this.fetchHistory(++this.#load);
    return this.#loading;
  }

  /** Loads what came while the connection was lost: at once, or when the closed chat is opened again. */
  async catchUp(isOpen: boolean) {
    if (!isOpen || !(await this.loadHistory())) this.#mayHaveGap = true;
  }

  /** An older load resolves to the outcome of the newest one, which alone is shown. */
  private async fetchHistory(load: number): Promise<boolean> {
    const isNewest = () => load === this.#load;
    const { sent } = this;
    this.isLoading = true;
    try {
      const history = await readHistory(this.peer);
      if (!isNewest()) return this.#loading;
      this.failure = '';
      this.show(history, sent);
      return true;
    } catch (error) {
      if (!isNewest()) return this.#loading;
      this.failure = noticeText(error);
      return false;
    } finally {
      if (isNewest()) this.isLoading = false;
    }
  }

  private get sent() {
    return new Set(this.messages.filter(({ isSent }) => isSent));
  }

  /** Shows a loaded history. `before` holds the sent messages that were shown when the request started. */
  private show(history: PetImMessage[], before: Set<PetImMessage>) {
    const { isGroup } = this.peer;
    this.hasHistory = true;
    const first = this.messages.findIndex(({ id }) => id !== '' && id === history[0]?.id);
    const firstBefore = this.messages.findIndex((message) => before.has(message));
    // Since then, `loadOlder` may have put older ones above them, or more may have come in than the history holds.
    const top = this.messages.slice(0, Math.max(0, first, firstBefore));
    for (const message of top) if (message.isSent) before.add(message);
    // Older ones stay above, unless some in between may be missing.
    const isWhole = !this.#mayHaveGap || history.some(({ id }) => id === this.#newest);
    const above = isGroup && isWhole && first > 0 ? this.messages.slice(0, first) : [];
    this.merge(history, before);
    const older = above.filter((message) => !this.messages.includes(message));
    if (older.length === 0) this.hasOlder = isGroup && history.length >= groupPageSize;
    this.messages = [...older, ...this.messages];
    this.#newest = history.at(-1)?.id ?? '';
    this.#mayHaveGap = false;
    this.keepUnsent();
  }

  /** Loads the next page of older messages when the resident scrolls near the top. */
  async loadOlder() {
    if (!this.hasOlder || this.isLoadingOlder) return;
    this.isLoadingOlder = true;
    const [first] = this.messages;
    // New messages shift the server's pages, so this one may repeat messages that are shown.
    const page = Math.floor(this.sent.size / groupPageSize) + 1;
    try {
      const history = await PetManagerApi.fetchChatHistory(this.peer.id, true, page);
      // After a gap, the list was replaced meanwhile.
      if (this.messages[0] !== first) return;
      const known = new Set(this.messages.map(({ id }) => id));
      const older = history.filter(({ id }) => !known.has(id));
      this.hasOlder = older.length > 0;
      this.messages = [...older, ...this.messages];
    } catch {
      // The next scroll near the top tries again.
    } finally {
      this.isLoadingOlder = false;
    }
  }

  /**
   * Replaces the messages of `before` by the history. Known messages stay the same objects. Unsent messages, and those
   * that have arrived since the request, stay below.
   */
  private merge(history: PetImMessage[], before: Set<PetImMessage>) {
    const known = new Map(this.messages.map((message) => [message.id, message]));
    const merged = history.map(
      (message) => (message.id && known.get(message.id)) || this.arrived(message, history),
    );
    const rest = this.messages.filter((message) => !before.has(message) && !merged.includes(message));
    this.messages = [...merged, ...rest];
  }

  /**
   * If `message` is the server's copy of one that is still being sent or has failed, marks that one as sent and returns
   * it. Its response may have been lost.
   */
  private arrived(message: PetImMessage, history: PetImMessage[]): PetImMessage {
    if (!message.isMine) return message;
    const own = this.messages.find((unsent) => this.#outgoing.get(unsent)?.hasArrivedAs(message, history));
    if (!own) return message;
    Object.assign(own, { id: message.id, time: message.time, sending: false, failed: false });
    return own;
  }

  /** A message that has just come in. */
  receive(message: PetImMessage) {
    if (message.id && this.messages.some(({ id }) => id === message.id)) return;
    this.messages = [...this.messages, message];
  }

  sendText() {
    const text = this.input.text.trim();
    if (!text || !this.isReady()) return;
    this.input.clear();
    this.send(PetImMessage.optimistic(text, 'text'));
  }

  sendPicture(file: File) {
    this.send(PetImMessage.optimistic(file.name, 'image', { localPath: fileAddress(file) }), file);
  }

  sendFile(file: File) {
    // `readContent` takes the first "|" for the end of the name.
    const name = file.name.replaceAll('|', '｜');
    this.send(PetImMessage.optimistic(name, 'file', { localPath: fileAddress(file) }), file);
  }

  async sendVoice(recording: Blob, durationSec: number) {
    const localPath = await soundAddress(recording);
    this.send(PetImMessage.optimistic(localPath, 'voice', { localPath, durationSec }), recording);
  }

  /** Removes a message that wasn't sent, and its stored file. */
  discard(message: PetImMessage) {
    this.messages = this.messages.filter((other) => other !== message);
    this.keepUnsent();
    this.#outgoing.get(message)?.forgetFile();
  }

  /** Deletes a failed message after a confirmation: one that the server always refuses would stay for ever. */
  async giveUp(message: PetImMessage) {
    const question = { message: '这条消息没有发出，确定删除吗？', confirmText: '删除', danger: true };
    if ((await askConfirm(question)) && message.failed) this.discard(message);
  }

  /** Sends a failed message again, now as the last one of the chat. */
  resend(message: PetImMessage) {
    if (!message.failed) return;
    message.failed = false;
    message.sending = true;
    this.messages = [...this.messages.filter((other) => other !== message), message];
    this.deliver(message);
  }

  private isReady(): boolean {
    if (!this.peer.id) toast('联系人信息异常，无法发送');
    return this.peer.id !== '';
  }

  private send(message: PetImMessage, file?: Blob) {
    if (!this.isReady()) return;
    const last = this.messages.findLast(({ isSent }) => isSent);
    const outgoing = new OutgoingMessage(message, last?.id);
    if (file) outgoing.attach(file);
    this.add(outgoing);
    this.keepUnsent();
    this.deliver(message);
  }

  private async prepare(outgoing: OutgoingMessage): Promise<string> {
    const content = await outgoing.upload();
    // Stored at once, so that the file needn't be uploaded again after a restart.
    this.keepUnsent();
    outgoing.forgetFile();
    return content;
  }

  /** Loads the history to find out whether the server has the message although no response came. */
  private async hasArrived({ message, after }: OutgoingMessage): Promise<boolean> {
    const { sent } = this;
    this.show(await readHistory(this.peer, after), sent);
    return !message.sending;
  }

  /** Moves a message that is only sent now, such as after an upload, below those that the server already has. */
  private moveDown(message: PetImMessage) {
    const last = this.messages.findLastIndex(({ isSent }) => isSent);
    if (last < this.messages.indexOf(message)) return;
    this.messages = this.messages.filter((one) => one !== message).toSpliced(last, 0, message);
  }

  private async deliver(message: PetImMessage) {
    const outgoing = this.#outgoing.get(message);
    if (!outgoing) return;
    try {
      const content = outgoing.content ?? (await this.prepare(outgoing));
      const { id, isGroup } = this.peer;
      const sent = bySameResident(this.#lastSent).then(() =>
        outgoing.adding.run(
          () => {
            this.moveDown(message);
            return PetManagerApi.sendChatMessage(id, content, isGroup, message.type);
          },
          () => this.hasArrived(outgoing),
        ),
      );
      this.#lastSent = sent.catch(() => undefined);
      const { id: known, time } = PetImMessage.fromJson((await sent) ?? {}, '');
      if (!message.sending) return;
      message.sending = false;
      if (known) Object.assign(message, { id: known, time });
      else await this.loadHistory();
    } catch (error) {
      // A loaded history may have marked it as sent meanwhile.
      if (!message.sending) return;
      message.sending = false;
      message.failed = true;
      if (!(error instanceof SignedOut)) toast(failTexts[message.type] ?? noticeText(error));
    } finally {
      this.keepUnsent();
    }
  }
}
