import { makeAutoObservable } from 'mobx';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import { fileAddress } from '@/app/core/utils/file_address';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { offerSettings } from '@/app/core/widgets/permission_dialog';
import { toast } from '@/app/core/widgets/toast';
import { wait, withTimeout } from '@/platform/clock';
import { microphone, type Recording } from '@/platform/microphone';
import { type PetAiStreamResult, PetChatMessage, waitingText } from '../data/pet_assistant_models';
import { PetVoiceStreamClient } from '../services/pet_voice_stream_client';
import { lastSyllable } from '../widgets/hold_to_talk';
import { interruptedText, type PetAiChat } from './pet_ai_chat';
import type { PetManagerController } from './pet_manager_controller';
import { amplitudeOf, SpeechGate } from './speech_gate';

/** A recording with fewer frames (of 100 ms) counts as an accidental tap. Dictated words can be as short as "女". */
const fewestFrames = { question: 4, dictation: 2 };

interface Options {
  /** Dictation: the text goes here and no question is asked. */
  onText?: (text: string) => void;
  /** No button is held, so the recording ends by itself when the resident stops speaking. */
  isHandsFree?: boolean;
}

/** One recording and the answer to it. A later one ends it only while it is still being spoken. */
interface Utterance extends Options {
  /** Created once the conversation is open. */
  client?: PetVoiceStreamClient;
  /** The frames recorded before `client` existed. */
  early: Uint8Array<ArrayBuffer>[];
  isSpoken: boolean;
  isOver: boolean;
  chat: PetAiChat;
  /** Ends a hands-free recording. */
  gate?: SpeechGate;
  recording?: Recording;
  frames: number;
  heard: string;
  /** The attached picture that the question is about. */
  picture?: File;
  question?: PetChatMessage;
  answer?: PetChatMessage;
  end: () => void;
  ended: Promise<void>;
}

/** Spoken questions. Calls to start, stop and cancel are queued and run one after another. */
export class PetVoiceQuestions {
  isRecording = false;
  /** How loud the resident speaks right now, from 0 to 1. */
  level = 0;

  /** Callbacks for `PetWakeWordService`, like the next three. This one: a question has ended without an answer. */
  onWakeVoiceSessionSettled?: () => void = undefined;
  /** Called for every frame once the resident has begun to speak, until something has been understood. */
  onWakeSpeech?: () => void = undefined;
  onWakeUserSpeechDetected?: () => void = undefined;
  onWakeAnswerPlaybackCompleted?: () => void = undefined;

  private utterance?: Utterance = undefined;
  #operations: Promise<unknown> = Promise.resolve();

  constructor(private readonly pet: PetManagerController) {
    makeAutoObservable<this, 'utterance'>(this, { utterance: false }, { autoBind: true });
  }

  startVoiceRecord() {
    return this.enqueue(() => this.start({}));
  }

  stopVoiceRecord() {
    return this.enqueue(() => this.stop());
  }

  startWakeVoiceRecord() {
    return this.enqueue(() => this.start({ isHandsFree: true }));
  }

  cancelVoiceRecord({ notifySettled = false } = {}) {
    return this.enqueue(() => this.cancel(notifySettled));
  }

  startVoiceInput(onText: (text: string) => void) {
    return this.enqueue(() => this.start({ onText }));
  }

  /** Completes when the last words have been understood, after 5 s at the latest. */
  stopVoiceInput() {
    return this.enqueue(async () => {
      const { utterance } = this;
      if (!utterance?.onText) return;
      await this.stop();
      await withTimeout(5000, utterance.ended).catch(() => undefined);
    });
  }

  private enqueue(operation: () => Promise<void>): Promise<void> {
    const done = this.#operations.then(operation);
    this.#operations = done.catch(() => undefined);
    return done;
  }

  private async start(options: Options) {
    if (this.isRecording) return;
    if (!(await CameraUtils.requestMicrophonePermission())) {
      offerSettings('麦克风');
      return msgSnackbar('需要麦克风权限');
    }
    this.pet.speech.stopSpeechOutput();
    // A question that was spoken to its end still gets its answer.
    if (!this.utterance?.isSpoken) await this.cancel();
    const utterance = this.listen(options);
    try {
      const onFrame = (frame: Uint8Array<ArrayBuffer>) => this.takeFrame(utterance, frame);
      utterance.recording = await microphone.open(onFrame, options);
      // The server may have refused while the microphone was still opening.
      if (this.utterance === utterance) {
        this.pet.speech.stopSpeechOutput();
        this.isRecording = true;
      } else await utterance.recording.stop();
    } catch {
      await this.cancel();
      msgSnackbar('麦克风初始化失败，请检查系统麦克风权限或使用真机重试');
    }
  }

  private listen(options: Options): Utterance {
    let end = () => {};
    const ended = new Promise<void>((resolve) => {
      end = resolve;
    });
    const utterance: Utterance = {
      ...options,
      chat: this.pet.chat,
      gate: options.isHandsFree ? new SpeechGate() : undefined,
      early: [],
      frames: 0,
      isSpoken: false,
      isOver: false,
      heard: '',
      end,
      ended,
    };
    this.utterance = utterance;
    this.connect(utterance);
    return utterance;
  }

