import {
  type CSSProperties,
  createContext,
  type PointerEvent,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { AmapLocationService } from '@/app/core/libs/amap_location';
import {
  type MapPoint,
  metresPerPixel,
  type Offset,
  offsetBetween,
  pointAt,
} from '@/app/core/utils/map_projection';
import { preventFling } from '@/app/core/utils/prevent_fling';
import { Icon } from '@/app/core/widgets/icon';
import { useAutoRetry } from '@/app/core/widgets/use_auto_retry';
import pin from '@/assets/images/locate.svg?raw';
import css from './static_map.module.css';

interface Props {
  /** In GCJ-02, like all coordinates in the app. Zeros mean that there is no position, and so no map. */
  center: MapPoint;
  /** 15 shows a quarter of a town, 17 a few houses. */
  zoom?: number;
  /** Makes the map draggable. Called with the new centre when the finger is lifted. */
  onMove?: (center: MapPoint) => void;
  onTap?: (point: MapPoint) => void;
  /** `MapMarker` and `MapCircle`. */
  children?: ReactNode;
}

const View = createContext<{ center: MapPoint; zoom: number }>({
  center: { latitude: 0, longitude: 0 },
  zoom: 16,
});

/** The picture of a draggable map is this many pixels larger on each side, so that dragging it leaves no gap. */
const margin = 180;
const side = (length: number) => Math.round(Math.max(320, Math.min(1024, length)));

/** The current size of a map. The keyboard of the page before may still cover a part of it when it opens. */
export function useSize(box: RefObject<HTMLElement | null>) {
  const [size, setSize] = useState({ width: 0, height: 0 });
  useLayoutEffect(() => {
    const element = box.current as HTMLElement;
    const measure = () => setSize({ width: element.clientWidth, height: element.clientHeight });
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    measure();
    return () => observer.disconnect();
  }, [box]);
  return size;
}

/** A still map picture that fills its parent. It isn't scaled: markers are placed at one map pixel per CSS pixel. */
export function StaticMap({ center, zoom = 16, onMove, onTap, children }: Props) {
  const box = useRef<HTMLDivElement>(null);
  const size = useSize(box);
  const { latitude, longitude } = center;
  const view = useMemo(() => ({ center: { latitude, longitude }, zoom }), [latitude, longitude, zoom]);
  const hasPlace = latitude !== 0 && longitude !== 0;
  const extra = onMove ? 2 * margin : 0;
  const [pull, handlers] = useFinger(
    (by) => {
      if (!hasPlace) return;
      onMove?.(pointAt(center, { x: -by.x, y: -by.y }, zoom));
    },
    (at) => {
      const middle = { x: size.width / 2, y: size.height / 2 };
      if (hasPlace) onTap?.(pointAt(center, { x: at.x - middle.x, y: at.y - middle.y }, zoom));
    },
  );
  const isPullable = onMove !== undefined;
  useEffect(() => (isPullable ? preventFling(box.current) : undefined), [isPullable]);
  return (
    <div
      ref={box}
      className={css.map}
      style={{ '--x': `${onMove ? pull.x : 0}px`, '--y': `${onMove ? pull.y : 0}px` } as CSSProperties}
      data-pullable={onMove ? true : undefined}
      {...((onMove || onTap) && handlers)}
    >
      <View value={view}>
        {hasPlace && size.width > 0 ? (
          <Picture width={side(size.width + extra)} height={side(size.height + extra)} />
        ) : (
          <p className={css.note}>{!hasPlace && '暂无位置信息'}</p>
        )}
        {hasPlace && children}
      </View>
    </div>
  );
}

interface Shown extends MapPoint {
  zoom: number;
  url: string;
}

/** The last picture stays in its place until the next one is there. */
function Picture({ width, height }: { width: number; height: number }) {
  const { center, zoom } = useContext(View);
  const [shown, setShown] = useState<Shown>();
  const [failed, setFailed] = useState('');
  useAutoRetry(failed !== '', () => setFailed(''));
  const url = AmapLocationService.staticMapUrl({ ...center, width, height, zoom });
  const next: Shown = { ...center, zoom, url };
  const isOld = shown && shown.url !== url && shown.zoom === zoom;
  const pictures = (isOld ? [shown, next] : [next]).filter((picture) => picture.url !== failed);
  return (
    <>
      {pictures.map((picture) => {
        const { x, y } = offsetBetween(center, picture, zoom);
        return (
          <img
            key={picture.url}
            className={css.moving}
            src={picture.url}
            alt=""
            style={{ left: `calc(50% + ${x}px)`, top: `calc(50% + ${y}px)` }}
            onLoad={() => picture === next && setShown(next)}
            onError={() => setFailed(picture.url)}
          />
        );
      })}
      {failed === url && (
        <p className={css.note}>
          地图加载失败
          <button type="button" className="btn low" onClick={() => setFailed('')}>
            重试
          </button>
        </p>
      )}
      {!shown && failed !== url && <p className={css.note}>地图加载中...</p>}
    </>
  );
}

/** Placeholder for a map while its page is still loading. */
export const MapLoading = () => (
  <div className={css.map} role="progressbar" aria-label="加载中">
    <p className={css.note}>地图加载中...</p>
  </div>
);

/** Puts its children at a place on the map. Without `at`, they stay in the middle of the view while it is dragged. */
export function MapMarker({ at, children }: { at?: MapPoint; children: ReactNode }) {
  const { center, zoom } = useContext(View);
  const { x, y } = at ? offsetBetween(center, at, zoom) : { x: 0, y: 0 };
  return (
    <div
      className={`${css.marker} ${at ? css.moving : ''}`}
      style={{ left: `calc(50% + ${x}px)`, top: `calc(50% + ${y}px)` }}
    >
      {children}
    </div>
  );
}

/** A circle with a radius in metres. */
export function MapCircle({ at, radius }: { at?: MapPoint; radius: number }) {
  const { center, zoom } = useContext(View);
  const side = (2 * radius) / metresPerPixel((at ?? center).latitude, zoom);
  return (
    <MapMarker at={at}>
      <i className={css.circle} style={{ width: side, height: side }} />
    </MapMarker>
  );
}

/** A pin whose tip is at the point, teal unless another colour is asked for. */
export const MapPin = ({ color }: { color?: string }) => <Icon svg={pin} color={color} className={css.pin} />;

/** A blue dot for the middle of the map or the resident's own position. */
export const MapDot = () => <i className={css.dot} />;

/** Tells drags from taps of a single finger. Movements of up to 4 pixels count as a tap. */
function useFinger(onPulled: (by: Offset) => void, onTap: (at: Offset) => void) {
  const [pull, setPull] = useState<Offset>({ x: 0, y: 0 });
  const finger = useRef<{ id: number; x: number; y: number; isPulling: boolean }>(undefined);
  const end = () => {
    finger.current = undefined;
    setPull({ x: 0, y: 0 });
  };
  const handlers = {
    onPointerDown({ pointerId, clientX, clientY, currentTarget, target }: PointerEvent) {
      // Buttons on the map are pressed, not pulled.
      if (finger.current || (target as Element).closest('button')) return;
      finger.current = { id: pointerId, x: clientX, y: clientY, isPulling: false };
      currentTarget.setPointerCapture(pointerId);
    },
    onPointerMove({ pointerId, clientX, clientY }: PointerEvent) {
      const { current } = finger;
      if (current?.id !== pointerId) return;
      const by = { x: clientX - current.x, y: clientY - current.y };
      current.isPulling ||= Math.hypot(by.x, by.y) > 4;
      if (current.isPulling) setPull(by);
    },
    onPointerUp({ pointerId, clientX, clientY, currentTarget }: PointerEvent) {
      const { current } = finger;
      if (current?.id !== pointerId) return;
      end();
      const { left, top } = currentTarget.getBoundingClientRect();
      if (current.isPulling) onPulled({ x: clientX - current.x, y: clientY - current.y });
      else onTap({ x: clientX - left, y: clientY - top });
    },
    onPointerCancel({ pointerId }: PointerEvent) {
      if (finger.current?.id === pointerId) end();
    },
  };
  return [pull, handlers] as const;
}
