/*
 * Shows the controls that belong to the selected tool. PictureTools looks the tool up in `parts`
 * and renders the component found there, which reads its values from the shared PictureEditing and
 * reports taps and slider moves back to it. No control keeps a value of its own: a change shows up
 * because the observers render again. Sliders send a series of changes and call `endGesture` on
 * release, while buttons make one change per tap.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useLayoutEffect, useMemo, useRef } from 'react';
import { emojis } from '@/app/core/utils/emojis';
import { Icon } from '@/app/core/widgets/icon';
import { Slider } from '@/app/core/widgets/slider';
import alignCenter from '@/assets/images/picture/align_center.svg?raw';
import alignLeft from '@/assets/images/picture/align_left.svg?raw';
import alignRight from '@/assets/images/picture/align_right.svg?raw';
import remove from '@/assets/images/picture/delete.svg?raw';
import flip from '@/assets/images/picture/flip.svg?raw';
import ground from '@/assets/images/picture/ground.svg?raw';
import turn from '@/assets/images/picture/turn.svg?raw';
import { applyLooks, filters, type Looks } from './picture_draft';
import type { PictureEditing, Tool } from './picture_editing';
import css from './picture_editor.module.css';
import { alignments, grounds } from './picture_marks';

type Part = (props: { editing: PictureEditing }) => ReactNode;

/**
 * Each value has six hex digits because `inkOn` reads them in pairs: '#ffd93b' gives a brightness
 * of about 211, above 160, so dark ink. A short '#fff' would yield only one pair, count as red and
 * get white ink on white. The keys are also read aloud, with 色 appended.
 */
const colours = { 红: '#ff4f73', 橙: '#f8872e', 黄: '#ffd93b', 青: '#0ebbcb', 白: '#ffffff', 黑: '#333333' };
/**
 * The values go to `setShape` as they are and are compared with `editing.shape` by ===, so a
 * number, 'own' and undefined each mark exactly one button as pressed. Numbers are width divided
 * by height.
 */
const shapes = {
  自由: undefined,
  原图: 'own',
  '1:1': 1,
  '3:2': 3 / 2,
  '4:3': 4 / 3,
  '16:9': 16 / 9,
} as const;
/**
 * Maps the names on the buttons, which are also the values of `editing.tuned`, to the fields of
 * `looks` that the slider reads and writes.
 */
const tunings = { 亮度: 'brightness', 对比度: 'contrast', 饱和度: 'saturation', 色温: 'warmth' } as const;

const CropTools: Part = observer(({ editing }) => (
  <>
    <div className={css.row}>
      <Button icon={turn} text="旋转" onTap={() => editing.reshape('turn')} />
      <Button icon={flip} text="翻转" onTap={() => editing.reshape('flip')} />
      <Button text="重置" isOff={!editing.canUndo} onTap={editing.reset} />
    </div>
    <fieldset className={css.row} aria-label="比例">
      {Object.entries(shapes).map(([name, shape]) => (
        <button
          key={name}
          type="button"
          aria-pressed={editing.shape === shape}
          onClick={() => editing.setShape(shape)}
        >
          {name}
        </button>
      ))}
    </fieldset>
  </>
));

const Colours: Part = observer(({ editing }) => (
  <fieldset className={css.row} aria-label="颜色">
    {Object.entries(colours).map(([name, colour]) => (
      <button
        key={name}
        type="button"
        className={css.colour}
        aria-label={`${name}色`}
        aria-pressed={colour === editing.colour}
        onClick={() => editing.setColour(colour)}
      >
        <i style={{ background: colour }} />
      </button>
    ))}
  </fieldset>
));

const TextTools: Part = observer(({ editing }) => {
  const { words } = editing;
  // Steps through a list and wraps around: after 'right', index 2, comes (2 + 1) % 3 = 0, 'left'.
  // A value that isn't in the list leads to the first one. The comma in `<T,>` keeps the type
  // parameter from being read as a JSX tag.
  const next = <T,>(all: readonly T[], now: T) => all[(all.indexOf(now) + 1) % all.length] as T;
  const icons = { left: alignLeft, center: alignCenter, right: alignRight };
  return (
    <>
      <div className={css.row}>
        <Button text={words ? '修改' : '添加文字'} onTap={editing.write} />
        {words && (
          <>
            <Button
              icon={icons[words.align]}
              label="对齐方式"
              onTap={() => editing.changeWords({ align: next(alignments, words.align) })}
            />
            <Button
              icon={ground}
              label="背景模式"
              onTap={() => editing.changeWords({ ground: next(grounds, words.ground) })}
            />
            <Size editing={editing} name="字体大小" />
          </>
        )}
      </div>
      <Colours editing={editing} />
    </>
  );
});

/** A slider for the size of the selected text or emoji, and a button that deletes it. */
const Size = observer(({ editing, name }: { editing: PictureEditing; name: string }) => (
  <>
    <Slider
      name={name}
      min={30}
      max={400}
      value={editing.sticker?.size ?? 0}
      onChange={(size) => editing.changeSticker({ size }, 'size')}
      onRelease={editing.endGesture}
    />
    <Button icon={remove} label="删除" onTap={editing.removeSticker} />
  </>
));

