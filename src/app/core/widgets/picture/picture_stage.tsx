/*
 * Paints the edited picture with its marks and turns touches into edits. PictureStage reads the
 * draft and the tool from the shared PictureEditing, has the picture recoloured, and hands the
 * result to Drawing, which copies it to its canvas and lays the marks over it. Under 裁剪 a crop
 * frame surrounds the canvas, which then gets no touch handlers; under other tools, touches are
 * converted to mark units and passed to the editing.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentProps, type PointerEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { ReactCrop } from 'react-image-crop';
import { tellSize } from '@/app/core/theme/tell_size';
import 'react-image-crop/dist/ReactCrop.css';
import { applyLooks, type Draft, drawOver } from './picture_draft';
import type { PictureEditing } from './picture_editing';
import css from './picture_editor.module.css';
import { markWidth, type Spot, stickerAt } from './picture_marks';

/** Largest size of the preview in pixels: sharp on phones, and small enough to be recoloured while a slider moves. */
const [shownWidth, shownHeight] = [1080, 2400];

/** The preview, on which the resident crops the picture, draws, and moves texts. */
export const PictureStage = observer(function PictureStage({ editing }: { editing: PictureEditing }) {
  const { draft, tool } = editing;
  const { picture, looks } = draft;
  const ratio = picture.width / picture.height;
  // Keeps to both limits: a picture of 1000 by 4000 has a ratio of 0.25, so the width is min(1080,
  // 600) = 600, which goes with a height of 2400.
  const width = Math.min(shownWidth, shownHeight * ratio);
  // Marks aren't among the dependencies, so a change to them alone is drawn over the canvas that
  // is already recoloured.
  const developed = useMemo(() => applyLooks(picture, looks, width), [picture, looks, width]);
  const view = <Drawing developed={developed} draft={draft} {...(tool !== '裁剪' && touches(editing))} />;
  return (
    <div ref={tellSize} className={css.stage}>
      {tool === '裁剪' ? (
        <ReactCrop
          key={`${ratio}`}
          crop={{ unit: '%', ...editing.area }}
          aspect={editing.aspect}
          keepSelection
          ruleOfThirds
          minWidth={40}
          minHeight={40}
          ariaLabels={labels}
          onChange={(_, area) => editing.select(area)}
        >
          {view}
        </ReactCrop>
      ) : (
        view
      )}
    </div>
  );
});

interface DrawingProps extends ComponentProps<'canvas'> {
  developed: HTMLCanvasElement;
  draft: Draft;
}

/** A component of its own, because the canvas is mounted anew, and empty, when the crop frame comes or goes. */
function Drawing({ developed, draft, ...touches }: DrawingProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useLayoutEffect(() => {
    const shown = canvas.current;
    if (!shown) return;
    // Setting the size empties a canvas even if the size stays the same, so earlier marks don't
    // remain under the new ones.
    Object.assign(shown, { width: developed.width, height: developed.height });
    shown.getContext('2d')?.drawImage(developed, 0, 0);
    drawOver(shown, draft);
  }, [developed, draft]);
  const ratio = draft.picture.width / draft.picture.height;
  return (
    <canvas
      ref={canvas}
      role="img"
      aria-label="图片"
      style={{ width: `min(var(--width), var(--height) * ${ratio})`, aspectRatio: ratio }}
      {...touches}
    />
  );
}

const labels = {
  cropArea: '裁剪范围',
  nwDragHandle: '左上角',
  nDragHandle: '上边',
  neDragHandle: '右上角',
  eDragHandle: '右边',
  seDragHandle: '右下角',
  sDragHandle: '下边',
  swDragHandle: '左下角',
  wDragHandle: '左边',
};

/** The finger's position on the picture, in units of `markWidth`. */
function spotOf({ clientX, clientY, currentTarget }: PointerEvent): Spot {
  const { left, top, width } = currentTarget.getBoundingClientRect();
  // Both axes are divided by the width, so that a unit is equally long in x and y. On a canvas
  // shown 400 pixels wide, a touch 100 from the left and 200 from the top gives [250, 500].
  const place = (along: number) => Math.round((along / width) * markWidth);
  return [place(clientX - left), place(clientY - top)];
}

function touches(editing: PictureEditing) {
  return {
    onPointerDown(event: PointerEvent<HTMLCanvasElement>) {
      // Moves and the release still arrive here when the finger slides off the canvas.
      event.currentTarget.setPointerCapture(event.pointerId);
      const spot = spotOf(event);
      // Finding a sticker needs a context to measure texts with. A touch beside all of them passes
      // -1 to `choose`.
      const context = event.currentTarget.getContext('2d');
      if (editing.tool === '画笔') editing.beginLine(spot);
      else if (context) editing.choose(stickerAt(context, editing.draft.marks, spot), spot);
    },
    onPointerMove: (event: PointerEvent) => editing.moveTo(spotOf(event)),
    onPointerUp: editing.endGesture,
    onPointerCancel: editing.endGesture,
  };
}
