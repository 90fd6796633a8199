import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { TabLists } from '@/app/core/utils/tab_lists';
import { InfiniteList } from './infinite_list';
import type { Length } from './length';
import { ScrollView } from './scroll_view';
import type { ErrorTexts } from './states';
import { Tabs } from './tabs';

interface Props<T> {
  of: TabLists<T>;
  /** Called instead of `of.select`, for taps that do more than select a tab. */
  onChoose?: (tab: number) => void;
  itemBuilder: (item: T) => ReactNode;
  /** Filters the rendered rows. */
  shows?: (item: T) => boolean;
  empty: ReactNode;
  /** Between the rows and around them. */
  gap?: Length;
  errorTexts?: ErrorTexts;
}

/** Tabs at the top of a page, each with a list of its own. */
export const ListTabs = observer(function ListTabs<T>({ of, onChoose = of.select, ...props }: Props<T>) {
  return (
    <Tabs
      words={of.tabs.map(({ word }) => word)}
      badges={of.tabs.map(({ badge }) => badge?.() ?? 0)}
      chosen={of.tab}
      onChoose={onChoose}
    >
      {(tab) => {
        const { list } = of.tabs[tab] ?? {};
        return (
          list && (
            <ScrollView className="grow" onRefresh={list.refresh}>
              <InfiniteList list={list} columns={1} {...props} />
            </ScrollView>
          )
        );
      }}
    </Tabs>
  );
});
