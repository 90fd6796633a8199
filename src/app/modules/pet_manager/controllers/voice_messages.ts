import { makeAutoObservable, reaction } from 'mobx';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import { offerSettings } from '@/app/core/widgets/permission_dialog';
import { toast } from '@/app/core/widgets/toast';
import { openPlayer, type Player } from '@/platform/audio_player';
import { clock, wait } from '@/platform/clock';
import { lightImpact } from '@/platform/haptics';
import { keepAwake, keepAwakeDuring } from '@/platform/keep_awake';
import { recordVoice, type VoiceRecording } from '@/platform/voice_recorder';
import type { PetImMessage } from '../data/pet_chat_models';
import { lastSyllable } from '../widgets/hold_to_talk';
import type { PetSpokenAnswers } from './pet_spoken_answers';

type Send = (recording: Blob, seconds: number) => void;

/** In seconds. Limits how long a message keeps the screen on, as its length comes from the sender's phone. */
const longest = 300;

/** Records voice messages while a button is held, and plays the ones of the chat. */
export class VoiceMessages {
  isRecording = false;
  /** The finger has moved so far up that releasing it discards the recording. */
  isCancelling = false;
  seconds = 0;
  /** The message that is being played. */
  playing?: PetImMessage = undefined;
  /** The press that holds the button. An earlier, short one may still be opening the microphone. */
  #held?: object;
  private recording?: VoiceRecording;
  #stopTicking = () => {};
  #player?: Player;
  /** The message that `#player` has loaded: after a pause it continues where it stopped. */
  #loaded?: PetImMessage;

  constructor(
    private readonly speech: PetSpokenAnswers,
    private readonly send: Send,
  ) {
    makeAutoObservable<this, 'recording' | 'send'>(
      this,
      { recording: false, send: false },
      { autoBind: true },
    );
    // A finger that keeps still doesn't count as a touch: the phone would lock itself.
    reaction(() => this.isRecording, keepAwake);
  }

  async press() {
    if (this.#held || this.recording) return;
    const press = {};
    this.#held = press;
    lightImpact();
    this.pause();
    this.speech.stopSpeechOutput();
    if (!(await CameraUtils.requestMicrophonePermission())) {
      this.#held = undefined;
      if (!offerSettings('麦克风')) toast('请开启麦克风权限');
      return;
    }
    // The system's permission dialog ends the press.
    if (this.#held !== press) return;
    let recording: VoiceRecording;
    try {
      recording = await recordVoice();
    } catch {
      this.#held = undefined;
      return toast('录音启动失败');
    }
    if (this.#held !== press) return void recording.stop();
    this.recording = recording;
    this.isRecording = true;
    this.isCancelling = false;
    this.seconds = 0;
    const start = clock.now();
    this.#stopTicking = clock.every(250, () => {
      this.seconds = Math.floor((clock.now() - start) / 1000);
    });
  }

  /** `above`: how far the finger is over the button's upper edge, in units of the design. */
  move(above: number) {
    if (this.isRecording) this.isCancelling = above > 60;
  }

  async release({ isInterrupted = false } = {}) {
    const { recording, seconds, isCancelling } = this;
    if (!recording && this.#held) toast('说话时间太短');
    this.#held = undefined;
    if (!recording) return;
    this.#stopTicking();
    this.recording = undefined;
    this.isRecording = false;
    this.isCancelling = false;
    if (seconds > 0 && !isInterrupted && !isCancelling) await wait(lastSyllable);
    const sound = await recording.stop();
    if (isCancelling) return;
    if (seconds === 0 || sound.size === 0) return toast('说话时间太短');
    this.send(sound, seconds);
  }

  /** Plays a message, or pauses it. */
  async toggle(message: PetImMessage) {
    if (this.playing === message) return this.pause();
    this.pause();
    this.speech.stopSpeechOutput();
    if (!/^(https?|blob|data):/.test(message.localPath)) return toast('语音地址无效');
    if (this.#loaded !== message) {
      this.#loaded = message;
      this.#player = openPlayer(message.localPath, () => {
        if (this.playing === message) this.playing = undefined;
      });
    }
    this.playing = message;
    try {
      await this.#player?.play();
      // Phones lock themselves although a sound is playing, and iPhones then stop it.
      keepAwakeDuring(wait(Math.min(message.durationSec, longest) * 1000));
    } catch {
      // Pausing while the sound is still loading makes `play` reject. That is no failure.
      if (this.playing !== message) return;
      this.playing = undefined;
      this.#loaded = undefined;
      toast('语音播放失败');
    }
  }

  pause() {
    this.#player?.pause();
    this.playing = undefined;
  }

  /** Ends recording and playback. What has been recorded so far is sent. */
  interrupt() {
    this.release({ isInterrupted: true });
    this.pause();
  }

  /** Ends recording and playback when the page closes. The recording isn't sent. */
  close() {
    this.#held = undefined;
    this.#stopTicking();
    this.recording?.stop();
    this.recording = undefined;
    this.isRecording = false;
    this.pause();
  }
}
