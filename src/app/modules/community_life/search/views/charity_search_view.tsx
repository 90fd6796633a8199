import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import type { Loaded } from '@/app/core/utils/loaded';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SearchBar } from '@/app/core/widgets/search/search_bar';
import { SearchedWords } from '@/app/core/widgets/search/searched_words';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import { CommunityActivityCard } from '../../activity/widgets/community_activity_card';
import { openActivityDetail } from '../../charity/controllers/charity_home_controller';
import { errorTexts } from '../../error_texts';
import { openHelp } from '../../help/controllers/open_help';
import { HelpRow } from '../../help/widgets/help_info';
import { CommunityOrgCard } from '../../org/widgets/community_org_card';
import { openSocialAssist } from '../../social_assist/controllers/open_social_assist';
import { NoSocialAssist } from '../../social_assist/widgets/no_social_assist';
import { SocialAssistHomeCard } from '../../social_assist/widgets/social_assist_home_card';
import { type CharityResults, CharitySearchController } from '../controllers/charity_search_controller';
import css from './charity_search_view.module.css';

const tabs: { word: string; show: (results: CharityResults) => ReactNode }[] = [
  {
    word: '组织',
    show: ({ organisations }) => (
      <Found of={organisations}>
        {(one) => <CommunityOrgCard key={String(one.id)} organisation={one} />}
      </Found>
    ),
  },
  {
    word: '活动',
    show: ({ activities }) => (
      <Found of={activities}>
        {(one) => (
          <CommunityActivityCard
            key={String(one.id)}
            activity={one}
            onTap={() => openActivityDetail(one.id)}
          />
        )}
      </Found>
    ),
  },
  {
    word: '救助',
    show: ({ projects }) => (
      <Found of={projects}>
        {(one) => (
          <SocialAssistHomeCard
            key={one.id}
            project={one}
            onTap={() => openSocialAssist(one)}
            onHelp={() => nav.push('/social/assist/help', one)}
          />
        )}
      </Found>
    ),
  },
  {
    word: '求助',
    show: ({ helps }) => (
      <Found of={helps}>
        {(one) => <HelpRow key={String(one.id)} help={one} onTap={() => openHelp(one)} />}
      </Found>
    ),
  },
];

export const CharitySearchView = observer(function CharitySearchView() {
  const search = useController(CharitySearchController);
  const { results } = search;
  return (
    <div className={`screen ${css.page}`} data-blank={search.isBlank}>
      <SearchBar
        controller={search.text}
        hint="搜索相关组织、活动"
        maxLength={40}
        onSearch={search.search}
        opensKeyboard
      />
      {results ? (
        <Tabs
          key={search.searches}
          words={tabs.map(({ word }) => word)}
          chosen={search.tab}
          onChoose={search.selectCategory}
        >
          {(tab) => tabs[tab]?.show(results)}
        </Tabs>
      ) : (
        <ScrollView className="grow">
          {search.history.words.length > 0 ? (
            <SearchedWords
              title="搜索记录"
              words={search.history.words}
              onTap={search.search}
              onRemove={search.history.remove}
            />
          ) : (
            <NoSocialAssist text="暂无搜索记录" />
          )}
        </ScrollView>
      )}
    </div>
  );
});

const Found = <T,>({ of, children }: { of: Loaded<T[]>; children: (one: T) => ReactNode }) => (
  <ScrollView className="grow" onRefresh={of.refresh}>
    <LoadedView of={of} errorTexts={errorTexts}>
      {(found) =>
        found.length > 0 ? (
          <div className={css.found}>{found.map(children)}</div>
        ) : (
          <EmptyState text="暂无相关内容" />
        )
      }
    </LoadedView>
  </ScrollView>
);
