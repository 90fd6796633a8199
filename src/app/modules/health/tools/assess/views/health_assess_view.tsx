import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import avatar from '@/assets/images/health_assess_avatar.webp';
import diet from '@/assets/images/health_assess_icon_diet.webp';
import other from '@/assets/images/health_assess_icon_other.webp';
import overview from '@/assets/images/health_assess_icon_overview.webp';
import sport from '@/assets/images/health_assess_icon_sport.webp';
import cards from '../../cards.module.css';
import { HealthAssessController } from '../controllers/health_assess_controller';
import css from './health_assess_pages.module.css';

export const HealthAssessView = observer(function HealthAssessView() {
  const { assessment, showHistory, openHistory } = useController(HealthAssessController);
  return (
    <div className={`screen ${cards.cardBones} ${css.page}`}>
      <CommonAppBar
        title="健康评估"
        actions={
          showHistory && (
            <button type="button" onClick={openHistory}>
              历史记录
            </button>
          )
        }
      />
      <ScrollView className="grow" onRefresh={assessment.refresh}>
        <LoadedView of={assessment}>
          {({ leaderName, leaderTitle, scoreText, assessContent, suggEat, suggSport, suggOther }) => (
            <div className={cards.stack}>
              <header className={css.expert}>
                <img src={avatar} alt="" />
                <div className="grow">
                  <h2 className="cut">{leaderName || '健康管家'}</h2>
                  <p className="cut">{leaderTitle}</p>
                </div>
              </header>
              <section className={`${cards.card} ${css.score}`}>
                <h2>健康综合评分</h2>
                <p>
                  <b className="num">{scoreText}</b>分
                </p>
              </section>
              <Advice title="健康评估" icon={overview} text={assessContent} />
              <h2 className={css.heading}>健康建议</h2>
              <Advice title="饮食建议" icon={diet} text={suggEat} />
              <Advice title="运动建议" icon={sport} text={suggSport} />
              <Advice title="其他建议" icon={other} text={suggOther} />
            </div>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
});

interface AdviceProps {
  title: string;
  icon: string;
  text: string;
}

const Advice = ({ title, icon, text }: AdviceProps) => (
  <section className={`${cards.card} ${css.advice}`}>
    <h2>{title}</h2>
    <img src={icon} alt="" />
    <p>{text || '暂无内容'}</p>
  </section>
);