const EmojiTools: Part = observer(({ editing }) => (
  <>
    <div className={`${css.row} ${css.scrolls}`}>
      {emojis.map(([sign, name]) => (
        <button
          key={sign}
          type="button"
          className={css.emoji}
          aria-label={name}
          onClick={() => editing.addEmoji(sign)}
        >
          {sign}
        </button>
      ))}
    </div>
    <div className={css.row}>
      {editing.sticker ? (
        <Size editing={editing} name="表情大小" />
      ) : (
        <p>点一个表情放到图片上，按住可以移动</p>
      )}
    </div>
  </>
));

/**
 * Each filter is shown on a small copy of the picture that already has the current tuning and
 * blur, so a sample resembles what a tap would give.
 */
const FilterTools: Part = observer(({ editing }) => {
  const { picture, looks } = editing.draft;
  // The filter is set to 原图 here because each Sample adds its own; with the chosen one left in,
  // two filters would be applied on top of each other. One copy 120 wide serves all samples, which
  // spares recolouring the full picture for each of them.
  const small = useMemo(() => applyLooks(picture, { ...looks, filter: '原图' }, 120), [picture, looks]);
  return (
    <div className={`${css.row} ${css.scrolls}`}>
      {Object.keys(filters).map((name) => {
        // `Object.keys` returns plain strings, so the type of the filter names has to be restored.
        const filter = name as Looks['filter'];
        return (
          <button
            key={name}
            type="button"
            className={css.filter}
            aria-pressed={filter === looks.filter}
            onClick={() => editing.setLooks({ filter })}
          >
            <Sample picture={small} filter={filter} />
            {name}
          </button>
        );
      })}
    </div>
  );
});

function Sample({ picture, filter }: { picture: HTMLCanvasElement; filter: Looks['filter'] }) {
  // `applyLooks` creates its own canvas, which React doesn't manage, so it is put into this span
  // by hand.
  const box = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    // The small picture has been tuned already. Passing the real values again would apply them
    // twice.
    const plain = { brightness: 0, contrast: 0, saturation: 0, warmth: 0, blur: 0 };
    // Replacing the children, rather than appending, leaves one canvas in the span after each
    // change.
    box.current?.replaceChildren(applyLooks(picture, { ...plain, filter }));
  }, [picture, filter]);
  return <span ref={box} />;
}

/**
 * Looks hold fractions and the slider whole numbers: -0.35 is shown as -35 and stored again as -35
 * / 100. Rounding matters, since 0.29 * 100 is 28.999999999999996 in floating point.
 */
const TuneTools: Part = observer(({ editing }) => {
  const { looks } = editing.draft;
  const { tuned } = editing;
  return (
    <>
      <div className={css.row}>
        {tuned}
        <Slider
          name={tuned}
          min={-100}
          value={Math.round(looks[tunings[tuned]] * 100)}
          onChange={(value) => editing.setLooks({ [tunings[tuned]]: value / 100 }, tuned)}
          onRelease={editing.endGesture}
        />
        <span className="num">{Math.round(looks[tunings[tuned]] * 100)}</span>
      </div>
      <div className={css.row}>
        {Object.keys(tunings).map((name) => (
          <button
            key={name}
            type="button"
            aria-pressed={name === tuned}
            onClick={() => editing.tune(name as typeof tuned)}
          >
            {name}
          </button>
        ))}
      </div>
    </>
  );
});

const BlurTools: Part = observer(({ editing }) => (
  <div className={css.row}>
    模糊
    <Slider
      name="模糊"
      value={Math.round(editing.draft.looks.blur * 100)}
      onChange={(value) => editing.setLooks({ blur: value / 100 }, 'blur')}
      onRelease={editing.endGesture}
    />
    <span className="num">{Math.round(editing.draft.looks.blur * 100)}</span>
  </div>
));

interface ButtonProps {
  icon?: string;
  text?: string;
  /**
   * Names a button that shows only an icon for screen readers. With a `text`, it can be left out.
   */
  label?: string;
  isOff?: boolean;
  /**
   * Called without its object, so a method passed directly, such as `editing.reset`, must already
   * be bound. It also receives the click event as an argument.
   */
  onTap: () => unknown;
}

const Button = ({ icon, text, label, isOff, onTap }: ButtonProps) => (
  <button type="button" aria-label={label} disabled={isOff} onClick={onTap}>
    {icon && <Icon svg={icon} size={22} color="currentColor" />}
    {text}
  </button>
);

/**
 * The record type makes a tool without controls a compile error. It has to stand below the
 * components, since their constants are read as soon as the module loads.
 */
const parts: Record<Tool, Part> = {
  裁剪: CropTools,
  画笔: Colours,
  文字: TextTools,
  滤镜: FilterTools,
  调节: TuneTools,
  模糊: BlurTools,
  表情: EmojiTools,
};

/** The controls of the selected tool. */
export const PictureTools: Part = observer(({ editing }) => {
  // The capital letter is needed: JSX takes a lower-case name for an HTML element.
  const Tools = parts[editing.tool];
  return <Tools editing={editing} />;
});
