import { makeAutoObservable, reaction } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { AlbumUtils } from '@/app/core/utils/album_utils';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import { noticeText } from '@/app/core/utils/failure';
import { fitPictures } from '@/app/core/utils/fit_pictures';
import { once } from '@/app/core/utils/once';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { OwnDraft } from '@/app/data/services/own_draft';
import { filePicker } from '@/platform/file_picker';
import { isPictureFile, type PetAiChat } from './pet_ai_chat';
import { PetManagerController } from './pet_manager_controller';

/** What the file picker offers. */
const documents = [
  'pdf doc docx xls xlsx ppt pptx txt rtf odt ods odp zip rar 7z tar gz mp3 wav aac flac m4a',
  'json xml csv yaml yml js ts html css py java cpp c apk exe msi dmg iso psd ai eps svg png jpg jpeg gif webp bmp heic',
]
  .flatMap((endings) => endings.split(' '))
  .map((ending) => `.${ending}`)
  .join();

/** One visit to the chat with the assistant. */
export class PetManagerChatController implements Controller {
  readonly pet: PetManagerController;
  readonly chat: PetAiChat;
  isVoiceMode = false;
  showAttachmentPanel = false;
  readonly #unfollow;
  readonly #draft = new OwnDraft('pet_question');
  /** The resident's unsent text and attachment, set aside while the field holds the preset question. */
  readonly #unsent: Pick<PetAiChat, 'inputText' | 'attachment'>;

  constructor(private readonly entry: Entry) {
    this.pet = entry.find(PetManagerController);
    const { unanswered } = this;
    this.chat = this.pet.changeChat(unanswered);
    if (!unanswered && !this.chat.inputText) this.chat.setInput(String(this.#draft.read()?.text ?? ''));
    const { inputText, attachment } = this.chat;
    this.#unsent = { inputText, attachment };
    // An answer may have opened another chat above this page. When that closes, this page's chat goes on.
    this.#unfollow = reaction(
      () => nav.page === entry,
      (isOnTop) => isOnTop && this.pet.changeChat(this.chat),
    );
    makeAutoObservable(this, {}, { autoBind: true });
    this.#draft.follow(() => {
      const text = this.holdsPreset ? this.#unsent.inputText : this.chat.inputText || this.chat.lostQuestion;
      return text ? { text } : undefined;
    });
  }

  /** The question that the chat was opened with. */
  private get preset(): string {
    const question = this.entry.arg('preset_question');
    return typeof question === 'string' ? question.trim() : '';
  }

  /** The last chat, if its newest question has no answer yet and this page was not opened for another purpose. */
  private get unanswered(): PetAiChat | undefined {
    const { chat } = this.pet;
    const isElse =
      this.preset || this.entry.arg('chatNew') === true || this.entry.arg('load_history') === true;
    return chat.isUnanswered && !chat.isEarlier && !chat.isDeleted && !isElse ? chat : undefined;
  }

  onInit() {
    this.pet.voice.cancelVoiceRecord({ notifySettled: true });
    this.pet.speech.stopSpeechOutput();
    if (this.preset) {
      this.chat.setInput(this.preset);
      this.chat.attach();
    }
    const { isAiReplying, isUnanswered, hasFailed } = this.chat;
    if (!isAiReplying && (!isUnanswered || hasFailed)) this.open();
  }

  onClose() {
    this.#unfollow();
    this.#draft.stop();
    if (this.holdsPreset) this.putBack();
    this.pet.voice.stopVoiceRecord();
    this.pet.speech.stopSpeechOutput();
  }

  /** Opens the conversation; called again to retry. */
  async open() {
    const [id, sessionId] = [this.idArgument('conversationId'), this.idArgument('session_id')];
    if (this.entry.arg('load_history') === true) return this.chat.openHistory(id || sessionId);
    await this.chat.initializeAiChat(this.entry.arg('chatNew') === true, sessionId);
    if (!this.holdsPreset || this.chat.hasFailed) return;
    // The resident may have left meanwhile.
    if (this.entry.isOpen) this.chat.sendCurrentMessage();
    this.putBack();
  }

  /** False once the resident has typed something else. */
  private get holdsPreset(): boolean {
    return this.preset !== '' && this.chat.inputText === this.preset;
  }

  private putBack() {
    this.chat.setInput(this.#unsent.inputText);
    this.chat.attach(this.#unsent.attachment);
  }

  newChat() {
    if (this.chat.isNew) msgSnackbar('您已在新的会话中');
    else this.entry.replace('/pet-manager/chat', { chatNew: true });
  }

  /** Loads older messages near the top of the list. A failure isn't shown; after it, only the button loads more. */
  loadAhead() {
    if (this.chat.hasOlder && !this.chat.hasMissedOlder) this.chat.loadChatHistory().catch(() => undefined);
  }

  async loadOlder() {
    try {
      await this.chat.loadChatHistory();
      if (!this.chat.hasOlder && this.entry.isOpen) msgSnackbar('没有更多数据');
    } catch (error) {
      if (this.entry.isOpen) msgSnackbar(noticeText(error));
    }
  }

  toggleVoiceMode() {
    this.isVoiceMode = !this.isVoiceMode;
  }

  /** Opens or closes the panel. It replaces the keyboard, so the text field and the button to speak are swapped too. */
  openAttachmentPanel() {
    this.showAttachmentPanel = !this.showAttachmentPanel;
    this.isVoiceMode = !this.isVoiceMode;
  }

  pickImageFromCamera = once(async () => this.attach(await CameraUtils.takePhoto()), msgSnackbar);

  pickImageFromAlbum = once(async () => this.attach((await AlbumUtils.pickPictures())[0]), msgSnackbar);

  pickFileFromDevice = once(
    async () => {
      const file = await filePicker.file(documents);
      if (!file || !isPictureFile(file)) return this.attach(file);
      const [picture] = await fitPictures([file]);
      if (picture) this.attach(picture);
      else msgSnackbar('无法读取所选文件');
    },
    () => msgSnackbar('文件选择失败'),
  );

  private attach(file?: File) {
    if (!file) return;
    this.chat.attach(file);
    this.closeAttachmentPanel();
  }

  closeAttachmentPanel() {
    this.showAttachmentPanel = false;
    this.isVoiceMode = false;
  }

  private idArgument(name: string) {
    return String(this.entry.arg(name) ?? '');
  }
}
