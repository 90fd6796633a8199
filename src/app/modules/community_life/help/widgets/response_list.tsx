import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Block } from '@/app/core/widgets/block';
import { Chips } from '@/app/core/widgets/chips';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { LoadingState } from '@/app/core/widgets/states';
import type { HelpManageResponseModel } from '@/app/data/models/around_help';
import { type StateResponses, stateFilters } from '../controllers/state_responses';
import css from './response_list.module.css';

interface Props {
  of: StateResponses;
  children: (response: HelpManageResponseModel) => ReactNode;
}

export const ResponseList = observer(function ResponseList({ of, children }: Props) {
  const { responses, currentState, changeState } = of;
  return (
    <>
      <Chips
        className={css.states}
        words={stateFilters.map(([word]) => word)}
        chosen={currentState}
        onChoose={changeState}
      />
      <LoadedView of={responses} loading={<LoadingState shape="cards" rows={2} />}>
        {(rows) =>
          rows.length === 0 ? (
            <p className={css.empty}>暂无申请动态</p>
          ) : (
            rows.map((one) => (
              <Block key={String(one.id)} className={css.response}>
                {children(one)}
              </Block>
            ))
          )
        }
      </LoadedView>
    </>
  );
});
