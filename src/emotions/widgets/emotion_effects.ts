import type { EmotionType } from '../models/emotion_type';
import { keyframes } from './gestures';

/** One painted mark, and how it looks at each progress of the gesture (0 to 1). */
interface Mark {
  drawing: string;
  at: (progress: number) => Keyframe;
}

const { PI, sin, cos } = Math;
const wave = (p: number) => 0.5 + 0.5 * sin(2 * PI * p);

const arc = (x: number, y: number, r: number, from: number, sweep: number) => {
  const end = (angle: number) => `${x + r * cos(angle)} ${y + r * sin(angle)}`;
  return `<path d="M${end(from)}A${r} ${r} 0 0 1 ${end(from + sweep)}"/>`;
};

/** A four-pointed star. */
const spark = (x: number, y: number, radius: (p: number) => number): Mark => ({
  drawing: '<path d="M0-10L3.5-3.5 10 0 3.5 3.5 0 10-3.5 3.5-10 0-3.5-3.5Z" fill="#ffc857" opacity=".68"/>',
  at: (p) => ({ transform: `translate(${x}px, ${y}px) scale(${radius(p) / 10})` }),
});

const letter = (x: number, size: number, place: (p: number) => { y: number; opacity: number }): Mark => ({
  drawing: `<text font-size="${size}" font-weight="bold" text-anchor="middle" dy=".36em" fill="#7a8ca8">Z</text>`,
  at: (p) => ({ transform: `translate(${x}px, ${place(p).y}px)`, opacity: place(p).opacity }),
});
const fading = (p: number) => 0.35 + 0.45 * (1 - p);

const ANGER = 'M31 46h14M38 39v14M33 41l10 10M33 51l10-10';

/** What is painted over 小屿 during a gesture, in a box of 200 x 200. */
const effects: Partial<Record<EmotionType['name'], Mark[]>> = {
  angry: [
    // A white outline makes the red mark stand out against the ear.
    { drawing: `<path d="${ANGER}" stroke="#fff" stroke-width="6"/>`, at: () => ({ opacity: 1 }) },
    {
      drawing: `<path d="${ANGER}" stroke="#e05252" stroke-width="2.8"/>`,
      at: (p) => ({ opacity: 0.45 + 0.2 * wave(p) }),
    },
    {
      drawing: `<radialGradient id="emotion-glow"><stop offset=".6" stop-color="#e05252"/><stop offset="1" stop-color="#e05252" stop-opacity="0"/></radialGradient><circle r="62" fill="url(#emotion-glow)"/>`,
      at: (p) => ({
        transform: `translate(100px, 80px) scale(${(0.31 + 0.01 * wave(p)) / 0.31})`,
        opacity: 0.035 + 0.035 * wave(p),
      }),
    },
  ],
  worried: [
    {
      drawing: `<g opacity=".68"><path d="M156 49C146 62 149 71 156 72C163 71 166 62 156 49Z" fill="#67b7d8"/><path d="M153 64q.4 3.6 3.4 4.2" stroke="#fff" stroke-width="1.8"/></g>`,
      at: (p) => ({ transform: `translateX(${3 * sin(2 * PI * p)}px)` }),
    },
  ],
  serious: [
    { from: 1.12, sweep: 0.76, gap: 0 },
    { from: 1.2, sweep: 0.6, gap: 5 },
  ].map(({ from, sweep, gap }) => ({
    drawing: `<g stroke="#6d8cb3" stroke-width="1.8" stroke-linecap="butt">${arc(0, 0, 76 + gap, from * PI, sweep * PI)}</g>`,
    at: (p) => ({
      transform: `translate(100px, 100px) scale(${(76 + gap + 10 * p) / (76 + gap)})`,
      opacity: 0.26 * (1 - p),
    }),
  })),
  happy: [
    {
      drawing: `<g stroke="#ffb74d" stroke-width="2.4">${[0, 1, 2]
        .map((i) => arc(34 - 5 - 7 * i, 78 - 5 - 7 * i, 18 + 4 * i, -1.95, 1.05))
        .join('')}</g>`,
      at: (p) => ({ opacity: 0.44 + 0.18 * wave(p) }),
    },
    spark(158, 52, (p) => 4.4 + 1.6 * wave(p)),
    spark(146, 34, () => 2.8),
  ],
  shy: [
    {
      drawing:
        '<g fill="#ff8295"><ellipse cx="68" cy="86" rx="12" ry="4.5"/><ellipse cx="132" cy="86" rx="12" ry="4.5"/></g>',
      at: (p) => ({ opacity: 0.12 + 0.12 * wave(p) }),
    },
    spark(156, 64, () => 2.8),
  ],
  tired: [
    letter(152, 10, (p) => ({ y: 50 - 16 * p, opacity: fading(p) })),
    letter(168, 6.4, (p) => ({ y: 34 - 20 * p, opacity: 0.8 * fading(p) })),
  ],
};

/** Paints the gesture's effects over the figure. Returns a function that removes them. */
export function paintEffects(figure: Element, emotion: EmotionType, duration: number) {
  const layer = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  layer.setAttribute('viewBox', '0 0 200 200');
  const marks = effects[emotion.name] ?? [];
  layer.innerHTML = marks.map((mark) => `<g>${mark.drawing}</g>`).join('');
  figure.after(layer);
  const appearing = [0, 1, 1, 0].map((opacity, i) => ({ opacity, offset: [0, 0.08, 0.92, 1][i] }));
  layer.animate(appearing, duration);
  marks.forEach(({ at }, i) => {
    layer.children[i]?.animate(keyframes(at), { duration, easing: 'ease-in-out', fill: 'both' });
  });
  return () => layer.remove();
}
