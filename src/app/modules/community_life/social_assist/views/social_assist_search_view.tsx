import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SearchBar } from '@/app/core/widgets/search/search_bar';
import { EmptyState } from '@/app/core/widgets/states';
import { errorTexts } from '../../error_texts';
import { openSocialAssist } from '../controllers/open_social_assist';
import { SocialAssistSearchController } from '../controllers/social_assist_search_controller';
import { NoSocialAssist } from '../widgets/no_social_assist';
import { SocialAssistHomeCard } from '../widgets/social_assist_home_card';

export const SocialAssistSearchView = observer(function SocialAssistSearchView() {
  const { text, word, items, search } = useController(SocialAssistSearchController);
  return (
    <div className="screen" style={{ background: 'var(--page-grey)' }}>
      <SearchBar
        controller={text}
        hint="搜索互帮互助项目"
        maxLength={40}
        onSearch={search}
        cancels
        opensKeyboard
      />
      <ScrollView className="grow" onRefresh={word ? items.refresh : undefined}>
        {word ? (
          <InfiniteList
            list={items}
            columns={1}
            errorTexts={errorTexts}
            itemBuilder={(project) => (
              <SocialAssistHomeCard
                project={project}
                onTap={() => openSocialAssist(project)}
                onHelp={() => nav.push('/social/assist/help', project)}
              />
            )}
            empty={<NoSocialAssist text="暂无搜索结果" />}
          />
        ) : (
          <EmptyState text="请输入搜索内容" />
        )}
      </ScrollView>
    </div>
  );
});
