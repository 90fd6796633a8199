/*
 * Shows a resident their own application to help someone, with what has become of it and what to
 * do next. The application's state picks the hint and mark at the top and the button at the
 * bottom, each from a table. The application and the request it belongs to are loaded separately,
 * and the second adds the header, the start time and the way to the place. Pulling down and
 * returning to the page both refresh.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { onReturn } from '@/app/core/navigation/on_return';
import { useEntry } from '@/app/core/navigation/use_controller';
import { dial } from '@/app/core/utils/outside_apps';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FactButton, Facts } from '@/app/core/widgets/goods/facts';
import { type OrderMark, OrderStatus } from '@/app/core/widgets/goods/order_status';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import {
  applicationStates,
  applicationStateTexts,
  type HelpManageApplyDetailModel,
} from '@/app/data/models/around_help';
import { errorTexts } from '../../error_texts';
import { HelpManageApplyController } from '../controllers/help_manage_apply_controller';
import { HelpHeader, openHelpPlace } from '../widgets/help_header';
import { MessageItem } from '../widgets/message_item';
import { ResponseList } from '../widgets/response_list';

/**
 * Taken out by name so that they can serve as computed keys in the tables of this file.
 */
const { waiting, cancelled, accepted, refused, signedIn, settled, closed } = applicationStates;

/** What the top of the page shows below the state of the application. */
const statuses: Record<number, { hint?: string; mark?: OrderMark }> = {
  [waiting]: { hint: '帮助申请中，请您耐心等待回复~', mark: 'waiting' },
  [cancelled]: { hint: '您取消了帮助申请，感谢您的申请~', mark: 'ended' },
  [accepted]: { hint: '请前往标记位置签到~', mark: 'waiting' },
  [refused]: { hint: '帮助已被发布人驳回，感谢您的申请', mark: 'ended' },
  [signedIn]: { hint: '任务完成后，联系发布人进行结算', mark: 'waiting' },
  [settled]: { hint: '帮助已完成' },
  [closed]: { mark: 'ended' },
};

/**
 * Serves two routes. The one for completed applications changes the title and adds the list of
 * messages, once the application itself has loaded.
 */
export const HelpManageApplyView = observer(function HelpManageApplyView() {
  const entry = useEntry();
  // The function passed to `useState` runs on the first render only, so one controller lives as
  // long as the page. Building it directly in the body would make a new one on each render and
  // lose what had been loaded.
  const [page] = useState(() => new HelpManageApplyController(entry));
  // The publisher may have answered while the resident was elsewhere.
  useEffect(() => onReturn(entry, page.refresh), [entry, page]);
  const isOver = entry.name === '/help/manage/apply-complete';
  const { applyDetail } = page;
  // Just the states in which the resident can act have an entry: cancel while waiting, sign in
  // once accepted, settle once signed in.
  const buttons: Record<number, [string, () => void]> = {
    [waiting]: ['取消申请', page.cancelApply],
    [accepted]: ['去签到', page.signApply],
    [signedIn]: ['进行结算', page.settleApply],
  };
  // A state without an entry gives an empty array, so `text` is undefined and the bottom button is
  // left out.
  const [text, act] = buttons[applyDetail.value?.responseState ?? 0] ?? [];
  return (
    <div className="screen" style={{ background: 'var(--page-grey)' }}>
      <CommonAppBar title={isOver ? '求助完成' : '求助详情'} />
      <ScrollView className="grow" onRefresh={page.refresh}>
        <LoadedView
          of={applyDetail}
          errorTexts={errorTexts}
          loading={<LoadingState shape="cards" rows={3} />}
        >
          {(value) => <Application application={value} page={page} />}
        </LoadedView>
        {isOver && applyDetail.value && (
          <ResponseList of={page.applied}>{(one) => <MessageItem message={one} whole />}</ResponseList>
        )}
      </ScrollView>
      {text && <BottomBtn text={text} onTap={act} />}
    </div>
  );
});

interface Props {
  application: HelpManageApplyDetailModel;
  page: HelpManageApplyController;
}

/**
 * Gets a loaded application, so its own fields can be read directly. The request in `page.detail`
 * may still be loading or have failed, and what depends on it is left out until it's there.
 */
const Application = observer(function Application({ application, page }: Props) {
  const { circumCode, memberName, phone, address, responseState, helpMsg } = application;
  const { earned } = page;
  const isSettled = responseState === settled;
  // What was earned is asked for once the application is settled. If a refresh turns signed in
  // into settled while the page is open, `isSettled` changes and the effect runs again.
  useEffect(() => {
    if (isSettled) earned.open();
  }, [isSettled, earned]);
  const help = page.detail.value;
  // Needs both the request, which `openHelpPlace` takes, and an address to show beside the button.
  // Either one missing leaves a falsy value in the row instead of a button.
  const way = help && address && <FactButton text="地图" onTap={() => openHelpPlace(help)} />;
  const call = phone && <FactButton text="拨打" onTap={() => dial(phone, phone)} />;
  // A missing phone number is explained by state: while waiting, the row says that it appears
  // after approval, and in other states it shows "-". The start time is undefined until the
  // request has loaded, and the pay has no amount to show until `earned` holds one.
  return (
    <>
      <OrderStatus status={applicationStateTexts[responseState] ?? ''} {...statuses[responseState]} />
      <LoadedView of={page.detail} loading={<LoadingState shape="cards" rows={1} />}>
        {(help) => <HelpHeader help={help} />}
      </LoadedView>
      <Block>
        <Facts
          lines={[
            ['订单编号', circumCode || '-'],
            ['发布人', memberName || '-'],
            ['联系电话', phone || (responseState === waiting ? '同意后显示' : '-'), call],
            ['地址', address || '-', way],
            ['开始时间', help?.startTime.slice(0, 16)],
            ['得到报酬', earned.value && `￥${earned.value}`],
          ]}
        />
      </Block>
      {helpMsg?.content && (
        <Block title="留言消息">
          <MessageItem message={helpMsg} whole />
        </Block>
      )}
    </>
  );
});
