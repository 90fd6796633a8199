import { runInAction } from 'mobx';
import { AddOnce } from '@/app/core/utils/add_once';
import { Failure } from '@/app/core/utils/failure';
import { fileAddress } from '@/app/core/utils/file_address';
import { readDate } from '@/app/core/utils/readers';
import { bySameResident } from '@/app/core/utils/same_resident';
import { soundAddress } from '@/platform/audio_player';
import { clock } from '@/platform/clock';
import { pendingUploads } from '@/platform/pending_uploads';
import { toVoiceFile } from '@/platform/voice_recorder';
import { clockError, PetImMessage, readContent, writeContent } from '../data/pet_chat_models';
import { PetManagerApi } from '../data/pet_manager_api';
import type { UnsentMessage } from '../data/unsent_messages';

/** In bytes. Larger files aren't stored on the phone: after a restart their messages can only be removed. */
const largestKept = 20 * 1024 * 1024;

async function uploadFile(file: File): Promise<string> {
  const address = await PetManagerApi.uploadFile(file);
  if (!address) throw new Failure('上传失败');
  return address;
}

/** Uploads the message's file, if it has one. Resolves to the content as the server stores it. */
async function contentOf({ type, content, durationSec }: PetImMessage, file?: Blob): Promise<string> {
  if (type === 'text') return content;
  if (!file) throw new Failure('文件已不在手机上');
  if (type === 'voice')
    return writeContent(durationSec, await uploadFile(await bySameResident(toVoiceFile(file))));
  const address = await uploadFile(
    file instanceof File ? file : new File([file], content, { type: file.type }),
  );
  return type === 'file' ? writeContent(content, address) : address;
}

/**
 * What is needed to send one of the resident's messages, also after a restart of the app, and to find it in the server's
 * history if no answer came.
 */
export class OutgoingMessage {
  readonly adding = new AddOnce();
  /** The content as the server stores it; missing until the file is uploaded. */
  content?: string;
  /** The file to upload first. Resolves to undefined when the phone no longer has it. */
  #file?: Promise<Blob | undefined>;
  /** The file's key in `pendingUploads`, where it survives a restart of the app. */
  #fileKey = '';

  constructor(
    readonly message: PetImMessage,
    /** Id of the newest message from the server that was shown when this one was written, if there was one. */
    readonly after = '',
    private readonly written = clock.now(),
  ) {}

  /** A message that hadn't been sent when the app was closed. */
  static restore({ type, text, seconds, content, file, after, written }: UnsentMessage): OutgoingMessage {
    const localPath = type === 'text' ? '' : readContent(content, type).address;
    const message = PetImMessage.optimistic(text, type, { durationSec: seconds, localPath, written });
    message.sending = false;
    message.failed = true;
    const restored = new OutgoingMessage(message, after, written);
    restored.adding.markMaybeSent();
    restored.content = type === 'text' ? text : content || undefined;
    restored.#fileKey = file;
    if (restored.content) restored.forgetFile();
    else restored.#file = restored.findFile();
    return restored;
  }

  /** What `restore` needs. */
  get stored(): UnsentMessage {
    const { message, content = '', after, written } = this;
    const { type, durationSec } = message;
    const text = type === 'voice' ? '' : message.content;
    return { type, text, seconds: durationSec, content, file: this.#fileKey, after, written };
  }

  attach(file: Blob) {
    this.#file = Promise.resolve(file);
    this.#fileKey = this.message.id;
    if (file.size <= largestKept) pendingUploads.put(this.#fileKey, file).catch(() => undefined);
  }

  private async findFile(): Promise<Blob | undefined> {
    const { message } = this;
    const file = await pendingUploads.get(this.#fileKey).catch(() => undefined);
    const address = file && (message.type === 'voice' ? await soundAddress(file) : fileAddress(file));
    runInAction(() => {
      if (address) message.localPath = address;
      else message.isLost = true;
    });
    return file;
  }

  /** Removes the stored file. */
  forgetFile() {
    if (this.#fileKey) pendingUploads.remove(this.#fileKey).catch(() => undefined);
  }

  /** Uploads the file, if there is one, and resolves to `content`. */
  async upload(): Promise<string> {
    const { message } = this;
    const content = await contentOf(message, await bySameResident(Promise.resolve(this.#file)));
    this.content = content;
    // The file's local address is lost when the app is closed, and other apps can't open it: use the server's.
    if (message.type === 'file') message.localPath = readContent(content, 'file').address;
    return content;
  }

  /** Whether `found`, from the server's `history`, is this message, and not an earlier one with the same content. */
  hasArrivedAs(found: PetImMessage, history: PetImMessage[]): boolean {
    const { message, content = '', after, written } = this;
    if (message.isSent || message.type !== found.type) return false;
    if (readContent(content, message.type).address !== found.localPath) return false;
    if (after) return history.indexOf(found) > history.findIndex(({ id }) => id === after);
    const time = readDate(found.time);
    return !time || time.getTime() >= written - clockError;
  }
}
