import { type PointerEvent, type ReactNode, useId, useLayoutEffect, useRef, useState } from 'react';
import { unit } from '@/app/core/theme/scaling';
import css from './line_chart.module.css';
import { axisOf, curveThrough, plot, widthFor, xOf, yOf } from './line_chart_geometry';

export interface LineChartPoint {
  /** Below the point. */
  label: string;
  /** One for each line, or undefined where a line has no value. */
  values: readonly (number | undefined)[];
}

interface Props {
  /** The names of the lines, up to three. */
  lines: readonly string[];
  /** A new array scrolls the chart back to its newest point. */
  points: readonly LineChartPoint[];
  /** The content of the bubble for the touched point, given its index. */
  bubble: (point: number) => ReactNode;
  /** The same as a text for screen readers. */
  words: (point: number) => string;
  figure: (value: number) => string;
}

/** Values over time, the newest at the right. Earlier ones scroll into view. A touch shows the values of a point. */
export function LineChart({ lines, points, bubble, words, figure }: Props) {
  const box = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const [room, setRoom] = useState(0);
  const [touch, setTouch] = useState<{ point: number; isRight: boolean }>();

  useLayoutEffect(() => {
    const element = box.current as HTMLDivElement;
    const observer = new ResizeObserver(() => setRoom(element.clientWidth / unit.w));
    observer.observe(element);
    setRoom(element.clientWidth / unit.w);
    return () => observer.disconnect();
  }, []);

  const width = widthFor(points.length, room);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other points start at their newest again
  useLayoutEffect(() => {
    setTouch(undefined);
    if (scroller.current) scroller.current.scrollLeft = scroller.current.scrollWidth;
  }, [points, width]);

  const axis = axisOf(points.flatMap(({ values }) => values.filter((value) => value !== undefined)));
  const xs = points.map((_, i) => xOf(i, points.length, width));

  const read = ({ clientX, currentTarget }: PointerEvent<SVGSVGElement>) => {
    const x = (clientX - currentTarget.getBoundingClientRect().left) / unit.w;
    const distances = xs.map((at) => Math.abs(at - x));
    const middle = (box.current as HTMLElement).getBoundingClientRect().left + (room * unit.w) / 2;
    setTouch({ point: distances.indexOf(Math.min(...distances)), isRight: clientX > middle });
  };

  /** Scrolls a point into view that is only partly visible. */
  const showWhole = (x = 0) => {
    const left = (x - plot.left - 50) * unit.w;
    const right = (x + plot.right - room) * unit.w;
    const { scrollLeft = 0 } = scroller.current ?? {};
    const to = Math.max(right, Math.min(left, scrollLeft));
    scroller.current?.scrollTo({ left: to, behavior: 'smooth' });
  };

  /** Selects a point with the range input that screen readers use. */
  const readPoint = (point: number) => {
    setTouch({ point, isRight: point > 0 });
    showWhole(xs[point]);
  };

  const follow = () => box.current?.style.setProperty('--scrolled', `${scroller.current?.scrollLeft}px`);
  // With fewer `points` than before, the touched one may be missing until `touch` is reset.
  const touched = touch && points[touch.point] ? touch.point : undefined;
  const touchedX = touched === undefined ? undefined : xs[touched];
  const shown = touched ?? points.length - 1;
  return (
    <div ref={box} className={css.chart}>
      <Scale axis={axis} width={room} figure={figure} />
      {room > 0 && points.length > 0 && (
        <div ref={scroller} className={css.scroller} onScroll={follow}>
          <svg
            className={css.lines}
            style={{ width: `calc(${width} * var(--w))` }}
            viewBox={`0 0 ${width} ${plot.height}`}
            aria-hidden="true"
            onPointerDown={read}
            onPointerMove={read}
            onPointerUp={() => showWhole(touchedX)}
          >
            {touchedX !== undefined && <path className={css.finger} d={`M${touchedX} 60V${plot.bottom}`} />}
            {lines.map((name, line) => (
              <Line key={name} {...{ line, points, axis, xs, width, touched, figure }} />
            ))}
            {points.map(({ label }, i) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two points may have the same label
              <text key={i} className={css.label} data-touched={i === touched} x={xs[i]} y="258">
                {label}
              </text>
            ))}
          </svg>
        </div>
      )}
      {points.length > 0 && (
        <input
          type="range"
          className={css.reader}
          aria-label={lines.join('、')}
          aria-valuetext={words(shown)}
          max={points.length - 1}
          value={shown}
          onChange={({ currentTarget }) => readPoint(currentTarget.valueAsNumber)}
        />
      )}
      {touch && touched !== undefined && (
        <div
          className={css.bubble}
          data-side={bubbleSide(points[touched], axis, touch.isRight)}
          style={{ '--x': `calc(${touchedX} * var(--w))` } as object}
        >
          {bubble(touched)}
        </div>
      )}
    </div>
  );
}

