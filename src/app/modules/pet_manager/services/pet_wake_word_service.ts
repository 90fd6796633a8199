import { makeAutoObservable, reaction } from 'mobx';
import { failureText } from '@/app/core/utils/failure';
import { clock, wait } from '@/platform/clock';
import { isOtherSoundOn } from '@/platform/other_sound';
import { WakeWordFailure, wakePhrase, wakeWord } from '@/platform/wake_word';
import { fallbackConversationId } from '../controllers/pet_ai_chat';
import type { PetManagerController } from '../controllers/pet_manager_controller';

const listeningText = `正在监听“${wakePhrase}”`;
/** Milliseconds before each attempt to listen: another app may still hold the microphone. */
const attempts = [0, 300, 800, 1600];
/** In milliseconds: a hands-free conversation ends when nothing has been understood for so long. */
const patience = 10_000;
/** In milliseconds. Otherwise, a television could keep a hands-free conversation going all night, and the screen on. */
const longest = 10 * 60_000;

/** The hands-free conversation: after the wake word, 小屿 greets, listens and answers until the resident stays silent. */
export class PetWakeWordService {
  status = wakeWord.isSupplied ? '等待初始化' : '语音唤醒尚未开启';
  /** Whether it is listening for the wake word. */
  isListening = false;
  /** A hands-free conversation is going on. */
  isTalking = false;
  /** From the wake word to the end of the greeting. */
  private isGreeting = false;
  private wasListening = false;
  /** Counts up with each change of state. Asynchronous steps that began under an earlier number stop. */
  #turn = 0;
  #cancelPatience = () => {};
  #wokenAt = 0;
  /** When the phone last cut the microphone off and listening began again. */
  #lostAt = 0;
  readonly #ends: (() => void)[];

