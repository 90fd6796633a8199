/**
 * Adds functions that Android's web views from 88 to 109 lack. Only these load it, before the app starts: see `main.tsx`.
 * Workers don't have them. `tsconfig.phones.json` lists the same, so that `npm test` reports whatever else is missing.
 */
import 'core-js/proposals/accessible-object-hasownproperty.js';
import 'core-js/proposals/array-find-from-last.js';
import 'core-js/proposals/change-array-by-copy-stage-4.js';
import 'core-js/proposals/relative-indexing-method.js';

const signals = AbortSignal.prototype;
if (!('reason' in signals))
  Object.defineProperty(signals, 'reason', {
    get(this: AbortSignal) {
      return this.aborted ? new DOMException('The operation was aborted', 'AbortError') : undefined;
    },
  });
signals.throwIfAborted ??= function (this: AbortSignal) {
  if (this.aborted) throw this.reason;
};

// The oldest ones ignore the option `signal`, and would call such a listener for ever.
const { addEventListener } = EventTarget.prototype;
EventTarget.prototype.addEventListener = function (type, listener, options) {
  const target = this ?? window;
  addEventListener.call(target, type, listener, options);
  const { signal } = Object(options);
  signal?.addEventListener('abort', () => target.removeEventListener(type, listener, options));
};

CanvasRenderingContext2D.prototype.roundRect ??= function (left, top, width, height, radius) {
  const [right, bottom] = [left + width, top + height];
  this.moveTo(left + radius, top);
  this.arcTo(right, top, right, bottom, radius);
  this.arcTo(right, bottom, left, bottom, radius);
  this.arcTo(left, bottom, left, top, radius);
  this.arcTo(left, top, right, top, radius);
};
