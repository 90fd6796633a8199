import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { handleError } from '@/app/core/handle_error';
import { toast } from '@/app/core/widgets/toast';
import frame from '@/assets/images/health_family_scan_frame.webp';
import { clock } from '@/platform/clock';
import { readCode } from '@/platform/code_reader';
import type { Camera } from './camera';
import { CameraView } from './camera_view';
import css from './code_scanner.module.css';

interface Props {
  camera: Camera;
  /** Called once while a code stays in view, and again for the same code after the lens was closed. */
  onCode: (text: string) => void;
  /** QR codes by default; "any" also reads bar codes. */
  kinds?: 'qr' | 'any';
  /** Class of a page's own frame. It replaces the usual one, with the same size and position. */
  frameClass?: string;
  /** Drawn below the frame. */
  children?: ReactNode;
}

/** Milliseconds out of view after which the same code counts as a new one. */
const forgotten = 2000;

/** Reads codes from the camera's live picture. For pictures from the album, use `AlbumUtils.pickCode`. */
export const CodeScanner = observer(function CodeScanner({
  camera,
  onCode,
  kinds,
  frameClass,
  children,
}: Props) {
  const { live } = camera;
  const tell = useEffectEvent(onCode);
  useEffect(() => {
    if (!live) return;
    let cancel = () => {};
    let isWatching = true;
    // Since when the code is out of view. The time when it was last seen says less: a busy phone may not look for seconds.
    let last = { text: '', goneAt: Infinity };
    const look = async () => {
      try {
        const text = camera.video ? await readCode(camera.video, kinds) : '';
        if (!isWatching) return;
        const isNew = text && (text !== last.text || clock.now() - last.goneAt > forgotten);
        if (text) last = { text, goneAt: Infinity };
        else last.goneAt = Math.min(last.goneAt, clock.now());
        if (isNew) tell(text);
      } catch (error) {
        isWatching = false;
        handleError(error);
        toast('暂时无法识别二维码，请返回后重试');
      }
      if (isWatching) cancel = clock.after(200, look);
    };
    look();
    return () => {
      isWatching = false;
      cancel();
    };
  }, [camera, live, kinds]);
  return (
    <CameraView camera={camera}>
      {frameClass ? (
        <i className={`${css.frame} ${frameClass}`} />
      ) : (
        <img className={css.frame} src={frame} alt="" />
      )}
      <div className={css.below}>{children}</div>
    </CameraView>
  );
});
