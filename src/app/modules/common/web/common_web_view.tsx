import { useEffect, useState } from 'react';
import { page } from '@/app/core/navigation/entry';
import { useEntry } from '@/app/core/navigation/use_controller';
import { ScanUrlUtils } from '@/app/core/utils/scan_url_utils';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { afterPaint } from '@/platform/clock';
import css from './common_web_view.module.css';

/** All that a web page needs, but not the window: it must not take the app's place. */
const rights =
  'allow-scripts allow-forms allow-modals allow-popups allow-popups-to-escape-sandbox allow-downloads';

/** A page from the app's own address could reach into the app; any other may keep its own cookies and storage. */
const sandboxFor = ({ origin }: URL) => (origin === location.origin ? rights : `${rights} allow-same-origin`);

/** A web page inside the app, under the title that the opener gave it. */
function CommonWebView() {
  const entry = useEntry();
  const [isLoading, setLoading] = useState(true);
  // The page itself comes first: a frame for another document takes a while to make.
  const [hasFrame, setFrame] = useState(false);
  useEffect(() => afterPaint(() => setFrame(true)), []);
  const title = String(entry.arg('title') ?? '') || '详情';
  const url = ScanUrlUtils.tryParseHttpUrl(String(entry.arg('url') ?? ''));
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} />
      {isLoading && url && <i className={css.progress} role="progressbar" aria-label="加载中" />}
      {url && hasFrame && (
        <iframe title={title} src={url.href} sandbox={sandboxFor(url)} onLoad={() => setLoading(false)} />
      )}
      {!url && <p className="state">页面加载失败</p>}
    </div>
  );
}

export default page(CommonWebView);
