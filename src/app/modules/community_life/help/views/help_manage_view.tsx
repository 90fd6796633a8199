import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { Chips } from '@/app/core/widgets/chips';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { OrderCard } from '@/app/core/widgets/goods/order_card';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import {
  applicationStates,
  applicationStateTexts,
  type HelpProjectModel,
  projectStates,
  projectStateTexts,
} from '@/app/data/models/around_help';
import type { HelpManageTab } from '@/app/data/providers/around_help';
import { errorTexts } from '../../error_texts';
import { HelpManageController, type HelpProjects, onProjectTap } from '../controllers/help_manage_controller';
import { openPublish } from '../controllers/open_help';
import css from './around_help_apply_view.module.css';

export const HelpManageView = observer(function HelpManageView() {
  const { tab, select, sides } = useController(HelpManageController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="求助管理" />
      <Tabs words={['我发布的', '我申请的']} chosen={tab} onChoose={select}>
        {(side) => <Projects projects={sides[side] as HelpProjects} />}
      </Tabs>
    </div>
  );
});

const Projects = observer(function Projects({ projects }: { projects: HelpProjects }) {
  const { side, filters, chosen, selectFilter, list } = projects;
  // An empty list suggests the next filter, as its requests have probably moved on to that state.
  const other = side === 'published' ? (chosen + 1) % filters.length : 0;
  const otherWord = other !== chosen && filters[other]?.[0];
  const onward =
    side === 'published'
      ? { word: '发布求助', open: openPublish }
      : { word: '看看周边求助', open: () => nav.push('/welfare/arount/assist/home') };
  return (
    <div className="screen">
      <Chips words={filters.map(([word]) => word)} chosen={chosen} onChoose={selectFilter} />
      <ScrollView className="grow" onRefresh={list.refresh}>
        <InfiniteList
          list={list}
          columns={1}
          errorTexts={errorTexts}
          itemBuilder={(project) => <HelpProjectCard side={side} project={project} />}
          empty={
            <EmptyState text={side === 'published' ? '暂无发布求助' : '暂无申请记录'}>
              <button type="button" className="btn low" onClick={onward.open}>
                {onward.word}
              </button>
              {otherWord && (
                <button type="button" className="btn low quiet line" onClick={() => selectFilter(other)}>
                  看看{otherWord}
                </button>
              )}
            </EmptyState>
          }
        />
      </ScrollView>
    </div>
  );
});

const { cancelled, refunded, ended } = projectStates;
const over = [cancelled, refunded, ended];
const { cancelled: withdrawn, refused, settled, closed } = applicationStates;
const overForHelpers = [withdrawn, refused, settled, closed];

const HelpProjectCard = ({ side, project }: { side: HelpManageTab; project: HelpProjectModel }) => {
  const { typeText, price, memberName, createTime } = project;
  const isMine = side === 'published';
  const publisher = isMine && price ? [] : [`发布者：${memberName || '-'}`];
  const time = createTime.slice(0, 16);
  const lines = isMine
    ? [`已通过：${project.realPeople}/${project.needPeople}人`, `发布时间：${time}`]
    : [`申请时间：${time}`];
  return (
    <OrderCard
      who={typeText}
      status={
        (isMine ? projectStateTexts[project.state] : applicationStateTexts[project.responseState]) ?? ''
      }
      isOver={isMine ? over.includes(project.state) : overForHelpers.includes(project.responseState)}
      image={project.firstPic}
      title={project.title}
      lines={[...publisher, ...lines]}
      price={price}
      onTap={() => onProjectTap(side, project)}
    />
  );
};
