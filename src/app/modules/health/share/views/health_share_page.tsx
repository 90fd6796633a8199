import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import unticked from '@/assets/images/health_share_check_mark.svg?raw';
import ticked from '@/assets/images/health_share_check_selected.svg?raw';
import download from '@/assets/images/health_share_download_card.webp';
import hero from '@/assets/images/health_share_family_hero.webp';
import data from '@/assets/images/health_share_feature_data.webp';
import medicine from '@/assets/images/health_share_feature_medicine.webp';
import warning from '@/assets/images/health_share_feature_warning.webp';
import phone from '@/assets/images/health_share_phone_card.webp';
import code from '@/assets/images/health_share_qr_card.webp';
import arrow from '@/assets/images/health_share_step_arrow.svg?raw';
import { HealthShareController } from '../controllers/health_share_controller';
import css from './health_share_page.module.css';

const features = [
  { icon: data, title: '数据共享', text: '家人档案共同维护' },
  { icon: warning, title: '异常提醒', text: '数据异常时时提醒' },
  { icon: medicine, title: '用药提醒', text: '用药情况远程监督' },
];

const steps = [
  { icon: code, text: '分享二维码邀请' },
  { icon: download, text: '下载登陆App' },
  { icon: phone, text: '扫二维码加入' },
];

export const HealthSharePage = observer(function HealthSharePage() {
  const { isAgreed, toggleAgreement, invite } = useController(HealthShareController);
  return (
    <div className="screen" style={{ background: 'var(--card)' }}>
      <CommonAppBar title="家庭健康管理" />
      <ScrollView className={`grow ${css.page}`}>
        <img className={css.hero} src={hero} alt="" />
        <ul className={css.features}>
          {features.map(({ icon, title, text }) => (
            <li key={title}>
              <img src={icon} alt="" />
              <b>{title}</b>
              {text}
            </li>
          ))}
        </ul>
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
      <button type="button" className={css.agreement} aria-pressed={isAgreed} onClick={toggleAgreement}>
        <Icon svg={isAgreed ? ticked : unticked} size={18} />
        申请对方同意我查看并管理其健康档案，有数据异常预警我
      </button>
      <BottomBtn text="立即邀请" onTap={invite} />
    </div>
  );
});
