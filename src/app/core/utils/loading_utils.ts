import { makeAutoObservable } from 'mobx';

/** The app-wide "please wait": raised by requests that ask for it, drawn over every page by the app root. */
class LoadingUtils {
  private pending = 0;

  constructor() {
    makeAutoObservable(this);
  }

  get isLoading() {
    return this.pending > 0;
  }

  show() {
    this.pending += 1;
  }

  hide() {
    if (this.pending > 0) this.pending -= 1;
  }
}

export const loadingUtils = new LoadingUtils();
