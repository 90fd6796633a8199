import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { IconGrid } from '@/app/core/widgets/icon_grid';
import { toast } from '@/app/core/widgets/toast';
import archive from '@/assets/images/health_action_archive.webp';
import exam from '@/assets/images/health_action_exam.webp';
import expert from '@/assets/images/health_action_expert.webp';
import homeCare from '@/assets/images/health_action_home_care.webp';
import monitor from '@/assets/images/health_action_monitor.webp';
import report from '@/assets/images/health_action_report.webp';
import selfCheck from '@/assets/images/health_action_self_check.webp';
import task from '@/assets/images/health_action_task.webp';
import bioEnergy from '@/assets/images/health_report_ai.webp';
import western from '@/assets/images/health_report_exam.webp';
import chinese from '@/assets/images/health_report_tcm.webp';
import yunqi from '@/assets/images/health_report_wuyun.webp';
import { HealthHomeController } from '../controllers/health_home_controller';
import css from './health_tools.module.css';

type Open = (home: HealthHomeController, title: string) => void;

interface Tool {
  title: string;
  icon: string;
  open: Open;
}

const tools: Tool[] = [
  { title: '自测四诊', icon: selfCheck, open: (home) => home.openSelfExam() },
  { title: '体检自传', icon: exam, open: (home) => home.openTool('/health/report') },
  { title: '健康任务', icon: task, open: (home) => home.openTool('/health/task') },
  { title: '居家养老', icon: homeCare, open: (home) => home.openMedication() },
  { title: '专家评估', icon: expert, open: (home) => home.openTool('/health/assess') },
  { title: '健康报告', icon: report, open: () => toast('健康报告功能开发中') },
  { title: '体征监测', icon: monitor, open: (home) => home.openTool('/health/sign') },
  { title: '档案信息', icon: archive, open: (home) => home.openArchive() },
];

/** The tools that are shown for a relative, in this order. */
const relativeOrder = ['体检自传', '体征监测', '专家评估', '档案信息'];
const relativeTools = relativeOrder.flatMap((name) => tools.filter(({ title }) => title === name));

const reportCards: Tool[] = [
  { title: '五运六气', icon: yunqi, open: (home, title) => home.openYunqi(title) },
  { title: '中医四诊', icon: chinese, open: () => toast('敬请期待') },
  { title: '西医体检', icon: western, open: (home) => home.openTool('/health/western-check') },
  { title: 'AI生物能', icon: bioEnergy, open: () => toast('敬请期待') },
];

interface Props {
  actions: Ref<HTMLDivElement>;
  reports: Ref<HTMLElement>;
}

/** Buttons for all other health pages of the selected member. */
export const HealthTools = observer(function HealthTools({ actions, reports }: Props) {
  const home = useController(HealthHomeController);
  return (
    <section className={css.panel}>
      <div ref={actions} className={css.actions}>
        <IconGrid
          items={home.selectedRelation.isSelf ? tools : relativeTools}
          columns={4}
          iconSize={38}
          onTap={({ open, title }) => open(home, title)}
        />
      </div>
      <section ref={reports} className={css.reports}>
        <h2 className="section">单项报告</h2>
        <div>
          {reportCards.map(({ title, icon, open }) => (
            <button key={title} type="button" className="press" onClick={() => open(home, title)}>
              <img src={icon} alt="" />
              {title}
            </button>
          ))}
        </div>
      </section>
    </section>
  );
});