  constructor(private readonly pet: PetManagerController) {
    makeAutoObservable(this, {}, { autoBind: true });
    const { voice, speech } = pet;
    voice.onWakeSpeech = () => this.isTalking && this.expect();
    voice.onWakeUserSpeechDetected = this.hear;
    voice.onWakeAnswerPlaybackCompleted = this.goOn;
    voice.onWakeVoiceSessionSettled = this.settle;
    this.#ends = [
      reaction(
        () => pet.mayListen,
        (may) => (may ? this.listen() : this.rest()),
        { fireImmediately: true },
      ),
      reaction(
        () => speech.isSpeechOutputActive && !voice.isRecording,
        (isAnswering) => isAnswering && this.answer(),
      ),
    ];
  }

  close() {
    for (const end of this.#ends) end();
    this.rest();
  }

  /** Starts listening for the wake word, in several attempts. */
  private async listen() {
    if (this.isTalking || this.isListening) return;
    const turn = ++this.#turn;
    const isStale = () => turn !== this.#turn;
    if (!wakeWord.isSupplied) return;
    // The microphone would end the resident's music, and Android would switch a phone call to the loudspeaker.
    while (await isOtherSoundOn()) {
      if (isStale()) return;
      this.status = '语音唤醒已暂停';
      await wait(5000);
    }
    for (const [i, delay] of attempts.entries()) {
      await wait(delay);
      if (isStale()) return;
      const progress = i > 0 ? `（${i + 1}/${attempts.length}）` : '';
      this.status = this.wasListening || i > 0 ? `正在恢复语音唤醒${progress}` : '正在初始化语音唤醒';
      try {
        await wakeWord.listen(this.wake, this.lose);
        if (isStale()) return;
        this.status = listeningText;
        this.isListening = true;
        this.wasListening = true;
        return;
      } catch (error) {
        if (isStale()) return;
        this.status =
          error instanceof WakeWordFailure ? failureText(error) || '语音唤醒不可用' : '语音唤醒恢复失败';
        if (error instanceof WakeWordFailure && error.isFinal) return;
      }
    }
  }

  /**
   * Listening has ended by itself. It begins again if the phone has only cut the microphone off, otherwise when the
   * resident comes back to the assistant. Not twice within a minute: while another app needs the microphone, an iPhone
   * may cut off each recording after a few seconds.
   */
  private async lose({ message, isFinal }: WakeWordFailure) {
    const turn = ++this.#turn;
    this.isListening = false;
    this.status = message;
    if (isFinal || clock.now() - this.#lostAt < 60_000) return;
    this.#lostAt = clock.now();
    // The phone may still be changing to its other microphone.
    await wait(1000);
    if (turn === this.#turn) this.listen();
  }

  /** Stops listening and talking when the assistant no longer may. An answer may have opened another page. */
  private rest() {
    this.#turn++;
    this.#cancelPatience();
    if (this.isTalking) this.pet.voice.cancelVoiceRecord();
    // An answer is spoken to its end.
    if (this.isTalking && this.isGreeting) this.pet.speech.stopSpeechOutput();
    this.isTalking = false;
    // Also when `isListening` is still false, because the start may be under way.
    wakeWord.stop();
    if (!this.isListening) return;
    this.isListening = false;
    this.status = '语音唤醒已暂停';
  }

  private async wake() {
    if (this.isTalking || !this.pet.mayListen) return;
    const turn = ++this.#turn;
    const isStale = () => turn !== this.#turn;
    this.isTalking = true;
    this.#wokenAt = clock.now();
    this.isGreeting = true;
    this.isListening = false;
    this.status = '已唤醒，正在聆听问题';
    const { pet } = this;
    const chat = pet.changeChat();
    await chat.initializeAiChat(true, '');
    if (chat.hasFailed || chat.conversationId === fallbackConversationId)
      await chat.initializeAiChat(false, '');
    if (isStale()) return;
    if (chat.hasFailed) return this.giveUp('会话创建失败，请稍后重试');
    pet.speech.stopSpeechOutput();
    await pet.speech.speakText('你好主人有什么需要帮助的');
    this.isGreeting = false;
    if (isStale()) return;
    this.status = '已唤醒，准备聆听你的问题';
    // The last of the greeting must not be taken for the question.
    await wait(400);
    if (isStale()) return;
    this.status = '已唤醒，请直接说出你的问题';
    await pet.voice.startWakeVoiceRecord();
    if (isStale()) return;
    if (pet.voice.isRecording) this.expect();
    else this.giveUp('麦克风启动失败，请重试');
  }

  private async giveUp(reason: string) {
    this.status = reason;
    const turn = this.#turn;
    // Long enough to be read.
    await wait(2000);
    if (turn === this.#turn) this.settle();
  }

  private expect() {
    this.#cancelPatience();
    this.#cancelPatience = clock.after(patience, this.end);
  }

  private async end() {
    const turn = this.#turn;
    await this.pet.voice.cancelVoiceRecord();
    this.pet.speech.stopSpeechOutput();
    await wait(350);
    if (turn === this.#turn) this.settle();
  }

  private hear() {
    if (!this.isTalking) return;
    this.#cancelPatience();
    this.status = '已听到，正在处理你的问题';
  }

  private answer() {
    if (!this.isTalking || this.isGreeting) return;
    this.#cancelPatience();
    this.status = '可直接打断或继续提问';
  }

  private goOn() {
    // The greeting also ends an earlier answer that was still being spoken.
    if (!this.isTalking || this.isGreeting) return;
    if (clock.now() - this.#wokenAt >= longest) return this.end();
    this.status = '请继续说出你的问题';
    if (!this.pet.voice.isRecording) this.pet.voice.startWakeVoiceRecord();
    this.expect();
  }

  /** Ends the conversation and listens for the wake word again. */
  private settle() {
    if (!this.isTalking) return;
    this.#cancelPatience();
    this.isTalking = false;
    if (this.pet.mayListen) this.listen();
  }
}
