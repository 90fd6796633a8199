import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useEntry } from '@/app/core/navigation/use_controller';
import { Loaded } from '@/app/core/utils/loaded';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { toast } from '@/app/core/widgets/toast';
import type { AroundHelpApplicantModel } from '@/app/data/models/around_help';
import { getAroundHelpApplicants, idIn } from '@/app/data/providers/around_help';
import { errorTexts } from '../../error_texts';
import { MessageItem } from '../widgets/message_item';
import css from './around_help_response_list_view.module.css';

const open = ({ memberId, name: memberName, avatar: heading }: AroundHelpApplicantModel) =>
  memberId > 0
    ? nav.push('/help/applicant/profile', { memberId, memberName, heading })
    : toast('申请人信息不存在');

export const AroundHelpApplicantsView = observer(function AroundHelpApplicantsView() {
  const { args } = useEntry();
  const [applicants] = useState(() => new Loaded(() => getAroundHelpApplicants(idIn(args, 'circumId'))));
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="申请人" />
      <ScrollView className="grow" onRefresh={applicants.refresh}>
        <LoadedView of={applicants} loading={<LoadingState shape="cards" rows={3} />} errorTexts={errorTexts}>
          {(all) =>
            all.length === 0 ? (
              <EmptyState text="暂无申请人" />
            ) : (
              <div className={css.applicants}>
                {all.map((one) => (
                  <button
                    key={String(one.memberId) + one.createTime}
                    type="button"
                    className="press"
                    onClick={() => open(one)}
                  >
                    <MessageItem message={{ ...one, name: one.name || '申请人', children: [] }} />
                  </button>
                ))}
              </div>
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});
