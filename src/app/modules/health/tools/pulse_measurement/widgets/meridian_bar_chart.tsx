import { useLayoutEffect, useRef, useState } from 'react';
import type { PulseValue } from '@/app/data/models/health/pulse_report';
import css from './meridian_bar_chart.module.css';

/** Above and below the bars, there is room for the values of the longest. */
const [top, bottom, height] = [20, 44, 220];
const half = (height - bottom - top) / 2;
const middle = top + half;
/** Readings beyond this reach the edge. */
const most = 50;

/** Rounds -0.4 to -0, as its bar hangs below the line. */
const rounded = (value: number) => `${value < 0 ? '-' : ''}${Math.round(Math.abs(value))}`;

/** A bar for each meridian. Above the line, its reading is too high; below it, too low. */
export function MeridianBarChart({ bars }: { bars: PulseValue[] }) {
  const box = useRef<SVGSVGElement>(null);
  const [width, setWidth] = useState(319);
  useLayoutEffect(() => setWidth(box.current?.clientWidth || 319), []);
  const slot = width / bars.length;
  return (
    <svg
      ref={box}
      className={css.chart}
      viewBox={`0 0 ${width} ${height}`}
      role="img"
      aria-label="经络柱状图"
    >
      {bars.length > 0 && <path d={`M0 ${middle}H${width}M.5 ${top}V${height - bottom}`} />}
      {bars.map(({ name, value }, i) => {
        const length = (Math.min(Math.abs(value ?? 0), most) / most) * half;
        const isDown = value !== undefined && value < 0;
        return (
          <g key={name} transform={`translate(${(i + 0.5) * slot})`}>
            <rect
              data-down={isDown}
              x={-0.24 * slot}
              y={isDown ? middle : middle - length}
              width={0.48 * slot}
              height={length}
              rx="4"
            />
            <text className={css.value} y={isDown ? middle + length + 13 : middle - length - 6}>
              {value === undefined ? '--' : rounded(value)}
            </text>
            <text className={css.name} y={height - 14}>
              经络
              <tspan x="0" dy="12">
                {name}
              </tspan>
            </text>
          </g>
        );
      })}
    </svg>
  );
}
