import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { NavigatorView } from '@/app/core/navigation/navigator_view';
import { followSize } from '@/app/core/theme/scaling';
import { loadingUtils } from '@/app/core/utils/loading_utils';
import { SnackbarLayer } from '@/app/core/widgets/msg_snackbar';
import { ToastLayer } from '@/app/core/widgets/toast';

/** The frame around every page: the navigation stack, the veil while the app is busy, and the toasts. */
export function MyApp() {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => (box.current ? followSize(box.current) : undefined), []);
  return (
    <div ref={box} className="app">
      <NavigatorView />
      <LoadingVeil />
      <SnackbarLayer />
      <ToastLayer />
    </div>
  );
}

const LoadingVeil = observer(function LoadingVeil() {
  // Not shown over a call: a running request must not keep the resident from answering it.
  return loadingUtils.isLoading && !nav.page?.staysOnTop && <Veil />;
});

const Veil = observer(function Veil() {
  const [origin] = useState(() => nav.top);
  const { isHolding } = loadingUtils;
  // A veil that lets taps through disappears as soon as another page or dialog is on top.
  if (!isHolding && nav.top !== origin) return null;
  return (
    <div className="loading-veil" data-yields={!isHolding} role="progressbar" aria-label="加载中">
      <i className="spin" />
    </div>
  );
});
