import { makeAutoObservable } from 'mobx';
import { Countdown } from './countdown';
import { Unanswered } from './failure';
import { once } from './once';

/** A code by SMS, which can be asked for once a minute; `SmsCodeButton` asks for it. */
export class SmsCode {
  /** One has been sent from here, as far as anybody knows. */
  isSent = false;
  readonly countdown = new Countdown();

  /** `request` fails with the reason when no code can be sent. */
  constructor(private readonly request: () => Promise<unknown>) {
    makeAutoObservable<this, 'request'>(this, { request: false });
  }

  send = once(async () => {
    if (this.countdown.left > 0) return;
    await this.request().catch((error) => {
      // It may arrive all the same.
      this.isSent ||= error instanceof Unanswered;
      throw error;
    });
    this.isSent = true;
    this.countdown.start(60);
  });
}
