import { type PointerEvent, useRef, useState } from 'react';
import { fileAddress } from '@/app/core/utils/file_address';
import { once } from '@/app/core/utils/once';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { askText } from '@/app/core/widgets/text_dialog';
import css from './picture_editor.module.css';
import {
  drawMarks,
  lineWidth,
  type Mark,
  markWidth,
  outline,
  pathOf,
  type Spot,
  textSize,
} from './picture_marks';

const colours = { 红: '#ff4f73', 橙: '#f8872e', 黄: '#ffd93b', 青: '#0ebbcb', 白: '#ffffff', 黑: '#333333' };

interface Props {
  picture: File;
  /** Width by height. */
  proportion: number;
  onBack: () => void;
  onDone: (marked: File) => void;
}

/** Draw on a picture with a finger, and write words that can be pushed to their place. */
export function MarkBoard({ picture, proportion, onBack, onDone }: Props) {
  const [marks, setMarks] = useState<Mark[]>([]);
  const [colour, setColour] = useState(colours.红);
  /** The mark under the finger. */
  const held = useRef<number>(undefined);
  const height = markWidth / proportion;
  const [finish] = useState(() =>
    once(async (all: Mark[]) => onDone(all.length > 0 ? await drawMarks(picture, all) : picture)),
  );

  const begin = (event: PointerEvent<SVGSVGElement>) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    const words = (event.target as Element).getAttribute('data-mark');
    held.current = words ? Number(words) : marks.length;
    if (!words) setMarks([...marks, { colour, line: [spotOf(event)] }]);
  };
  const move = (event: PointerEvent<SVGSVGElement>) => {
    const place = held.current;
    if (place === undefined) return;
    const spot = spotOf(event);
    const moved = (mark: Mark): Mark =>
      'line' in mark ? { ...mark, line: [...mark.line, spot] } : { ...mark, at: spot };
    setMarks((all) => all.map((mark, i) => (i === place ? moved(mark) : mark)));
  };
  const end = () => {
    held.current = undefined;
  };
  const write = async () => {
    const text = await askText({ title: '输入文字', maxLength: 12 });
    if (text) setMarks((all) => [...all, { colour, text, at: [markWidth / 2, height / 2] }]);
  };

  return (
    <div className={css.editor}>
      <header>标注图片</header>
      <svg
        className={css.board}
        viewBox={`0 0 ${markWidth} ${height}`}
        role="img"
        aria-label="画板"
        onPointerDown={begin}
        onPointerMove={move}
        onPointerUp={end}
        onPointerCancel={end}
      >
        <image href={fileAddress(picture)} width={markWidth} height={height} />
        {marks.map((mark, i) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: marks only come and go at the end
          <Drawn key={i} mark={mark} place={i} />
        ))}
      </svg>
      <div className={css.shapes}>
        {Object.entries(colours).map(([name, value]) => (
          <button
            key={name}
            type="button"
            className={css.colour}
            aria-label={`${name}色`}
            aria-pressed={value === colour}
            onClick={() => setColour(value)}
          >
            <i style={{ background: value }} />
          </button>
        ))}
        <button type="button" onClick={write}>
          文字
        </button>
        <button type="button" disabled={marks.length === 0} onClick={() => setMarks(marks.slice(0, -1))}>
          撤销
        </button>
      </div>
      <footer>
        <button type="button" className="btn mid quiet" onClick={onBack}>
          返回
        </button>
        <PrimaryBtn size="middle" text="完成" onTap={() => finish(marks)} />
      </footer>
    </div>
  );
}

const Drawn = ({ mark, place }: { mark: Mark; place: number }) =>
  'line' in mark ? (
    <path d={pathOf(mark.line)} stroke={mark.colour} strokeWidth={lineWidth} />
  ) : (
    <text
      data-mark={place}
      x={mark.at[0]}
      y={mark.at[1]}
      fill={mark.colour}
      fontSize={textSize}
      stroke={outline.colour}
      strokeWidth={outline.width}
    >
      {mark.text}
    </text>
  );

/** Where the finger is on the picture, however large that is drawn. */
function spotOf({ clientX, clientY, currentTarget }: PointerEvent<SVGSVGElement>): Spot {
  const { x, y } = new DOMPoint(clientX, clientY).matrixTransform(currentTarget.getScreenCTM()?.inverse());
  return [Math.round(x), Math.round(y)];
}
