import { makeAutoObservable, observableRef } from 'mobx';
import { Failure, reasonText, SignedOut, Unanswered } from '@/app/core/utils/failure';
import { fileAddress } from '@/app/core/utils/file_address';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { TokenService } from '@/app/data/services/token_service';
import type { ChatPeer } from '../data/chat_peer';
import { PetImMessage } from '../data/pet_chat_models';
import { groupPageSize, PetManagerApi } from '../data/pet_manager_api';
import { type UnsentText, unsentTexts } from '../data/unsent_texts';

/** What a message becomes on its way to the server. */
interface Draft {
  /** Uploads what has to be uploaded first; completes with the message's content as the server keeps it. */
  prepare: () => Promise<string>;
  content?: string;
  failText?: string;
  /** The last message that the server had when this one was written. */
  after?: string;
}

/** The part of a content that its message keeps as `localPath`. */
const addressIn = (content = '', { type }: PetImMessage) =>
  type === 'file' || type === 'voice' ? content.split('|').at(-1) : content;

async function upload(file: File): Promise<string> {
  const address = await PetManagerApi.uploadFile(file);
  if (!address) throw new Failure('上传失败');
  return address;
}

/** The chat with one resident or group. It outlives its page: what is typed or on its way is still there on return. */
export class PetImChat {
  /** Oldest first. */
  messages: PetImMessage[] = [];
  readonly input = new TextController();
  isLoading = false;
  /** Why the history couldn't be read. */
  failure = '';
  /** A group may have older messages than the ones shown. */
  hasOlder = false;
  private isLoadingOlder = false;
  private request = 0;
  private drafts = new WeakMap<PetImMessage, Draft>();
  private readonly owner = TokenService.userId;
  /** Messages leave in the order in which they were written. */
  private lastSent: Promise<unknown> = Promise.resolve();

  constructor(public peer: ChatPeer) {
    makeAutoObservable<this, 'request' | 'drafts' | 'lastSent'>(
      this,
      { peer: observableRef, messages: observableRef, request: false, drafts: false, lastSent: false },
      { autoBind: true },
    );
    if (peer.id) for (const unsent of unsentTexts.of(peer)) this.restore(unsent);
  }

  /** Written before the app was closed. */
  private restore({ text, after }: UnsentText) {
    const message = PetImMessage.optimistic(text, 'text');
    message.sending = false;
    message.failed = true;
    this.drafts.set(message, { prepare: async () => text, content: text, after });
    this.messages = [...this.messages, message];
  }

  private keepTexts() {
    // What fails because the sign-in has ended still belongs to whoever wrote it.
    if (TokenService.userId !== this.owner) return;
    const unsent = this.messages.filter(
      ({ type, sending, failed }) => type === 'text' && (sending || failed),
    );
    unsentTexts.keep(
      this.peer,
      unsent.map((message) => ({ text: message.content, after: this.drafts.get(message)?.after ?? '' })),
    );
  }

  /** Answers whether it worked. */
  async loadHistory(): Promise<boolean> {
    const { id, isGroup } = this.peer;
    if (!id) return false;
    const request = ++this.request;
    const before = new Set(this.messages.filter(({ sending, failed }) => !sending && !failed));
    this.isLoading = true;
    try {
      const history = await PetManagerApi.fetchChatHistory(id, isGroup);
      if (request !== this.request) return true;
      this.failure = '';
      const older = isGroup ? this.olderThan(history).filter((message) => before.has(message)) : [];
      if (older.length === 0) this.hasOlder = isGroup && history.length === groupPageSize;
      this.merge(history, before);
      this.messages = [...older, ...this.messages];
      this.keepTexts();
      return true;
    } catch (error) {
      if (request === this.request) this.failure = reasonText(error);
      return false;
    } finally {
      if (request === this.request) this.isLoading = false;
    }
  }

  /** What was shown above the first of these; nothing when there is a gap in between. */
  private olderThan([first]: PetImMessage[]): PetImMessage[] {
    const place = this.messages.findIndex(({ id }) => id !== '' && id === first?.id);
    return this.messages.slice(0, Math.max(0, place));
  }

