import drawing from '@/assets/brand/character/character.svg?raw';
import { armSwing } from './arm_swing';
import type { Pose } from './poses';

let drawn = 0;

/** The drawing of 小屿, an SVG whose layers can be put into a pose. */
export class Figure {
  /** The layers by the names that they have in the drawing. */
  #parts = new Map<string, SVGElement>();
  /** Which variant each layer shows. The drawing starts in the idle pose. */
  #shown = new Map([
    ['eyes', 'eyes-open'],
    ['mouth', 'mouth-smile'],
    ['cheeks', 'cheeks-soft'],
    ['left', 'arm-left-rest'],
    ['right', 'arm-right-rest'],
  ]);

  constructor(readonly box: HTMLElement) {
    // The ids of gradients must be unique in the document, and the assistant's page can be mounted twice.
    box.innerHTML = drawing.replaceAll('xy-', `xy${++drawn}-`).replaceAll('<g id=', '<g data-part=');
    for (const part of box.querySelectorAll<SVGElement>('[data-part]')) {
      this.#parts.set(part.dataset.part ?? '', part);
    }
    for (const layer of box.querySelectorAll<SVGElement>('[data-pivot]')) {
      // A pose turns the outer group; the style sheet keeps the inner one moving.
      for (const group of [layer, layer.parentNode as SVGElement]) {
        group.style.transformOrigin = layer.dataset.pivot?.replace(/\d+/g, '$&px') ?? '';
      }
    }
  }

  /** Moves into the pose within `move` ms; the face changes in `fade` ms. With no time to move, arms fade too. */
  setPose(pose: Pose, move: number, fade: number) {
    // The arms come first: they read their present shape from the computed style, which is slow after other changes.
    ['left', 'right'].forEach((side, i) => {
      const behind = `arm-${side}-${pose.arms[i]}`;
      this.#show(side, this.#parts.has(behind) ? behind : `front-${behind}`, fade, move);
    });
    const { head, ears, crest = 0, wave = 0, gaze = [0, 0] } = pose;
    // The head leads; what hangs on it follows and swings a little too far (see the style sheet).
    const follow = move * 1.8;
    this.#place('head', `translateY(${head[0]}px) rotate(${head[1]}deg)`, move);
    this.#place('eyes', `translate(${gaze[0]}px, ${gaze[1]}px)`, move);
    this.#place('arm-right', `rotate(${wave}deg)`, move);
    this.#place('ear-left', `rotate(${ears}deg)`, follow);
    this.#place('ear-right', `rotate(${-ears}deg)`, follow);
    this.#place('crest', `rotate(${crest}deg)`, follow);
    for (const layer of ['eyes', 'brows', 'mouth', 'cheeks', 'effects'] as const) {
      this.#show(layer, `${layer}-${pose[layer]}`, fade);
    }
  }

  #place(part: string, transform: string, duration: number) {
    const layer = this.#parts.get(part);
    if (!layer) return;
    layer.style.transitionDuration = `${duration}ms`;
    layer.style.transform = transform;
  }

  #show(layer: string, name: string, fade: number, swing = 0) {
    const before = this.#shown.get(layer) ?? '';
    if (name === before) return;
    this.#shown.set(layer, name);
    const [old, next] = [this.#parts.get(before), this.#parts.get(name)];
    next?.removeAttribute('display');
    if (swing && old && next && swingArm(old, next, swing)) {
      old.setAttribute('display', 'none');
      return;
    }
    const [away, easing] = layer === 'eyes' || layer === 'mouth' ? [shut, 'linear'] : [faded, EASE_IN_CUBIC];
    next?.animate(away, { duration: fade, easing, direction: 'reverse' });
    const leaving = old?.animate(away, { duration: fade, easing, fill: 'forwards' });
    leaving?.finished.then(() => {
      const isBack = this.#shown.get(layer) === before;
      if (!isBack) old?.setAttribute('display', 'none');
      leaving.cancel();
    });
  }
}

const EASE_IN_CUBIC = 'cubic-bezier(.55, .055, .675, .19)';
const faded: Keyframe[] = [{ opacity: 1 }, { opacity: 0 }];
/** Eyes and mouth close, and the next ones open: two faces at once would look smeared. */
const shut: Keyframe[] = [
  { opacity: 1, transform: 'scaleY(1)' },
  { opacity: 1, transform: 'scaleY(.1)', offset: 0.5 },
  { opacity: 0, transform: 'scaleY(.1)', offset: 0.5 },
  { opacity: 0, transform: 'scaleY(.1)' },
];

/** Moves the new arm into place from where the old one is now. Returns false if the browser can't animate paths. */
function swingArm(old: SVGElement, next: SVGElement, duration: number): boolean {
  const [from, to] = [old.querySelector('path'), next.querySelector('path')];
  if (!from || !to || !CSS.supports('d', 'path("M0 0")')) return false;
  const steps = armSwing(getComputedStyle(from).getPropertyValue('d'), to.getAttribute('d') ?? '');
  const timing = { duration, easing: 'cubic-bezier(.3, .5, .4, 1)' };
  to.animate(
    steps.map(({ outline }) => ({ d: `path("${outline}")` })),
    timing,
  );
  const claws = to.nextElementSibling;
  const last = steps.at(-1)?.paw;
  if (!claws || !last) return true;
  const place = claws
    .getAttribute('transform')
    ?.replace(/\((\S+) (\S+)\) rotate\((\S+)\)/, '($1px, $2px) rotate($3deg)');
  const held = steps.map(({ paw }) => ({
    // Has no visible effect, but keeps the paw in step with the arm. The browser animates the arm's outline on the main
    // thread; a transform alone would run without it, ahead of the arm.
    strokeDashoffset: paw.x,
    transform: `translate(${paw.x}px, ${paw.y}px) rotate(${paw.turn - last.turn}rad) translate(${-last.x}px, ${-last.y}px) ${place}`,
  }));
  claws.animate(held, timing);
  return true;
}
