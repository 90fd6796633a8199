import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { unit } from '@/app/core/theme/scaling';
import { getStatusBarHeight } from '@/app/core/theme/screen_insets';
import done from '@/assets/images/health_share_check_selected.svg?raw';
import { prefersReducedMotion } from '@/platform/reduced_motion';
import type { FeatureGuideController } from './feature_guide_controller';
import css from './feature_guide_overlay.module.css';
import { Icon } from './icon';
import { useBack } from './use_back';

export interface FeatureGuideStep {
  label: string;
  title: string;
  description: string;
}

interface Props {
  controller: FeatureGuideController;
  /**
   * Whether the guide's targets are on the page. If so, the guide starts for new residents as soon as nothing lies
   * above the page.
   */
  isReady?: boolean;
  steps: FeatureGuideStep[];
  completionText: string;
  /** From this step on the panel is always at the top. */
  panelTopFromStep: number;
  /** By step: how far down the highlighted area may reach, as a fraction of the screen's height. */
  spotlightBottomLimits?: Record<number, number>;
  /** By step: the minimum height of the highlighted area, as a fraction of the screen's height. */
  spotlightMinHeights?: Record<number, number>;
}

/** Focuses the title, so that screen readers start there and not on the page behind. */
const readFirst = (title: HTMLElement | null) => title?.focus({ preventScroll: true });

/** Renders the running guide over the whole page, in a portal. Renders nothing while no guide is running. */
export const FeatureGuideOverlay = observer(function FeatureGuideOverlay(props: Props) {
  const { controller, completionText, isReady } = props;
  const entry = useEntry();
  const { isVisible } = controller;
  const starts = isReady && nav.top === entry && entry.phase === 'settled';
  useEffect(() => {
    if (starts) controller.maybeStart();
  }, [controller, starts]);

  // Screen readers would go on reading the page behind, as not all of them heed `aria-modal`.
  useEffect(() => {
    if (!isVisible) return;
    const behind = document.querySelectorAll(`[data-item="${entry.id}"] > :not([role="dialog"])`);
    for (const part of behind) part.toggleAttribute('inert', true);
    return () => {
      for (const part of behind) part.removeAttribute('inert');
    };
  }, [entry, isVisible]);

  useBack(isVisible, () => {
    if (controller.showCompletion) controller.closeCompletion();
    else if (controller.currentStep > 0) controller.previous();
    else controller.skip();
  });

  const page = isVisible && document.querySelector(`[data-item="${entry.id}"]`);
  if (!page) return null;
  return createPortal(
    controller.showCompletion ? (
      <div className={css.completion} role="dialog" aria-modal>
        <Icon svg={done} size={72} />
        <h2 ref={readFirst} tabIndex={-1}>
          引导完成
        </h2>
        <p>{completionText}</p>
        <button type="button" className="btn" onClick={controller.closeCompletion}>
          开始使用
        </button>
        <button type="button" className="teal" onClick={controller.start}>
          重新查看
        </button>
      </div>
    ) : (
      <Steps {...props} />
    ),
    page,
  );
});

const Steps = observer(function Steps(props: Props) {
  const { controller, steps, panelTopFromStep } = props;
  const { currentStep, stepCount, previous, next, skip } = controller;
  const light = useRef<HTMLDivElement>(null);
  const [isTargetLow, setTargetLow] = useState(false);
  const [pillsTop, setPillsTop] = useState<number>();
  const isPanelAtTop = currentStep >= panelTopFromStep || isTargetLow;
  const step = steps[currentStep];
  const isLast = currentStep === stepCount - 1;

  const findSpot = useEffectEvent((target: Target, veil: HTMLElement) =>
    spotOf(target, veil, {
      bottomLimit: props.spotlightBottomLimits?.[currentStep],
      minHeight: props.spotlightMinHeights?.[currentStep],
    }),
  );
  const makeRoom = useEffectEvent((spot: Spot, height: number) => {
    setTargetLow((spot.top + spot.bottom) / 2 > 0.53 * height);
    // "跳过" and the counter move below a target that they would cover.
    const isCovered = spot.top < getStatusBarHeight() + 44 * unit.w && !isPanelAtTop;
    setPillsTop(isCovered ? spot.bottom + 12 * unit.w : undefined);
  });

  // Measures the target in every frame, because scrolling, late pictures and a turned phone all move it.
  useEffect(() => {
    const element = light.current as HTMLElement;
    const veil = element.parentElement as HTMLElement;
    const glide = glideBetweenTargets();
    let frame = 0;
    let target: Target;
    let spot: Spot | undefined;
    let movedAt = 0;
    const follow = (time: number) => {
      const before = spot;
      const next = controller.targets[controller.currentStep]?.current;
      const isNew = next !== target;
      if (isNew) {
        target?.removeAttribute('data-explained');
        next?.setAttribute('data-explained', '');
        target = next;
      }
      spot = findSpot(target, veil);
      drawLight(element, glide(spot, isNew, time));

      // Moves the panel only when the target has been still for 100 ms. It would jump around while the page scrolls.
      if (before && (isNew || Math.abs(spot.top - before.top) > 1)) movedAt = time;
      if (!before || time - movedAt > 100) makeRoom(spot, veil.clientHeight);
      frame = requestAnimationFrame(follow);
    };
    frame = requestAnimationFrame(follow);
    return () => {
      cancelAnimationFrame(frame);
      target?.removeAttribute('data-explained');
    };
  }, [controller]);

  return (
    <div className={css.veil} role="dialog" aria-modal aria-label="新手引导">
      <div ref={light} className={css.light} />
      <button type="button" className={css.pill} style={{ top: pillsTop }} onClick={skip}>
        跳过
      </button>
      <span className={`num ${css.pill}`} style={{ top: pillsTop }}>
        {`${currentStep + 1} / ${stepCount}`}
      </span>
      <div className={css.field}>
        <section className={css.panel} data-top={isPanelAtTop} aria-live="polite">
          <b className="teal">{step?.label}</b>
          <h2 ref={readFirst} tabIndex={-1}>
            {step?.title}
          </h2>
          <p>{step?.description}</p>
          <footer>
            <button type="button" className="reach teal" disabled={currentStep === 0} onClick={previous}>
              上一步
            </button>
            <span className={css.marks}>
              {steps.map(({ title }, i) => (
                <i key={title} data-current={i === currentStep} />
              ))}
            </span>
            <button type="button" className="btn mid" onClick={next}>
              {isLast ? '完成' : '下一步'}
            </button>
          </footer>
        </section>
      </div>
    </div>
  );
});