type Axis = ReturnType<typeof axisOf>;

/** The bubble stands over the touched point, or beside one that is so high that it would be covered. */
function bubbleSide(point: LineChartPoint | undefined, axis: Axis, isRight: boolean) {
  const highest = Math.max(...(point?.values ?? []).map((value) => value ?? axis.low));
  if (yOf(highest, axis) > 84) return 'over';
  return isRight ? 'left' : 'right';
}

interface LineProps extends Pick<Props, 'points' | 'figure'> {
  line: number;
  axis: Axis;
  xs: number[];
  width: number;
  touched: number | undefined;
}

/** The y position of a point's value, clear of the upper edge and of the labels below the chart. */
const figureAt = (y: number, below: boolean) =>
  below && y < plot.bottom - 18 ? y + 22 : Math.max(plot.top - 7, y - 14);

/** Moves the value of the newest point to the left if it is too long for the room beside the point, as 12345 is. */
const figureFrom = (x: number, text: string, width: number) => Math.min(x, width - text.length * 4.4);

function Line({ line, points, axis, xs, width, touched, figure }: LineProps) {
  const wash = useId();
  const spots = points.flatMap(({ values }, i) => {
    const value = values[line];
    return value === undefined ? [] : [{ i, value, x: xs[i] as number, y: yOf(value, axis) }];
  });
  const [first, last] = [spots[0], spots.at(-1)];
  if (!first || !last) return null;
  const curve = curveThrough(spots);
  // The second line has its values below it, so that none stand between the two, except where the third line would cover
  // them and there is room below the first. The third shows its values in the bubble only.
  const isBelow = (i: number, value: number, y: number) => {
    const [upper = axis.high, , third = value] = points[i]?.values ?? [];
    return line === 1 && (third >= value || y - yOf(upper, axis) < 14);
  };
  return (
    <g className={css.line} data-line={line}>
      <linearGradient id={wash} gradientUnits="userSpaceOnUse" x1="0" y1={plot.top} x2="0" y2={plot.bottom}>
        <stop stopColor="currentColor" stopOpacity={line === 0 ? 0.2 : 0.13} />
        <stop offset="1" stopColor="currentColor" stopOpacity="0" />
      </linearGradient>
      <path className={css.wash} fill={`url(#${wash})`} d={`${curve}V${plot.bottom}H${first.x}Z`} />
      <path className={css.stroke} d={curve} />
      {spots.map(({ i, value, x, y }) => (
        <g key={i}>
          {i === touched && <circle className={css.halo} cx={x} cy={y} r="14" />}
          <circle className={css.dot} cx={x} cy={y} r="6.75" />
          {i !== touched && line < 2 && (
            <text
              className={css.figure}
              x={figureFrom(x, figure(value), width)}
              y={figureAt(y, isBelow(i, value, y))}
            >
              {figure(value)}
            </text>
          )}
        </g>
      ))}
    </g>
  );
}

interface ScaleProps extends Pick<Props, 'figure'> {
  axis: Axis;
  width: number;
}

/** Stays where it is while the lines scroll. */
function Scale({ axis, width, figure }: ScaleProps) {
  const heights = Array.from({ length: 6 }, (_, i) => ({
    value: axis.high - i * axis.step,
    y: plot.top + ((plot.bottom - plot.top) * i) / 5,
  }));
  return (
    <svg className={css.scale} viewBox={`0 0 ${width || 1} ${plot.height}`} aria-hidden="true">
      {heights.map(({ value, y }) => (
        <g key={y}>
          <path d={`M${plot.left} ${y}H${width - plot.right}`} />
          <text x="2" y={y + 4}>
            {figure(value)}
          </text>
        </g>
      ))}
    </svg>
  );
}
