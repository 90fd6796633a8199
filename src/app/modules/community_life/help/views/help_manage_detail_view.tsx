/*
 * Shows a publisher their own help request, with its payments and the neighbours who applied, and
 * lets them answer applicants, close the request or finish it. The controller's `page` says which
 * sections this kind of page has, and its show flags decide on the close and finish buttons.
 * Details, applicants and payments load separately, but the latter two are drawn only if the
 * details aren't missing. Pulling down and returning to the page refresh them through the
 * controller.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { useEntry } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import {
  applicationStates,
  type HelpManageBalanceModel,
  type HelpManageResponseModel,
} from '@/app/data/models/around_help';
import { errorTexts } from '../../error_texts';
import { HelpManageDetailController } from '../controllers/help_manage_detail_controller';
import { HelpHeader } from '../widgets/help_header';
import { MessageItem } from '../widgets/message_item';
import { ResponseList } from '../widgets/response_list';
import css from './help_manage_detail_view.module.css';

export const HelpManageDetailView = observer(function HelpManageDetailView() {
  const entry = useEntry();
  // Built inside the function given to `useState`, so that renders share one controller and the
  // effect below doesn't subscribe again each time.
  const [own] = useState(() => new HelpManageDetailController(entry));
  // Neighbours may have applied or signed in meanwhile.
  useEffect(() => onReturn(entry, own.refresh), [entry, own]);
  const { page, detail, applied, balances } = own;
  const close = own.showCloseAction && (
    <button type="button" onClick={own.closeProject}>
      关闭求助
    </button>
  );
  // If the details fail to load, the other sections are hidden, as they would show the same error.
  const isMissing = detail.error !== '' && !detail.value;
  // A refresh that fails after the details were loaded doesn't hide the other sections, as
  // `isMissing` also requires that there is no value. The hint about the settlement code depends
  // on the rows: it appears if at least one has "结算码" in its content, so that wording has to match
  // what the server sends.
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={page.title} actions={close} />
      <ScrollView className="grow" onRefresh={own.refresh}>
        <LoadedView of={detail} errorTexts={errorTexts} loading={<LoadingState shape="cards" rows={1} />}>
          {(value) => <HelpHeader help={value} />}
        </LoadedView>
        {page.hasMoney && !isMissing && (
          <Block title={page.hasHelpers ? '交易明细' : '退款/交易明细'}>
            {balances.value?.some(({ content }) => content.includes('结算码')) && (
              <p className={css.hint}>满意后把结算码告诉邻居，对方输入后就能收到报酬</p>
            )}
            <LoadedView of={balances} loading={<LoadingState rows={1} />}>
              {(rows) => <Money rows={rows} />}
            </LoadedView>
          </Block>
        )}
        {page.hasHelpers && !isMissing && (
          <ResponseList of={applied}>{(one) => <Helper own={own} helper={one} />}</ResponseList>
        )}
      </ScrollView>
      {own.showFinishAction && <BottomBtn text="完成求助" onTap={own.finishProject} />}
    </div>
  );
});

/** What has become of an application, as the publisher sees it. */
const answers: Record<number, string> = {
  [applicationStates.accepted]: '已同意，待签到',
  [applicationStates.refused]: '已驳回',
  [applicationStates.signedIn]: '已签到',
  [applicationStates.settled]: '已完成',
  [applicationStates.closed]: '项目已关闭',
};

interface HelperProps {
  own: HelpManageDetailController;
  helper: HelpManageResponseModel;
}

/**
 * Draws one applicant with either an answer or the two buttons, never both: the answer needs an
 * application that is decided or being processed, the buttons one that is waiting and not being
 * processed. A waiting application on a page that isn't open shows neither.
 */
const Helper = observer(function Helper({ own, helper }: HelperProps) {
  const { name, memberId, avatar, isWaiting } = helper;
  // True while an answer to this applicant is under way. It hides both buttons, so a second tap
  // can't send another answer in the meantime.
  const isPending = own.isPending(helper);
  // `state` comes first, and a 0 or missing one falls back to `responseState`: with 0 and
  // accepted, the text is "已同意，待签到". A state that `answers` doesn't list gives undefined, and the
  // footer is then left out.
  const answer = isPending ? '处理中' : answers[helper.state || helper.responseState];
  // Passes on the name and picture already at hand, so that the profile page has them before its
  // own request answers.
  const open = () => nav.push('/help/applicant/profile', { memberId, memberName: name, heading: avatar });
  return (
    <div className={css.helper}>
      <button type="button" onClick={open}>
        <MessageItem message={helper} mark={own.page.isOpen ? '申请人' : ''} whole />
      </button>
      {(!isWaiting || isPending) && answer && (
        <footer>
          <small>{answer}</small>
        </footer>
      )}
      {own.page.isOpen && isWaiting && !isPending && (
        <footer>
          <button type="button" className="btn low danger line" onClick={() => own.refuse(helper)}>
            驳回
          </button>
          <button type="button" className="btn low" data-deliberate onClick={() => own.agree(helper)}>
            同意
          </button>
        </footer>
      )}
    </div>
  );
});

/**
 * A row without an amount shows its `content` in that place, which is how a settlement code gets
 * to the publisher. The time is cut to the minute, and left out if there is none. Keys by index
 * suit these rows because they hold no state of their own.
 */
const Money = ({ rows }: { rows: HelpManageBalanceModel[] }) =>
  rows.length === 0 ? (
    <p className={css.empty}>暂无交易明细</p>
  ) : (
    rows.map(({ displayName, createTime, money, content }, i) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: two payments can be alike
      <div key={i} className={`num ${css.money}`}>
        <span>
          {displayName}
          {createTime && <small>{createTime.slice(0, 16)}</small>}
        </span>
        <b>{money ? `￥${money}` : content}</b>
      </div>
    ))
  );
