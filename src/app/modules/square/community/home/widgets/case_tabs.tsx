import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { SampleNote } from '@/app/core/widgets/page_note';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import { squareTracker } from '@/app/modules/square/behavior/square_behavior_tracker';
import { sampleComplaints } from '../../cases/property_complaints';
import { SquareCommunityHomeController } from '../controllers/square_community_home_controller';
import css from './community.module.css';

const words = ['待处理', '已处理'];

function useSegment(event: string) {
  const [tab, setTab] = useState(0);
  const choose = (next: number) => {
    if (next !== tab) squareTracker.trackAction('click', event, { name: words[next] });
    setTab(next);
  };
  return [tab, choose] as const;
}

export const MaintenanceRequestList = observer(function MaintenanceRequestList() {
  const { maintenanceLists, refreshMaintenanceRequests } = useController(SquareCommunityHomeController);
  const [tab, choose] = useSegment('切换报修状态');
  return (
    <>
      <div className={css.content}>
        <Tabs look="halves" words={words} chosen={tab} onChoose={choose}>
          {(opened) => {
            const list = maintenanceLists[opened];
            return (
              <ScrollView className="grow" onRefresh={refreshMaintenanceRequests}>
                {list && (
                  <InfiniteList
                    list={list}
                    columns={1}
                    gap={0}
                    errorTexts={{ retryText: '重新加载' }}
                    empty={<EmptyState text="暂无相关数据" />}
                    itemBuilder={(request) => (
                      <CaseCard
                        isHandled={opened === 1}
                        lines={[
                          ['故障类型：', request.faultType],
                          ['故障地址：', request.address],
                          ['报修详情：', request.description],
                        ]}
                        onTap={() => nav.push('/square/community/maintenance-request/detail', request)}
                      />
                    )}
                  />
                )}
              </ScrollView>
            );
          }}
        </Tabs>
      </div>
      {tab === 0 && (
        <BottomBtn text="我要报修" onTap={() => nav.push('/square/community/maintenance-request/report')} />
      )}
    </>
  );
});

export function PropertyComplaintList() {
  const [tab, choose] = useSegment('切换投诉状态');
  return (
    <>
      <div className={css.content}>
        <Tabs look="halves" words={words} chosen={tab} onChoose={choose}>
          {(opened) => (
            <ScrollView className="grow">
              <SampleNote what="投诉" />
              {sampleComplaints[opened]?.map((complaint, i) => (
                <CaseCard
                  // biome-ignore lint/suspicious/noArrayIndexKey: the samples are all alike
                  key={i}
                  isHandled={complaint.isHandled}
                  lines={[
                    ['投诉类型：', complaint.complaintType],
                    ['投诉地址：', complaint.address],
                    ['投诉详情：', complaint.description],
                  ]}
                  onTap={() => nav.push('/square/community/property-complaint/detail', complaint)}
                />
              ))}
            </ScrollView>
          )}
        </Tabs>
      </div>
      {tab === 0 && (
        <BottomBtn text="我要投诉" onTap={() => nav.push('/square/community/property-complaint/report')} />
      )}
    </>
  );
}

interface Props {
  lines: readonly [label: string, text: string][];
  isHandled: boolean;
  onTap: () => void;
}

const CaseCard = ({ lines, isHandled, onTap }: Props) => (
  <button type="button" className={`press ${css.case}`} onClick={onTap}>
    <dl className="grow">
      {lines.map(([label, text]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd>{text}</dd>
        </div>
      ))}
    </dl>
    <span data-handled={isHandled || undefined}>{isHandled ? '已处理' : '未处理'}</span>
  </button>
);
