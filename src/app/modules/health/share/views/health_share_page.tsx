import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import download from '@/assets/images/health_share_download_card.webp';
import phone from '@/assets/images/health_share_phone_card.webp';
import code from '@/assets/images/health_share_qr_card.webp';
import arrow from '@/assets/images/health_share_step_arrow.svg?raw';
import { HealthShareController } from '../controllers/health_share_controller';
import { AgreementRow } from '../widgets/agreement_row';
import { FamilyFeatures } from '../widgets/family_features';
import css from './health_share_page.module.css';

const steps = [
  { icon: code, text: '分享二维码邀请' },
  { icon: download, text: '下载登陆App' },
  { icon: phone, text: '扫二维码加入' },
];

export const HealthSharePage = observer(function HealthSharePage() {
  const { isAgreed, toggleAgreement, submitInvite } = useController(HealthShareController);
  return (
    <div className="screen" style={{ background: 'var(--card)' }}>
      <CommonAppBar title="家庭健康管理" />
      <ScrollView className={`grow ${css.page}`}>
        <FamilyFeatures />
        <section className={css.steps}>
          <h2>简单3步，帮家人管理档案</h2>
          <ol>
            {steps.map(({ icon, text }, i) => (
              <li key={text}>
                <img src={icon} alt="" />
                {i > 0 && <Icon svg={arrow} className={css.arrow} />}
                <b className="num">{i + 1}</b>
                {text}
              </li>
            ))}
          </ol>
        </section>
      </ScrollView>
      <AgreementRow
        text="申请对方同意我查看并管理其健康档案，有数据异常预警我"
        isAgreed={isAgreed}
        onToggle={toggleAgreement}
      />
      <BottomBtn text="立即邀请" onTap={submitInvite} />
    </div>
  );
});
