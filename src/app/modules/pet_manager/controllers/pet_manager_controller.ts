import { makeAutoObservable, observable, reaction } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import type { StackItem } from '@/app/core/navigation/stack_item';
import { services } from '@/app/core/services';
import type { Json } from '@/app/core/utils/json_value';
import { onTyping } from '@/app/core/utils/on_typing';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { printDebug } from '@/app/data/services/logger_service';
import { TokenService } from '@/app/data/services/token_service';
import { EmotionController } from '@/emotions/providers/emotion_controller';
import { isInForeground, onForegroundChange } from '@/platform/app_lifecycle';
import { onReconnect } from '@/platform/connection';
import { onHeadsetOff } from '@/platform/headset';
import { keepAwake } from '@/platform/keep_awake';
import { mayOtherSoundBeOn } from '@/platform/other_sound';
import { preferences } from '@/platform/preferences';
import type { PetChatSubTab, PetManagerTab, PetTopTab } from '../data/pet_manager_tab';
import { promoSources, readPromo } from '../data/pet_promo_models';
import { callRoute } from '../services/pet_video_call_context';
import { PetWakeWordService } from '../services/pet_wake_word_service';
import { PetAiChat } from './pet_ai_chat';
import { PetAiHistory } from './pet_ai_history';
import { PetContacts } from './pet_contacts';
import { PetConversations } from './pet_conversations';
import { PetSpokenAnswers } from './pet_spoken_answers';
import { PetVoiceQuestions } from './pet_voice_questions';

/** The preference that is 'true' once the resident has finished or skipped the guide to this tab. */
export const guideKey = 'pet_manager_home_guide_completed_v1';

/** Pages with sound of their own. The assistant must not speak over them. */
const withSound = [
  '/album/video',
  '/pet-manager/private-chat',
  '/pet-manager/video-call',
  '/square/camera/video',
  '/square/video/info',
];

const questions = [
  '怎么去除冰箱里的异味',
  '衣服上的霉点怎么洗掉',
  '拖地加什么又亮又干净',
  '下水道反味怎么办',
  '插座老是跳闸是什么原因',
  '长期熬夜怎么补救身体',
  '眼睛干涩、酸胀怎么办',
  '早上起床口苦是什么原因',
  '换季容易感冒如何预防',
  '久坐腰痛用什么坐姿或动作缓解',
];

function twoOf(all: string[]) {
  const first = Math.floor(Math.random() * all.length);
  const second = (first + 1 + Math.floor(Math.random() * (all.length - 1))) % all.length;
  return [all[first], all[second]] as string[];
}

/**
 * The assistant. It is created with its first page and lives until the app ends. Whatever belongs to one resident is in
 * the objects that `begin` creates anew when somebody else signs in.
 */
export class PetManagerController implements PetManagerTab {
  topTab!: PetTopTab;
  chatSubTab!: PetChatSubTab;
  /** The two suggested questions on the assistant's home. */
  guessQuestions!: string[];

  chat!: PetAiChat;
  history!: PetAiHistory;
  voice!: PetVoiceQuestions;
  speech!: PetSpokenAnswers;
  messages!: PetConversations;
  contacts!: PetContacts;
  wake!: PetWakeWordService;

  private wasPromoOffered = false;
  /** The answers of `promoSources`, kept for the next visit: the server makes new speech for each request. */
  #promo?: Promise<unknown[]>;
  private isGuideDone = preferences.get(guideKey) === 'true';

  /** The open pages that show the assistant's home: the main tabs, its own page, or both. */
  private readonly shownOn = observable.set<StackItem | undefined>([], { deep: false });
  private isInForeground = isInForeground();
  /** The resident is in a text field. While the app listens, Android lets the keyboard's voice input hear nothing. */
  private isTyping = false;
  #audioTransition: Promise<void> = Promise.resolve();

  constructor() {
    this.begin();
    makeAutoObservable(this, {}, { autoBind: true });
    this.wake = new PetWakeWordService(this);
    reaction(() => this.isFree, this.offerPromo);
    reaction(() => services.maybe(TokenService)?.token, this.changeResident);
    // Nobody touches the screen meanwhile. If the phone locked itself, it would cut off the answer or the conversation.
    reaction(
      () =>
        this.voice.isRecording ||
        this.speech.isSpeechOutputActive ||
        this.wake.isTalking ||
        this.chat.chatMessages.some(({ isComplete }) => !isComplete),
      keepAwake,
    );
    reaction(
      () => nav.current === callRoute,
      (isCall) => isCall && this.pauseAudio(),
    );
    // An answer may still be spoken on the page that it opened.
    reaction(
      () => withSound.includes(nav.current),
      (hasSound) => hasSound && this.speech.stopSpeechOutput(),
    );
    onHeadsetOff(() => this.speech.stopSpeechOutput());
    onTyping((isTyping) => {
      this.isTyping = isTyping;
    });
    onReconnect(() => TokenService.isSignedIn && this.catchUp());
    onForegroundChange((isInForeground) => {
      // The phone may have broken off the requests, or the answers may be of another day.
      this.#promo = undefined;
      this.isInForeground = isInForeground;
      if (!isInForeground) return this.pauseAudio();
      if (this.shownOn.size > 0) this.refreshLocation();
      if (TokenService.isSignedIn) this.catchUp();
    });
  }

