// What older web views have, although the types for `tsconfig.phones.json` lack it. The first two come from
// `platform/older_web_views.ts`.
interface AbortSignal {
  readonly reason: unknown;
  throwIfAborted(): void;
}
interface CanvasRenderingContext2D {
  roundRect(x: number, y: number, width: number, height: number, radius: number): void;
}
interface Element {
  /** Only from version 105 on. */
  checkVisibility?(): boolean;
  scrollTo(options: { top: number; behavior: 'instant' }): void;
}
interface GlobalEventHandlers {
  oncancel: ((event: Event) => void) | null;
}
interface HTMLDialogElement {
  showModal(): void;
}
interface HTMLVideoElement {
  requestVideoFrameCallback(callback: (now: number) => void): number;
}
interface MediaTrackConstraints {
  autoGainControl?: boolean;
  noiseSuppression?: boolean;
}
interface Navigator {
  readonly wakeLock: { request(type: 'screen'): Promise<WakeLockSentinel> };
}
interface WakeLockSentinel {
  readonly released: boolean;
  release(): Promise<void>;
}
