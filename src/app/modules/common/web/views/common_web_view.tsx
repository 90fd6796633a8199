import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ErrorState } from '@/app/core/widgets/states';
import { afterPaint } from '@/platform/clock';
import { CommonWebController } from '../controllers/common_web_controller';
import css from './common_web_view.module.css';

export const CommonWebView = observer(function CommonWebView() {
  const web = useController(CommonWebController);
  const box = useRef<HTMLDivElement>(null);
  // Creating the web view takes a while, so the app's own page is painted first.
  useEffect(() => afterPaint(() => box.current && web.open(box.current)), [web]);
  return (
    <div className={`screen ${css.page}`} data-bare={!web.hasBar || undefined}>
      {web.hasBar && (
        <CommonAppBar title={web.foreignHost ? <Host name={web.foreignHost} /> : web.title || '详情'} />
      )}
      {web.isLoading && <i className={css.progress} role="progressbar" aria-label="加载中" />}
      <div ref={box} className={css.box} hidden={web.hasFailed} />
      {web.hasFailed && <ErrorState title="页面加载失败" onRetry={web.load} />}
    </div>
  );
});

/** Cuts long host names at their start. Only the end shows whose site it is; the rest can be anything. */
const Host = ({ name }: { name: string }) => (
  <span className={`cut ${css.host}`}>
    <bdi dir="ltr">{name}</bdi>
  </span>
);
