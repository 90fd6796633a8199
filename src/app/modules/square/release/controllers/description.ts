import { makeAutoObservable, observableRef } from 'mobx';
import { charactersOf, countCharacters } from '@/app/core/utils/characters';
import { encodeJson } from '@/app/core/utils/json_value';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { showSelectPersonDialog } from '@/app/core/widgets/select_person';
import { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { textParts } from '@/app/data/models/post_types';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import { afterPaint } from '@/platform/clock';

export const longestText = 2000;
const longestTopic = 20;

interface ReleaseInfoTextModel {
  type: (typeof textParts)[keyof typeof textParts];
  text: string;
  userInfoModel: unknown;
}

const part = (type: ReleaseInfoTextModel['type'], text: string): ReleaseInfoTextModel => ({
  type,
  text,
  userInfoModel: null,
});

/**
 * Splits a text into plain parts and topics. A topic begins with "#" and ends at a blank, an "@" or the next "#", or
 * after `longestTopic` characters.
 */
export function partsOf(text: string): ReleaseInfoTextModel[] {
  const parts: ReleaseInfoTextModel[] = [];
  const addText = (more: string) => {
    const last = parts.at(-1);
    if (last?.type === textParts.text) last.text += more;
    else if (more) parts.push(part(textParts.text, more));
  };
  for (const piece of text.match(/#[^ \n\t@#]*|[^#]+/g) ?? []) {
    if (!piece.startsWith('#')) {
      addText(piece);
      continue;
    }
    const end = [...charactersOf(piece)][longestTopic + 1]?.index ?? piece.length;
    parts.push(part(textParts.topic, piece.slice(0, end)));
    addText(piece.slice(end));
  }
  return parts;
}

/** The index of an "@" that was just typed or pasted: the one before the caret, or else the first in the new text. */
export function newMention(before: string, after: string, caret: number): number | undefined {
  const added = after.length - before.length;
  if (added <= 0) return undefined;
  if (after[caret - 1] === '@') return caret - 1;
  let start = 0;
  while (start < before.length && before[start] === after[start]) start++;
  const at = after.slice(start, start + added).indexOf('@');
  return at < 0 ? undefined : start + at;
}

/** What a post says: its text with topics, and the friends whom it mentions. */
export class Description {
  readonly text = new TextController();
  readonly field: { current: HTMLElement | null } = { current: null };
  mentioned: UserInfoModel[] = [];
  #seen = '';

  constructor() {
    makeAutoObservable(this, { field: false, mentioned: observableRef }, { autoBind: true });
  }

  /** The description in the server's format, in which the mentioned friends come last. */
  get json(): string {
    // Everybody can read a post, so friends' phone numbers are masked.
    const people = this.mentioned.map(({ userId, nickName, avatar }) => ({
      ...part(textParts.mention, `@${maskPhoneNumber(nickName)}`),
      userInfoModel: { ownerId: userId, nickName: maskPhoneNumber(nickName), avatar, phone: '' },
    }));
    return encodeJson([...partsOf(this.text.text), ...people]);
  }

  restore(json: string) {
    const { descriptionText, mentioned } = ImgtItemModel.fromJson({ description: json });
    this.text.text = this.#seen = descriptionText;
    this.mentioned = mentioned;
  }

  /** Browsers put the cursor before a restored text of several lines. After "@ TA", writing would go on there. */
  moveToEnd() {
    const { textarea } = this;
    if (!textarea) return;
    // A new value moves the cursor to its end. On iPhones, `setSelectionRange` would also focus the field.
    textarea.value = '';
    textarea.value = this.text.text;
  }

  /** Called after each edit, except while an input method is composing. A new "@" opens the list of friends. */
  noteEdit() {
    const { text } = this.text;
    const at = newMention(this.#seen, text, this.selection[0]);
    this.#seen = text;
    if (at !== undefined) this.insertAtUser(at);
  }

  /** Called after the text was changed by anything but typing, so that no "@" in it counts as new. */
  noteRewrite() {
    this.#seen = this.text.text;
  }

  /** Lets the resident choose a friend to mention, and then removes the "@" at `at`. */
  async insertAtUser(at?: number) {
    let isWriting = at !== undefined;
    await showSelectPersonDialog(this.mentioned, ([friend]) => {
      if (!friend) return;
      isWriting = true;
      if (at !== undefined && this.text.text[at] === '@') this.replace(at, at + 1, '');
      this.mentioned = [...this.mentioned.filter(({ userId }) => userId !== friend.userId), friend];
    });
    // The field can't have the focus before the list is gone.
    if (isWriting) afterPaint(() => this.field.current?.focus());
  }

  removeAtUser(friend: UserInfoModel) {
    this.mentioned = this.mentioned.filter((other) => other !== friend);
  }

  insertTopic() {
    const [start, end] = this.selection;
    if (start === end && countCharacters(this.text.text) >= longestText) return;
    this.replace(start, end, '#');
    this.field.current?.focus();
  }

  private get textarea() {
    return this.field.current as HTMLTextAreaElement | null;
  }

  private get selection(): [number, number] {
    const { length } = this.text.text;
    return [this.textarea?.selectionStart ?? length, this.textarea?.selectionEnd ?? length];
  }

  /** Changes the text in the field itself, too, so that the caret stays at the change. */
  private replace(start: number, end: number, insert: string) {
    const { textarea } = this;
    const text = this.text.text.slice(0, start) + insert + this.text.text.slice(end);
    textarea?.setRangeText(insert, start, end, 'end');
    // React only learns of assigned values. It would ignore an edit that brings back the text from before this change.
    if (textarea) textarea.value = text;
    this.text.text = this.#seen = text;
  }
}
