import { useState } from 'react';
import { page } from '@/app/core/navigation/entry';
import { useEntry } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import css from './common_web_view.module.css';

/** A web page inside the app, under the title that the opener gave it. */
function CommonWebView() {
  const entry = useEntry();
  const [isLoading, setLoading] = useState(true);
  const title = String(entry.arg('title') ?? '') || '详情';
  const url = String(entry.arg('url') ?? '');
  const isWeb = /^https?:/.test(url);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={title} />
      {isLoading && isWeb && <i className={css.progress} role="progressbar" aria-label="加载中" />}
      {isWeb ? (
        <iframe title={title} src={url} onLoad={() => setLoading(false)} />
      ) : (
        <p className="state">页面加载失败</p>
      )}
    </div>
  );
}

export default page(CommonWebView);