  /** The user id that the assistant's sockets send: the beginning of the encoded token. */
  get userId(): string {
    const token = services.maybe(TokenService)?.token;
    if (!token) return 'anonymous';
    const bytes = String.fromCharCode(...new TextEncoder().encode(token));
    return btoa(bytes).replaceAll('+', '-').replaceAll('/', '_').slice(0, 12);
  }

  /** Whether the top page shows the assistant's home. A dialog or sheet may lie over it. */
  get isInView(): boolean {
    return this.shownOn.has(nav.page);
  }

  /** Whether the assistant may listen for its wake word. */
  get mayListen(): boolean {
    return this.isInView && this.isInForeground && this.isGuideDone && !this.isTyping;
  }

  /** Whether 小屿 is visible, with no dialog or sheet over it and no hands-free conversation. */
  private get isFree(): boolean {
    const isShown = this.mayListen && this.topTab === 'assistant';
    return isShown && nav.top === nav.page && !this.wake.isTalking;
  }

  /**
   * Whether an answer may be read aloud when it arrives: not in the background, in other parts of the app, or over a
   * call, a chat between residents or a video.
   */
  get mayBeHeard(): boolean {
    const isHere = this.shownOn.size > 0 || nav.current.startsWith('/pet-manager');
    return isHere && this.isInForeground && !withSound.includes(nav.current);
  }

  switchTopTab(tab: PetTopTab) {
    this.topTab = tab;
  }

  switchChatSubTab(tab: PetChatSubTab) {
    this.chatSubTab = tab;
  }

  loadConversations() {
    return this.messages.loadConversations();
  }

  async catchUp() {
    await Promise.all([this.messages.catchUp(), this.contacts.getFriendRequestCount()]);
  }

  applySocketConversationUpdate(frame: Json) {
    this.messages.applySocketConversationUpdate(frame);
  }

  /** Opens the chat with the assistant. `presetQuestion` is asked at once. */
  openAssistant(presetQuestion?: string) {
    nav.push('/pet-manager/chat', { preset_question: presetQuestion, session_id: 'default_user' });
  }

  /** Switches to another conversation, by default a new one. Unsent text and the attachment move there. */
  changeChat(chat = new PetAiChat(this)): PetAiChat {
    if (chat === this.chat) return chat;
    const { inputText, attachment } = this.chat;
    this.chat.close();
    chat.setInput(inputText);
    chat.attach(attachment);
    this.chat = chat;
    return chat;
  }

  /** The guide's last view has been closed. */
  finishGuide() {
    this.isGuideDone = true;
  }

  show(page: Entry) {
    this.shownOn.add(page);
    this.refreshLocation();
  }

  /** The resident has left the tab: nothing of the assistant may be heard or recorded any more. */
  hide(page: Entry) {
    this.shownOn.delete(page);
    this.pauseAudio();
  }

  /** Completes when the assistant has let go of microphone and loudspeaker. */
  waitForAudioTransition(): Promise<void> {
    return this.#audioTransition;
  }

  /** Updates the location that the header shows. */
  private refreshLocation() {
    services.maybe(AppLocationService)?.ensureLocation();
  }

  private pauseAudio() {
    this.#audioTransition = this.#audioTransition
      .then(() => this.voice.cancelVoiceRecord())
      .then(() => this.speech.stopSpeechOutput())
      .catch((error) => printDebug(`宠物管家音频状态切换失败 ==== ${error}`));
  }

  /** Shows the recommendations, if there are any, once after each sign-in. */
  private async offerPromo() {
    if (!this.isFree || this.wasPromoOffered || !TokenService.isSignedIn) return;
    const { userId } = TokenService;
    this.#promo ??= Promise.all(promoSources.map((ask) => ask()));
    const answers = await this.#promo;
    if (userId !== TokenService.userId) return;
    const promo = readPromo(answers);
    if (!promo.products.some(Boolean) && promo.posts.length === 0) {
      this.#promo = undefined;
      // Only asks again if the server couldn't be reached.
      if (!answers.includes(undefined)) this.wasPromoOffered = true;
      return;
    }
    const [{ showHomePromo }, isMuted] = await Promise.all([
      import('../widgets/home_promo'),
      mayOtherSoundBeOn(),
    ]);
    // Checked again: the resident may have left the tab or signed out while this was loading.
    if (!this.isFree || this.wasPromoOffered || userId !== TokenService.userId) return;
    this.wasPromoOffered = true;
    this.#promo = undefined;
    // Ends the speech when the resident opens a page from the recommendations.
    const stopWatching = reaction(() => nav.page, this.speech.stopSpeechOutput);
    await showHomePromo(answers, this.speech, isMuted);
    stopWatching();
  }

  private changeResident() {
    this.chat.close();
    this.voice.cancelVoiceRecord();
    this.speech.stopSpeechOutput();
    this.wake.close();
    this.begin();
    this.wake = new PetWakeWordService(this);
  }

  private begin() {
    this.wasPromoOffered = false;
    this.#promo = undefined;
    this.topTab = 'assistant';
    this.chatSubTab = 'contacts';
    this.guessQuestions = twoOf(questions);
    this.chat = new PetAiChat(this);
    this.history = new PetAiHistory();
    this.voice = new PetVoiceQuestions(this);
    this.speech = new PetSpokenAnswers(this);
    this.messages = new PetConversations();
    this.contacts = new PetContacts();
    services.maybe(EmotionController)?.reset();
  }
}
