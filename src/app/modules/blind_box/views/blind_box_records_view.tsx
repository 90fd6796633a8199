import { observer } from 'mobx-react-lite';
import { type MouseEvent, useState } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { askBelow } from '@/app/core/widgets/choice_menu';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import type { BlindBoxWin } from '@/app/data/models/blind_box_models';
import arrow from '@/assets/images/arrow_right.svg?raw';
import clockIcon from '@/assets/images/blind_box/clock.svg?raw';
import close from '@/assets/images/icon_white_close.svg?raw';
import search from '@/assets/images/search.svg?raw';
import { BlindBoxRecordsController, type BlindBoxWinSort } from '../controllers/blind_box_records_controller';
import css from './blind_box_records_view.module.css';

const sorts: { value: BlindBoxWinSort; label: string }[] = [
  { value: 'original', label: '排序' },
  { value: 'newest', label: '最新' },
  { value: 'oldest', label: '最早' },
  { value: 'reward', label: '奖金' },
];

export const BlindBoxRecordsView = observer(function BlindBoxRecordsView() {
  const wins = useController(BlindBoxRecordsController);
  const { records, query, sort, statusFilter, visibleRecords } = wins;
  const chooseSort = async ({ currentTarget }: MouseEvent) => {
    wins.sort = (await askBelow(currentTarget, { options: sorts, chosen: sort })) ?? wins.sort;
  };
  const chooseStatus = async ({ currentTarget }: MouseEvent) => {
    const options = ['', ...wins.statuses].map((value) => ({ value, label: value || '全部状态' }));
    wins.statusFilter =
      (await askBelow(currentTarget, { options, chosen: statusFilter })) ?? wins.statusFilter;
  };
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="中奖记录" />
      <div className={css.filters}>
        <button type="button" className="reach" onClick={chooseSort}>
          {sorts.find(({ value }) => value === sort)?.label}
          <Icon svg={arrow} size={14} color="currentColor" />
        </button>
        <button type="button" className="reach" onClick={chooseStatus}>
          <span className="cut">{statusFilter || '全部状态'}</span>
          <Icon svg={arrow} size={14} color="currentColor" />
        </button>
        <TextField controller={query} hintText="输入编号查询" actionKey="search" />
        {query.text ? (
          <button type="button" className="reach" aria-label="清空查询" onClick={query.clear}>
            <Icon svg={close} size={18} color="var(--hint)" />
          </button>
        ) : (
          <Icon svg={search} size={18} color="var(--hint)" />
        )}
      </div>
      <ScrollView className="grow" onRefresh={records.refresh}>
        <LoadedView
          of={records}
          loading={<LoadingState shape="cards" rows={3} />}
          errorTexts={{ retryText: '重新加载' }}
        >
          {(all) =>
            visibleRecords.length > 0 ? (
              visibleRecords.map((win) => (
                <Card key={`${win.issue} ${win.time} ${win.issueList[0]}`} win={win} />
              ))
            ) : (
              <EmptyState text={all.length > 0 ? '暂无匹配的中奖记录' : '暂无中奖记录'} />
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});

const few = 5;

const Card = ({ win }: { win: BlindBoxWin }) => {
  const [isExpanded, setExpanded] = useState(false);
  const lines = [
    ['屿坊奖池奖金：', `¥${win.bonus}`, `已触发封顶奖金(¥${win.topBonus})`],
    ['获奖用户：', `${win.userName}(¥${win.claimedBonus})`, ''],
    ['普爱奖池奖金：', `¥${win.poolBBonus}`, `荣钥数量(${win.ryNum})`],
    ['触发封顶奖金普爱开奖荣钥：', win.topRyNum, ''],
  ];
  return (
    <article className={`num ${css.card}`}>
      <h2>
        第{win.issue}期
        {win.time && (
          <time>
            <Icon svg={clockIcon} size={14} />
            {win.time}
          </time>
        )}
      </h2>
      {lines.map(([label, value, note]) => (
        <p key={label}>
          <span>
            {label}
            <em>{value}</em>
          </span>
          {note && <small>{note}</small>}
        </p>
      ))}
      {win.status && <strong>{win.status}</strong>}
      {win.issueList.length > few && (
        <button
          type="button"
          className="reach"
          aria-expanded={isExpanded}
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? '收起' : '全部'}
          <Icon svg={arrow} size={14} color="currentColor" />
        </button>
      )}
      {win.issueList.length > 0 && (
        <ul>
          {win.issueList.slice(0, isExpanded ? undefined : few).map((code, i) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a code may come twice
            <li key={i}>{code}</li>
          ))}
        </ul>
      )}
    </article>
  );
};
