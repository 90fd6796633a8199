import { makeAutoObservable, observable, observableRef, when } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import { Failure, noticeText } from '@/app/core/utils/failure';
import { type Int64, parseInt64 } from '@/app/core/utils/json_value';
import { once } from '@/app/core/utils/once';
import { watchResident } from '@/app/core/utils/same_resident';
import { offerSettings } from '@/app/core/widgets/permission_dialog';
import { toast } from '@/app/core/widgets/toast';
import { isInForeground, onForegroundChange, untilForeground } from '@/platform/app_lifecycle';
import { clock, wait, withTimeout } from '@/platform/clock';
import { onReconnect } from '@/platform/connection';
import { keepAwake } from '@/platform/keep_awake';
import { CameraFailure } from '@/platform/live_camera';
import { systemName } from '@/platform/native';
import { ring } from '@/platform/ringtone';
import { PetManagerApi } from '../data/pet_manager_api';
import {
  PetImVideoCallSignaling,
  type PetVideoCallSignalingCallbacks,
} from '../services/pet_im_video_call_signaling';
import {
  type PetCallConnectionState,
  PetVideoCallClient,
  type PetVideoCallListener,
} from '../services/pet_video_call_client';
import type { PetVideoCallScreenConfig } from '../services/pet_video_call_context';

interface Ending {
  /** Tells the server how the call has ended. */
  notice: (userId: Int64) => Promise<unknown>;
  /** What the other phone gets. */
  signal?: 'reject' | 'leave';
}

/** How this phone can end a call. */
const endings = {
  rejected: { notice: PetManagerApi.rejectPrivateCall, signal: 'reject' },
  cancelled: { notice: PetManagerApi.cancelPrivateCall, signal: 'leave' },
  failed: { notice: PetManagerApi.failPrivateCall, signal: 'leave' },
  hungUp: { notice: PetManagerApi.hangupPrivateCall, signal: 'leave' },
  /** Nobody has answered on this phone. The caller gets no signal: the resident may have answered on another phone. */
  missed: { notice: PetManagerApi.failPrivateCall },
} satisfies Record<string, Ending>;

const texts: Record<PetCallConnectionState, string> = {
  new: '等待中',
  connecting: '连接中...',
  connected: '已接通',
  disconnected: '已断开',
  failed: '连接失败，正在重试...',
  closed: '已结束',
};

const noLens = {
  refused: '缺少相机或麦克风权限',
  missing: '没有找到相机或麦克风',
  busy: '相机或麦克风正被占用',
};

/** The reason for the resident. The browser's own error messages are in English, so they aren't shown. */
function reasonOf(error: unknown): string {
  if (error instanceof CameraFailure) return noLens[error.reason];
  return error instanceof Failure ? noticeText(error) : '请重试';
}

/** Milliseconds for picking up, and again for connecting. */
const longestRing = 45_000;

