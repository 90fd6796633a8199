import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import house from '@/assets/images/health_action_home_care.webp';
import { AgreementRow } from '../../../share/widgets/agreement_row';
import { backHome } from '../controllers/back_home';
import { HealthScanCabinController } from '../controllers/health_scan_cabin_controller';
import css from './health_scan_cabin_view.module.css';
import join from './health_scan_join_view.module.css';

export const HealthScanCabinView = observer(function HealthScanCabinView() {
  const page = useController(HealthScanCabinController);
  const { cabin, isAgreed, toggleAgreement } = page;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="确认绑定健康小屋" />
      <ScrollView className="grow">
        <LoadedView of={cabin} errorTexts={{ title: '请求失败，请重试', retryText: '重新加载' }}>
          {({ name, address, devices }) => (
            <section className={`panel ${css.card}`}>
              <img src={house} alt="" />
              <dl>
                <dt>名称：</dt>
                <dd>{name}</dd>
                <dt>地址：</dt>
                <dd>{address || '--'}</dd>
                <dt>设备：</dt>
                <dd>{devices.join('、') || '--'}</dd>
              </dl>
              <p>提示：绑定后体检数据自动存入个人电子健康档案</p>
            </section>
          )}
        </LoadedView>
      </ScrollView>
      {cabin.value && (
        <>
          <AgreementRow text="我同意健康数据采集" isAgreed={isAgreed} onToggle={toggleAgreement} />
          <BottomBtn text="立即加入" onTap={page.joinNow} />
        </>
      )}
      <button type="button" className={join.leave} onClick={backHome}>
        暂不加入，返回首页
      </button>
    </div>
  );
});
