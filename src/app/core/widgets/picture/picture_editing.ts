import { makeAutoObservable, observableRef } from 'mobx';
import { once } from '@/app/core/utils/once';
import { askText } from '@/app/core/widgets/text_dialog';
import { type Draft, finish, type Looks, openDraft, type Reshape, reshape } from './picture_draft';
import { type Mark, markWidth, type Spot, type Sticker, type Words } from './picture_marks';

export type Tool = '裁剪' | '画笔' | '文字' | '滤镜' | '调节' | '模糊' | '表情';

const whole = { x: 0, y: 0, width: 100, height: 100 };

/** The state of the picture editor, with undo and redo. */
export class PictureEditing {
  private steps: readonly Draft[];
  /** Index of the shown step. The first step is the original picture. */
  private step = 0;
  /** The crop frame, in percent of the picture. It is applied by the next turn, flip, change of tool or `finish`. */
  area = whole;
  /** Index in `draft.marks` of the selected text or emoji, or -1. */
  chosen = -1;
  /** Width divided by height of the crop frame; undefined for any ratio. */
  shape?: number | 'own' = undefined;
  colour = '#ff4f73';
  tuned: '亮度' | '对比度' | '饱和度' | '色温' = '亮度';
  /** The current gesture, such as moving a slider. All changes of one gesture are a single undo step. */
  #movement = '';
  /** The last position of the finger that drags the selected text. */
  #grip?: Spot;

  constructor(
    readonly file: File,
    draft: Draft,
    public tool: Tool,
  ) {
    this.steps = [draft];
    makeAutoObservable<this, 'steps'>(
      this,
      { file: false, steps: observableRef, area: observableRef },
      { autoBind: true },
    );
  }

  static async open(file: File, tool: Tool) {
    return new PictureEditing(file, await openDraft(file), tool);
  }

  get draft(): Draft {
    return this.steps[this.step] as Draft;
  }
  get isCut() {
    return this.area.width < 99.9 || this.area.height < 99.9;
  }
  get canUndo() {
    return this.step > 0 || this.isCut;
  }
  get canRedo() {
    return this.step < this.steps.length - 1;
  }
  /** The selected text or emoji. */
  get sticker(): Sticker | undefined {
    const mark = this.draft.marks[this.chosen];
    return mark?.kind === 'line' ? undefined : mark;
  }
  /** The selected text. */
  get words(): Words | undefined {
    return this.sticker?.kind === 'words' ? this.sticker : undefined;
  }

  private change(change: Partial<Draft>, movement = '') {
    const goesOn = movement !== '' && movement === this.#movement && !this.canRedo;
    this.#movement = movement;
    this.steps = [...this.steps.slice(0, this.step + (goesOn ? 0 : 1)), { ...this.draft, ...change }];
    this.step = this.steps.length - 1;
  }

  /** Ends a gesture: the finger has left the slider or the picture. */
  endGesture() {
    this.#movement = '';
    this.#grip = undefined;
  }

  undo() {
    if (this.isCut) this.keepWhole();
    else this.step--;
    this.chosen = -1;
    this.endGesture();
  }
  redo() {
    this.step++;
    this.chosen = -1;
    this.endGesture();
  }
  reset() {
    this.keepWhole();
    this.chosen = -1;
    if (this.step > 0) this.change(this.steps[0] as Draft);
  }

  private keepWhole() {
    this.area = whole;
    this.shape = undefined;
  }
  get aspect() {
    const { width, height } = this.draft.picture;
    return this.shape === 'own' ? width / height : this.shape;
  }
  select({ x, y, width, height }: typeof whole) {
    this.area = { x, y, width, height };
  }
  /** Sets the crop frame's ratio, and makes the frame as large as possible, in the middle. */
  setShape(shape: typeof this.shape) {
    this.shape = shape;
    const { width, height } = this.draft.picture;
    const wanted = this.aspect;
    if (!wanted) return;
    const part = (wanted * height) / width;
    const [wide, high] = part < 1 ? [100 * part, 100] : [100, 100 / part];
    this.area = { x: (100 - wide) / 2, y: (100 - high) / 2, width: wide, height: high };
  }
  cut() {
    const { area, isCut } = this;
    this.area = whole;
    if (isCut) this.reshape({ area });
  }
  reshape(how: Reshape) {
    if (typeof how === 'string') this.cut();
    this.chosen = -1;
    this.shape = undefined;
    this.change(reshape(this.draft, how));
  }

