import { makeAutoObservable, reaction } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { AlbumUtils } from '@/app/core/utils/album_utils';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import { Failure, SignedOut } from '@/app/core/utils/failure';
import { type Int64, parseInt64 } from '@/app/core/utils/json_value';
import { once } from '@/app/core/utils/once';
import { bySameResident } from '@/app/core/utils/same_resident';
import { offerSettings } from '@/app/core/widgets/permission_dialog';
import { showPictures } from '@/app/core/widgets/picture/picture_viewer';
import { toast } from '@/app/core/widgets/toast';
import { isInForeground, onForegroundChange } from '@/platform/app_lifecycle';
import { withTimeout } from '@/platform/clock';
import { filePicker } from '@/platform/file_picker';
import { onHeadsetOff } from '@/platform/headset';
import { readChatPeer } from '../data/chat_peer';
import type { PetImMessage } from '../data/pet_chat_models';
import { PetManagerApi } from '../data/pet_manager_api';
import { PetImSocketService } from '../services/pet_im_socket_service';
import { newSessionId, withdraw } from '../services/pet_im_video_call_signaling';
import {
  callRoute,
  type PetCallMode,
  type PetVideoCallScreenConfig,
} from '../services/pet_video_call_context';
import type { PetImChat } from './pet_im_chat';
import { PetManagerController } from './pet_manager_controller';
import { VoiceMessages } from './voice_messages';

/** One visit to the chat with a resident or a group. */
export class PetManagerImChatController implements Controller {
  readonly chat: PetImChat;
  readonly voice: VoiceMessages;
  /** The panel shown in place of the keyboard. */
  panel: 'emoji' | 'attachments' | undefined = undefined;
  private readonly pet: PetManagerController;
  readonly #ends: (() => void)[];

  constructor(private readonly entry: Entry<'/pet-manager/private-chat'>) {
    this.pet = entry.find(PetManagerController);
    this.chat = this.pet.messages.chatWith(readChatPeer(entry.args));
    this.voice = new VoiceMessages(this.pet.speech, this.chat.sendVoice);
    makeAutoObservable(this, {}, { autoBind: true });
    this.#ends = [
      this.pet.messages.watch(this.chat),
      // Messages that arrive while the chat is on the screen are marked as read at once.
      reaction(
        () =>
          this.isOnTop && this.chat.hasHistory && this.chat.messages.filter(({ isMine }) => !isMine).length,
        this.markRead,
        { fireImmediately: true },
      ),
      onForegroundChange(this.markRead),
      onHeadsetOff(() => this.voice.pause()),
      // Another page on top, such as an incoming call, ends recording and playback. So does another app.
      reaction(
        () => this.isOnTop,
        (isOnTop) => !isOnTop && this.voice.interrupt(),
      ),
      onForegroundChange((isHere) => isHere || this.voice.interrupt()),
    ];
  }

  onInit() {
    this.load();
  }

  onClose() {
    for (const end of this.#ends) end();
    this.voice.close();
  }

  async load() {
    const isLoaded = await this.chat.loadHistory();
    if (!this.entry.isOpen) return;
    if (!isLoaded && this.chat.hasHistory) toast('消息加载失败');
  }

  private get isOnTop(): boolean {
    return nav.page === (this.entry as unknown);
  }

  private markRead() {
    // Also a chat that shows nothing: it may consist of unread call signals.
    const isSeen = this.isOnTop && isInForeground() && this.chat.hasHistory;
    if (isSeen) this.pet.messages.markRead(this.chat);
  }

  togglePanel(panel: 'emoji' | 'attachments') {
    this.panel = this.panel === panel ? undefined : panel;
  }

  closePanel() {
    this.panel = undefined;
  }

  sendText() {
    this.closePanel();
    this.chat.sendText();
  }

  takePhoto = once(async () => {
    this.closePanel();
    const photo = await CameraUtils.takePhoto();
    if (photo) this.chat.sendPicture(photo);
  });

  pickPicture = once(async () => {
    this.closePanel();
    const [picture] = await AlbumUtils.pickPictures();
    if (picture) this.chat.sendPicture(picture);
  });

  pickFile = once(
    async () => {
      this.closePanel();
      const file = await bySameResident(filePicker.file(''));
      if (file) this.chat.sendFile(file);
    },
    () => toast('文件选择失败'),
  );

  /** Completes when the call is over. */
  call = once(async (mode: PetCallMode) => {
    const { id, name } = this.chat.peer;
    const userId = parseInt64(id) ?? 0;
    if (userId <= 0) throw new Failure('联系人信息无效，无法发起通话');
    const socket = PetImSocketService.to;
    if (socket.isCalled) return;
    const call: PetVideoCallScreenConfig = {
      roomId: id,
      sendId: id,
      displayName: name,
      isCaller: true,
      mode,
      sessionId: newSessionId(),
    };
    socket.beginCall(call);
    try {
      if (!(await this.dial(call, userId))) return;
      await nav.push(callRoute, call);
      this.load();
    } finally {
      socket.outgoing = undefined;
    }
  });

  /** Asks the server to let the other phone ring. Resolves to whether the call page should still open. */
  private async dial(call: PetVideoCallScreenConfig, userId: Int64): Promise<boolean> {
    const isVideo = call.mode === 'video';
    const isAllowed = isVideo
      ? await CameraUtils.checkAndRequestVideoPermission()
      : await CameraUtils.requestMicrophonePermission();
    // Loads the call page's code first: the other phone shouldn't ring while this one is still loading.
    await nav.prepare(callRoute);
    if (call.isCrossed || !this.entry.isOpen) return false;
    if (!isAllowed) {
      const missing = isVideo ? '相机和麦克风' : '麦克风';
      if (offerSettings(missing)) return false;
      throw new Failure(`请开启${missing}权限`);
    }
    const start = PetManagerApi.startPrivateCall(call.mode, userId);
    try {
      await withTimeout(15_000, start);
    } catch (error) {
      if (PetImSocketService.to.giveWay()) return false;
      withdraw(call);
      // The request may still succeed after the time limit and let the other phone ring.
      start.then(() => withdraw(call)).catch(() => undefined);
      throw error instanceof SignedOut ? error : new Failure('通话发起失败，请稍后重试');
    }
    if (call.isCrossed) return false;
    if (!this.entry.isOpen) withdraw(call);
    return this.entry.isOpen;
  }

  async openGroupSettings() {
    const { id, name, avatar, conversationId } = this.chat.peer;
    const group = { chat_id: id, chat_name: name, avatar, is_group: true, conversationId };
    const change = await nav.push('/pet-manager/group-settings', group);
    if (change?.chatName) this.chat.peer = { ...this.chat.peer, name: change.chatName };
    if (change) this.pet.messages.loadConversations();
    if (change?.removed) this.entry.close();
  }

  /** Swiping leads to the other pictures of the chat. */
  enlarge(message: PetImMessage) {
    const pictures = this.chat.messages.filter(({ type }) => type === 'image');
    showPictures(
      pictures.map(({ localPath }) => localPath),
      pictures.indexOf(message),
    );
  }
}
