import { makeAutoObservable } from 'mobx';
import type { TextController } from '@/app/core/widgets/element/text_controller';
import { Countdown } from './countdown';
import { Unanswered } from './failure';
import { once } from './once';

/** Requests a code by SMS, at most once a minute; `SmsCodeButton` is its button. */
export class SmsCode {
  /** Whether a code has been sent, or may have been. */
  isSent = false;
  readonly countdown = new Countdown();

  /** `typed` is the code's field. `request` fails with the reason when no code can be sent. */
  constructor(
    private readonly typed: TextController,
    private readonly request: () => Promise<unknown>,
  ) {
    makeAutoObservable<this, 'request'>(this, { request: false });
  }

  send = once(async () => {
    if (this.countdown.left > 0) return;
    // An earlier code would leave no room for the next one.
    this.typed.clear();
    await this.request().catch((error) => {
      // Without an answer from the server, the code may still arrive.
      this.isSent ||= error instanceof Unanswered;
      throw error;
    });
    this.isSent = true;
    this.countdown.start(60);
  });
}