type Target = HTMLElement | null | undefined;

interface Spot {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

const combine = (a: Spot, b: Spot, join: (a: number, b: number) => number): Spot => ({
  left: join(a.left, b.left),
  top: join(a.top, b.top),
  right: join(a.right, b.right),
  bottom: join(a.bottom, b.bottom),
});

/** Returns a function that is called in every frame, and moves the highlighted area smoothly to each new target. */
function glideBetweenTargets() {
  let shown: Spot | undefined;
  /** The offset from the new target to where the highlighted area was when the target changed. */
  let way: Spot | undefined;
  let changedAt = 0;
  return (spot: Spot, isNewTarget: boolean, time: number) => {
    if (isNewTarget) {
      way = shown && combine(shown, spot, (from, to) => from - to);
      changedAt = time;
    }
    // Covers most of that offset within a quarter of a second, then slows down.
    const part = prefersReducedMotion() ? 0 : Math.exp((changedAt - time) / 70);
    shown = way ? combine(spot, way, (to, back) => to + back * part) : spot;
    return shown;
  };
}

function drawLight(element: HTMLElement, { left, top, right, bottom }: Spot) {
  const [width, height] = [right - left, bottom - top];
  element.style.transform = `translate(${left}px, ${top}px)`;
  element.style.width = `${width}px`;
  element.style.height = `${height}px`;
  element.style.borderRadius = `${Math.min(24, width / 3, height / 3)}px`;
}

/** The highlighted area around a target, in pixels from the veil's corner. While there is no target, a default area. */
function spotOf(
  target: Target,
  veil: HTMLElement,
  { bottomLimit, minHeight = 0 }: { bottomLimit?: number; minHeight?: number },
): Spot {
  const { w } = unit;
  const { clientWidth: width, clientHeight: height } = veil;
  const box = target?.getBoundingClientRect();
  if (!box?.width || !box.height) {
    const half = Math.min(width - 32 * w, 240 * w) / 2;
    return {
      left: width / 2 - half,
      right: width / 2 + half,
      top: height / 3 - 36 * w,
      bottom: height / 3 + 36 * w,
    };
  }
  const origin = veil.getBoundingClientRect();
  const room = (bottomLimit === undefined ? 7 : 4) * w;
  // Keeps the highlighted area from reaching into the next element.
  const next = target?.nextElementSibling?.getBoundingClientRect();
  const gap = next?.height && next.top >= box.bottom ? next.top - box.bottom : room + 3 * w;
  const top = box.top - origin.top - room;
  const bottom = Math.max(box.bottom - origin.top + Math.min(room, gap - 3 * w), top + height * minHeight);
  const inside = (value: number, size: number, edge = 8 * w) => Math.max(edge, Math.min(size - edge, value));
  // A narrow target, such as a button, is highlighted up to the screen's edge.
  const side = box.width < width / 2 ? -3 * w : undefined;
  return {
    left: inside(box.left - origin.left - room, width, side),
    right: inside(box.right - origin.left + room, width, side),
    top: inside(top, height),
    bottom: inside(Math.min(bottom, height * (bottomLimit ?? 1)), height),
  };
}