  selectTool(tool: Tool) {
    this.cut();
    this.tool = tool;
    if (tool === '文字' && !this.draft.marks.some(({ kind }) => kind === 'words')) this.write();
  }

  setLooks(looks: Partial<Looks>, movement?: string) {
    this.change({ looks: { ...this.draft.looks, ...looks } }, movement);
  }

  private add(mark: Mark, movement?: string) {
    this.change({ marks: [...this.draft.marks, mark] }, movement);
    this.chosen = mark.kind === 'line' ? -1 : this.draft.marks.length - 1;
  }

  beginLine(spot: Spot) {
    this.add({ kind: 'line', spots: [spot], colour: this.colour }, 'line');
  }
  choose(place: number, spot: Spot) {
    this.chosen = place;
    this.#grip = spot;
    this.colour = this.words?.colour ?? this.colour;
  }
  /** Extends the line that is being drawn, or moves the selected text with the finger. */
  moveTo(spot: Spot) {
    const last = this.draft.marks.at(-1);
    if (this.#movement === 'line' && last?.kind === 'line')
      this.change(
        { marks: [...this.draft.marks.slice(0, -1), { ...last, spots: [...last.spots, spot] }] },
        'line',
      );
    else if (this.#grip && this.sticker) {
      const [x, y] = this.sticker.at;
      const at = [x + spot[0] - this.#grip[0], y + spot[1] - this.#grip[1]] as const;
      this.#grip = spot;
      this.changeSticker({ at }, 'push');
    }
  }
  setColour(colour: string) {
    this.colour = colour;
    this.changeWords({ colour });
  }
  tune(what: typeof this.tuned) {
    this.tuned = what;
  }

  changeSticker(change: Partial<Pick<Sticker, 'at' | 'size'>>, movement?: string) {
    if (this.sticker) this.replace({ ...this.sticker, ...change }, movement);
  }
  changeWords(change: Partial<Words>) {
    if (this.words) this.replace({ ...this.words, ...change });
  }
  private replace(sticker: Sticker, movement?: string) {
    this.change({ marks: this.draft.marks.with(this.chosen, sticker) }, movement);
  }
  removeSticker() {
    this.change({ marks: this.draft.marks.filter((_, i) => i !== this.chosen) });
    this.chosen = -1;
  }

  /** Where new text is added: centred, at one of four heights in turn. */
  private get free(): Spot {
    const { picture, marks } = this.draft;
    const below = marks.filter(({ kind }) => kind !== 'line').length % 4;
    return [markWidth / 2, (markWidth * picture.height * (0.3 + below * 0.2)) / picture.width];
  }

  /** Asks for a text. It replaces the selected text, or is added as a new one. */
  write = once(async () => {
    const old = this.words?.text ?? '';
    const written = await askText({ title: '文字', hint: '输入文字', text: old, maxLength: 60, lines: 3 });
    if (!written) return;
    if (old) this.changeWords({ text: written });
    else
      this.add({
        kind: 'words',
        text: written,
        at: this.free,
        size: 72,
        colour: this.colour,
        align: 'center',
        ground: 'outline',
      });
  });

  addEmoji(text: string) {
    this.add({ kind: 'emoji', text, at: this.free, size: 180 });
  }

  async finish(): Promise<File> {
    this.cut();
    return this.step === 0 ? this.file : finish(this.draft, this.file.name);
  }
}