  /** The next page above, as the resident reads up. */
  async loadOlder() {
    if (!this.hasOlder || this.isLoadingOlder) return;
    this.isLoadingOlder = true;
    // New messages push the others to later pages: this one begins with some that are known.
    const count = this.messages.filter(({ sending, failed }) => !sending && !failed).length;
    const page = Math.floor(count / groupPageSize) + 1;
    try {
      const history = await PetManagerApi.fetchChatHistory(this.peer.id, true, page);
      const known = new Set(this.messages.map(({ id }) => id));
      const older = history.filter(({ id }) => !known.has(id));
      this.hasOlder = older.length > 0;
      this.messages = [...older, ...this.messages];
    } catch {
      // Reading on tries again.
    } finally {
      this.isLoadingOlder = false;
    }
  }

  /** Known messages stay the same objects, and what the server can't know yet stays below what it knows. */
  private merge(history: PetImMessage[], before: Set<PetImMessage>) {
    const known = new Map(this.messages.map((message) => [message.id, message]));
    const merged = history.map(
      (message) => (message.id && known.get(message.id)) || this.arrived(message, history),
    );
    const rest = this.messages.filter((message) => !before.has(message) && !merged.includes(message));
    this.messages = [...merged, ...rest];
  }

  /** The server has got an own message although its answer was lost, or is still on its way. */
  private arrived(message: PetImMessage, history: PetImMessage[]): PetImMessage {
    const isLater = (after = '') => history.indexOf(message) > history.findIndex(({ id }) => id === after);
    const own =
      message.isMine &&
      this.messages.find(
        (other) =>
          (other.sending || other.failed) &&
          other.type === message.type &&
          addressIn(this.drafts.get(other)?.content, other) === message.localPath &&
          isLater(this.drafts.get(other)?.after),
      );
    if (!own) return message;
    Object.assign(own, { id: message.id, time: message.time, sending: false, failed: false });
    return own;
  }

  /** A message that has just come in. */
  take(message: PetImMessage) {
    if (message.id && this.messages.some(({ id }) => id === message.id)) return;
    this.messages = [...this.messages, message];
  }

  sendText() {
    const text = this.input.text.trim();
    if (!text || !this.isReady()) return;
    this.input.clear();
    this.send(PetImMessage.optimistic(text, 'text'), { prepare: async () => text });
  }

  sendPicture(file: File) {
    const message = PetImMessage.optimistic(file.name, 'image', { localPath: fileAddress(file) });
    this.send(message, { prepare: () => upload(file), failText: '图片发送失败' });
  }

  sendFile(file: File) {
    // The bar stands between name and address.
    const name = file.name.replaceAll('|', '｜');
    const message = PetImMessage.optimistic(name, 'file', { localPath: fileAddress(file) });
    this.send(message, { prepare: async () => `${name}|${await upload(file)}`, failText: '文件发送失败' });
  }

  /** `toFile` makes the recording into a sound that every phone plays. */
  sendVoice(recording: Blob, durationSec: number, toFile: () => Promise<File>) {
    const localPath = URL.createObjectURL(recording);
    const message = PetImMessage.optimistic(localPath, 'voice', { localPath, durationSec });
    const prepare = async () => `${durationSec}|${await upload(await toFile())}`;
    this.send(message, { prepare, failText: '语音发送失败' });
  }

  /** Another try for a message that failed. */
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

  private send(message: PetImMessage, draft: Draft) {
    if (!this.isReady()) return;
    const last = this.messages.findLast(({ sending, failed }) => !sending && !failed);
    this.drafts.set(message, { ...draft, after: last?.id });
    this.messages = [...this.messages, message];
    this.keepTexts();
    this.deliver(message);
  }

  private async deliver(message: PetImMessage) {
    const draft = this.drafts.get(message);
    if (!draft) return;
    try {
      draft.content ??= await draft.prepare();
      const { content } = draft;
      const { id, isGroup } = this.peer;
      const sent = this.lastSent.then(() =>
        PetManagerApi.sendChatMessage(id, content, isGroup, message.type),
      );
      this.lastSent = sent.catch(() => undefined);
      const { id: known, time } = PetImMessage.fromJson((await sent) ?? {}, '');
      message.sending = false;
      if (known) Object.assign(message, { id: known, time });
      else await this.loadHistory();
    } catch (error) {
      // The history may have taken it as sent meanwhile.
      if (!message.sending) return;
      message.sending = false;
      message.failed = true;
      if (error instanceof Unanswered && (await this.loadHistory()) && !message.failed) return;
      if (!(error instanceof SignedOut)) toast(draft.failText ?? reasonText(error));
    } finally {
      this.keepTexts();
    }
  }
}
