import { nav } from '@/app/core/navigation/navigator';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { toast } from '@/app/core/widgets/toast';
import ask from '@/assets/images/add_icon.webp';
import arrow from '@/assets/images/arrow_right.svg?raw';
import { examWords } from '../exams';
import css from './health_self_exam_view.module.css';

const ways = [
  ...Object.entries(examWords).map(([type, { title, icon }]) => ({
    title,
    icon,
    open: () => void nav.push('/health/self-exam/capture', { type }),
  })),
  { title: '中医问诊', icon: ask, open: () => toast('中医问诊功能开发中') },
];

/** Lets the resident choose one of the four diagnoses. */
export const HealthSelfExamView = () => (
  <div className="screen air">
    <CommonAppBar title="自测四诊" backgroundColor="none" />
    <ScrollView className={`grow ${css.body}`}>
      <h2>请选择诊断方式</h2>
      {ways.map(({ title, icon, open }) => (
        <button key={title} type="button" className="panel press" onClick={open}>
          <img src={icon} alt="" />
          <b className="grow">{title}</b>
          <Icon svg={arrow} />
        </button>
      ))}
    </ScrollView>
    <p className={css.note}>免责声明：本检测不作为医学诊断依据，不作为用药指导，仅供参考！</p>
  </div>
);