  /** Sends the recording as soon as the chat is open. The resident can speak before that: `early` keeps the frames. */
  private async connect(utterance: Utterance) {
    const { chat, early } = utterance;
    const isReady = await chat.isReady();
    if (utterance.isOver) return;
    if (!isReady) return this.fail(utterance, chat.failure || '连接失败');
    const client = new PetVoiceStreamClient({
      sessionId: chat.conversationId,
      conversationId: chat.conversationId,
      userId: this.pet.userId,
      onRecognizedText: (text) => this.hear(utterance, text),
      onDone: (result) => this.complete(utterance, result),
      onError: (reason) => this.fail(utterance, reason),
    });
    utterance.client = client;
    client.connect();
    for (const frame of early.splice(0)) client.sendPcm(frame);
    if (utterance.isSpoken) client.finish();
  }

  private takeFrame(utterance: Utterance, frame: Uint8Array<ArrayBuffer>) {
    const amplitude = amplitudeOf(frame);
    this.level = Math.max(0, 1 + amplitude / 80);
    utterance.frames++;
    if (utterance.client) utterance.client.sendPcm(frame);
    else utterance.early.push(frame);
    const verdict = utterance.gate?.judge(amplitude);
    if (utterance.gate?.hasHeardSpeech && !utterance.heard) this.onWakeSpeech?.();
    if (verdict === 'stop') this.stopVoiceRecord();
    if (verdict === 'cancel') this.cancelVoiceRecord({ notifySettled: true });
  }

  private async stop() {
    const { utterance } = this;
    if (!this.isRecording || !utterance) return;
    const { gate, onText, frames, chat } = utterance;
    if (gate && !gate.hasHeardSpeech) return this.cancel(true);
    if (!gate && frames < fewestFrames[onText ? 'dictation' : 'question']) {
      toast('说话时间太短，请按住说话');
      return this.cancel();
    }
    // Hands-free, the resident may not see that a picture is attached, so it stays for the next question.
    if (!gate && !onText) utterance.picture = chat.detachPicture();
    if (!onText) this.showBubbles(utterance);
    if (!gate) await wait(lastSyllable);
    await this.closeMicrophone(utterance);
    utterance.isSpoken = true;
    utterance.client?.finish();
    this.askAboutPicture(utterance);
  }

  private async cancel(notifySettled = false) {
    const { utterance } = this;
    if (!utterance) return;
    utterance.client?.cancel();
    const { answer, chat, heard, picture } = utterance;
    if (picture) chat.attach(picture);
    if (answer && heard) answer.fail(interruptedText);
    else this.removeBubbles(utterance);
    this.settle(utterance);
    await this.closeMicrophone(utterance);
    if (notifySettled) this.onWakeVoiceSessionSettled?.();
  }

  private hear(utterance: Utterance, text: string) {
    if (utterance.onText) return utterance.onText(text);
    // The server may repeat what it has understood, also while the resident is silent.
    if (text !== utterance.heard) utterance.gate?.hearWords();
    utterance.heard = text;
    if (utterance.question) utterance.question.text = text;
    this.onWakeUserSpeechDetected?.();
    this.askAboutPicture(utterance);
  }

  /**
   * The voice socket takes no pictures. Once the words are recognised, they are sent with the picture like a typed
   * question.
   */
  private askAboutPicture(utterance: Utterance) {
    const { picture, heard, isSpoken, isOver, chat } = utterance;
    if (!picture || !heard || !isSpoken || isOver) return;
    utterance.client?.cancel();
    this.removeBubbles(utterance);
    this.settle(utterance);
    chat.askAbout(picture, heard);
  }

  /** The answer may come while the resident still speaks; then it ends the recording. */
  private async complete(utterance: Utterance, result: PetAiStreamResult) {
    this.settle(utterance);
    const closed = this.closeMicrophone(utterance);
    if (utterance.onText) return;
    const { answer } = this.showBubbles(utterance);
    const { messageId, audio, cards } = result;
    if (result.answer)
      Object.assign(answer, { text: result.answer, messageId, audio, cards, isComplete: true });
    else answer.fail('抱歉，语音识别失败，请重试');
    await closed;
    if (utterance.chat === this.pet.chat) await this.pet.speech.playAiResponse(result);
    this.onWakeAnswerPlaybackCompleted?.();
  }

  private fail(utterance: Utterance, reason: string) {
    this.settle(utterance);
    this.closeMicrophone(utterance);
    if (utterance.onText) return;
    const { question, answer } = this.showBubbles(utterance);
    if (!utterance.heard) utterance.chat.chatMessages.remove(question);
    if (utterance.picture) utterance.chat.attach(utterance.picture);
    answer.fail(reason);
    this.onWakeVoiceSessionSettled?.();
  }

  private showBubbles(utterance: Utterance) {
    const question =
      utterance.question ??
      new PetChatMessage('user', utterance.heard || waitingText, {
        file: utterance.picture,
        imagePath: utterance.picture && fileAddress(utterance.picture),
      });
    if (!utterance.question) utterance.chat.chatMessages.push(question);
    const answer = utterance.answer ?? utterance.chat.addWaitingAnswer();
    return Object.assign(utterance, { question, answer });
  }

  private removeBubbles({ question, answer, chat }: Utterance) {
    if (question) chat.chatMessages.remove(question);
    if (answer) chat.chatMessages.remove(answer);
  }

  private settle(utterance: Utterance) {
    if (this.utterance === utterance) this.utterance = undefined;
    utterance.isOver = true;
    utterance.end();
  }

  private async closeMicrophone(utterance: Utterance) {
    const { recording } = utterance;
    utterance.recording = undefined;
    if (!recording) return;
    this.isRecording = false;
    this.level = 0;
    await recording.stop().catch(() => undefined);
  }
}
