import { makeAutoObservable } from 'mobx';

/** The text of one field. The form owns it, reads and changes it; the field on the screen follows. */
export class TextController {
  constructor(public text = '') {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  clear() {
    this.text = '';
  }
}