/** One call, from its first ring to its end. */
export class PetVideoCallController
  implements Controller, PetVideoCallSignalingCallbacks, PetVideoCallListener
{
  readonly config: PetVideoCallScreenConfig;
  statusText = '连接中...';
  localStream?: MediaStream = undefined;
  remoteStream?: MediaStream = undefined;
  /** True on the called phone until the call is answered or over. */
  isIncoming: boolean;

  private readonly signaling: PetImVideoCallSignaling;
  private readonly client: PetVideoCallClient;
  private readonly switchedOff: Set<string>;
  private hasAccepted = false;
  private hasOffered = false;
  private wasConnected = false;
  isOver = false;
  /** An offer that arrived before the resident accepted the call; it is answered afterwards. */
  #waitingOffer?: RTCSessionDescriptionInit;
  /** Offers and answers wait for the camera, and for each other. */
  #steps: Promise<void> = Promise.resolve();
  #cancelRing = () => {};
  #silence = () => {};
  #stopWatching = () => {};
  #cancelLoss?: () => void;

  constructor(private readonly entry: Entry<'/pet-manager/video-call'>) {
    this.config = entry.args;
    const { isCaller, mode } = this.config;
    this.isIncoming = !isCaller;
    this.switchedOff = this.config.switchedOff ??= observable.set<string>();
    makeAutoObservable(
      this,
      { config: false, localStream: observableRef, remoteStream: observableRef },
      { autoBind: true },
    );
    this.signaling = new PetImVideoCallSignaling(this.config, this);
    this.client = new PetVideoCallClient(mode, isCaller, this.signaling, this, this.switchedOff);
  }

  get isVideoCall(): boolean {
    return this.config.mode === 'video';
  }

  get micEnabled(): boolean {
    return !this.switchedOff.has('audio');
  }

  get cameraEnabled(): boolean {
    return !this.switchedOff.has('video');
  }

  onInit() {
    const { isCaller, isAnswered } = this.config;
    this.entry.staysOnTop = true;
    this.entry.onBack = () => {
      this.hangup();
      return false;
    };
    this.statusText = isCaller ? '呼叫中...' : '来电中';
    if (isCaller) this.startTimeLimit('无人接听', endings.cancelled);
    else this.startTimeLimit('未接来电', endings.missed);
    if (!isCaller && !isAnswered)
      this.#silence = ring({ title: this.config.displayName, text: this.statusText });
    keepAwake(true);
    this.#stopWatching = onForegroundChange(this.regainCamera);
    this.signaling.start();
    this.#steps = this.open();
    if (isAnswered) this.acceptIncomingCall();
  }

  private async open() {
    const { isCaller } = this.config;
    try {
      if (isCaller) await this.signaling.send('invite');
      // Android opens no camera while the phone is locked. The call rings all the same.
      await untilForeground();
      if (this.isOver) return;
      // While the microphone is open, Androids ring at the volume of calls, or only beep.
      const answer = this.isIncoming && systemName() === 'Android' ? when(() => !this.isIncoming) : undefined;
      if (await this.mayFilm()) return await this.client.initialize(answer);
      // The question opens below this page, and is seen once that has closed.
      const question = offerSettings(this.isVideoCall ? '相机和麦克风' : '麦克风');
      this.finish(noLens.refused, isCaller ? endings.failed : this.ending, { isNews: !question });
    } catch (error) {
      const reason = reasonOf(error);
      this.fail(error instanceof CameraFailure ? reason : `音视频初始化失败: ${reason}`);
    }
  }

  /**
   * Ends a call that is still on when something else closes its page, such as a sign-out or the other resident's call.
   */
  onClose() {
    const goesOn = this.config.isCrossed && !this.isOver;
    this.finish('已结束', goesOn ? undefined : this.ending);
    if (goesOn) this.signaling.send('leave').catch(() => undefined);
  }

  acceptIncomingCall = once(async () => {
    if (this.isOver || this.hasAccepted) return;
    this.hasAccepted = true;
    this.#silence();
    this.isIncoming = false;
    this.statusText = '连接中...';
    this.startTimeLimit('连接失败');
    this.tellServer(PetManagerApi.acceptPrivateCall);
    try {
      await this.signaling.sendAccept();
      if (this.#waitingOffer) this.onRemoteSessionDescription(this.#waitingOffer);
    } catch (error) {
      this.fail(noticeText(error));
    }
  });

  rejectIncomingCall() {
    this.finish('已拒绝', endings.rejected);
  }

  hangup() {
    this.finish('已挂断', this.ending);
  }

  toggleMic() {
    this.toggle('audio');
  }

  toggleCamera() {
    this.toggle('video');
  }

  private toggle(kind: string) {
    if (!this.switchedOff.delete(kind)) this.switchedOff.add(kind);
    this.client.applySwitchedOff();
  }

  switchCamera = once((to?: 'other' | 'same') => this.client.switchCamera(to));

  /**
   * Opens the camera again if another app has used it while the resident was away. iPhones do that by themselves. The
   * browser needs up to a second to notice whether there is a picture.
   */
  private async regainCamera() {
    await wait(2000);
    if (systemName() === 'Android' && isInForeground() && this.client.hasLostCamera)
      this.switchCamera('same');
  }

  /**
   * After a phone call, an alarm or Siri, an iPhone's microphone can be silent although it seems to be on, and the other
   * resident's sound can stay paused.
   */
  private regainSound = once(async () => {
    await untilForeground();
    // Straight afterwards, the phone may refuse the microphone.
    await wait(1000);
    await this.client.renewMicrophone().catch((error) => toast(reasonOf(error)));
    // A new object: the page plays it again.
    if (this.remoteStream) this.onRemoteStream(new MediaStream(this.remoteStream.getTracks()));
  });

  onLocalStream(stream: MediaStream) {
    // A new object: the page has to notice that the lens has changed.
    this.localStream = new MediaStream(stream.getTracks());
    if (systemName() !== 'iOS') return;
    for (const track of stream.getAudioTracks()) track.onunmute = track.onended = this.regainSound;
  }

  onRemoteStream(stream: MediaStream) {
    this.remoteStream = stream;
  }

  onConnectionStateChanged(state: PetCallConnectionState) {
    if (this.isOver) return;
    this.statusText = texts[state];
    this.signaling.isConnected = state === 'connected';
    if (state === 'connected') this.noteConnected();
    else if (state === 'closed') this.endLost();
    else if (state === 'disconnected') this.awaitReconnection(15_000);
    else if (state === 'failed') this.awaitReconnection(20_000);
    // The connection is being made again. A time limit that already runs goes on.
    else if (this.wasConnected && !this.#cancelLoss) this.awaitReconnection(20_000);
  }

  private noteConnected() {
    this.wasConnected = true;
    this.#cancelRing();
    this.#cancelLoss?.();
    this.#cancelLoss = undefined;
  }

  private awaitReconnection(limit: number) {
    this.#cancelLoss?.();
    this.#cancelLoss = clock.after(limit, this.endLost);
  }

  /** Ends the call because the phones have lost each other. */
  private endLost() {
    this.finish('已结束', this.wasConnected ? endings.hungUp : endings.failed);
  }

  onRemoteAccepted() {
    if (!this.config.isCaller || this.hasOffered || this.isOver) return;
    this.hasOffered = true;
    this.statusText = '连接中...';
    this.startTimeLimit('连接失败');
    this.next(() => this.client.createOffer());
  }

  onRemoteRejected() {
    // Once one phone has accepted, a rejection comes from another phone of the same person and is ignored.
    if (!this.hasOffered) this.finish('已拒绝');
  }

  onAnsweredElsewhere(action: 'accept' | 'reject') {
    const text = action === 'accept' ? '已在另一部手机上接听' : '已在另一部手机上拒绝';
    if (!this.hasAccepted) this.finish(text, undefined, { isNews: true });
  }

  onRemoteHangup() {
    this.finish('已挂断');
  }

  onRemoteSessionDescription(description: RTCSessionDescriptionInit) {
    if (description.type === 'offer' && !this.hasAccepted) {
      this.#waitingOffer = description;
      return;
    }
    this.next(() => this.client.onRemoteSessionReceived(description));
  }

  onRemoteIceCandidate(candidate: RTCIceCandidateInit) {
    this.client.onRemoteIceCandidateReceived(candidate);
  }

  private next(step: () => Promise<void>) {
    this.#steps = this.#steps.then(step).catch((error) => {
      // Once connected, the call survives a failed step, such as a description that arrives too late.
      if (!this.wasConnected) this.fail(`连接失败: ${reasonOf(error)}`);
    });
  }

  /** How the call ends if the resident leaves it now. */
  private get ending(): Ending {
    if (this.wasConnected) return endings.hungUp;
    if (this.config.isCaller) return endings.cancelled;
    return this.hasAccepted ? endings.failed : endings.rejected;
  }

  private async mayFilm(): Promise<boolean> {
    if (this.isVideoCall) return CameraUtils.checkAndRequestVideoPermission();
    return CameraUtils.requestMicrophonePermission();
  }

  /** Starts the time limit for being answered or connected. When it runs out, the call fails with `reason`. */
  private startTimeLimit(reason: string, ending?: Ending) {
    this.#cancelRing();
    this.#cancelRing = clock.after(longestRing, () => this.fail(reason, ending));
  }

  private fail(reason: string, ending: Ending = endings.failed) {
    this.finish(reason, ending, { isNews: true });
  }

  private tellServer(notice: Ending['notice']) {
    const userId = parseInt64(this.config.sendId) ?? 0;
    if (userId > 0) withTimeout(8000, notice(userId)).catch(() => undefined);
  }

  /** Without a network this fails and the other phone rings on, so it is sent again when the connection is back. */
  private tellOther(signal: 'reject' | 'leave') {
    const send = () => (signal === 'reject' ? this.signaling.sendReject() : this.signaling.send('leave'));
    const hasLeft = watchResident();
    send().catch(() => {
      const stop = onReconnect(() => {
        stop();
        if (!hasLeft()) send().catch(() => undefined);
      });
      clock.after(45_000, stop);
    });
  }

  /**
   * Ends the call and closes its page. Leave out `ending` if the server and the other phone know already. With `isNews`,
   * `text` is also shown as a toast after the page has closed.
   */
  private finish(text: string, ending?: Ending, { isNews = false } = {}) {
    if (this.isOver) return;
    this.isOver = true;
    this.config.isOver = true;
    this.#silence();
    this.#stopWatching();
    keepAwake(false);
    this.isIncoming = false;
    this.statusText = text;
    this.#cancelRing();
    this.#cancelLoss?.();
    this.client.release();
    this.signaling.stop();
    if (ending) this.tellServer(ending.notice);
    if (ending?.signal) this.tellOther(ending.signal);
    const close = () => {
      this.entry.close();
      if (isNews) toast(text);
    };
    // In the background, timers run up to 20 seconds late, and the next call only rings once this page has closed.
    if (isInForeground()) clock.after(500, close);
    else close();
  }
}
