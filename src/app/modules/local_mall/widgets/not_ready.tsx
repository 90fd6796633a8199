import { mallTab, openMainTab } from '@/app/core/navigation/main_tabs';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { EmptyState } from '@/app/core/widgets/states';
import css from '../views/mall.module.css';

/** Shown in place of a page that was opened without the arguments it needs. */
export const NotReady = ({ title = '本地商圈' }: { title?: string }) => (
  <div className={`screen ${css.page}`}>
    <CommonAppBar title={title} />
    <EmptyState text="商品信息暂未准备好，请返回后重新打开">
      <button type="button" className="btn low" onClick={() => openMainTab(mallTab)}>
        去本地商圈看看
      </button>
    </EmptyState>
  </div>
);
