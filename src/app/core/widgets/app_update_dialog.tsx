import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { openAppUpdateUrl } from '@/app/core/utils/app_update_launcher';
import type { AppUpdateCheck } from '@/app/data/models/app_update_check';
import css from './app_update_dialog.module.css';

/** Offers a newer version. A forced update blocks the app until it is installed: its dialog can't be closed. */
export const offerAppUpdate = (check: AppUpdateCheck): Promise<boolean | undefined> =>
  nav.dialog((close) => <AppUpdateDialog check={check} close={close} />, {
    dismissible: !check.forceUpdate,
  });

interface Props {
  check: AppUpdateCheck;
  close: Close<boolean>;
}

function AppUpdateDialog({ check, close }: Props) {
  const [launching, setLaunching] = useState(false);

  async function launchUpdate() {
    setLaunching(true);
    const launched = await openAppUpdateUrl(check.downloadUrl).finally(() => setLaunching(false));
    if (!launched) nav.dialog((done) => <UpdateFailureDialog close={done} />);
    else if (!check.forceUpdate) close(true);
  }

  return (
    <div className={css.dialog}>
      <header>
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d="M12 19V5m-6 6l6-6l6 6" />
        </svg>
        有新的版本可以体验
      </header>
      <h2>
        发现新版本
        <span className="tag">{check.versionName.trim() ? `v${check.versionName.trim()}` : '最新版本'}</span>
      </h2>
      <h3>更新内容</h3>
      <p className={css.notes}>
        {check.releaseNotes.trim() || '本次更新带来了更好的使用体验，建议及时更新。'}
      </p>
      <footer>
        {!check.forceUpdate && (
          <button type="button" className="btn quiet" disabled={launching} onClick={() => close(true)}>
            稍后再说
          </button>
        )}
        <button type="button" className="btn" disabled={launching} onClick={launchUpdate}>
          {launching ? <i className="spin" /> : '立即更新'}
        </button>
      </footer>
    </div>
  );
}

function UpdateFailureDialog({ close }: { close: Close }) {
  return (
    <div className={css.failure}>
      <i>!</i>
      <h2>更新失败</h2>
      <p>暂时无法打开应用商店，请稍后重试。</p>
      <button type="button" className="btn wide" onClick={() => close()}>
        知道了
      </button>
    </div>
  );
}
