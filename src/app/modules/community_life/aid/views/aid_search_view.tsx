import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SearchBar } from '@/app/core/widgets/search/search_bar';
import { EmptyState } from '@/app/core/widgets/states';
import { AidSearch } from '../controllers/aid_search';
import { openAidProject } from '../controllers/open_aid';
import { AidCard } from '../widgets/aid_card';
import { NoAid } from '../widgets/no_aid';

export const AidSearchView = observer(function AidSearchView() {
  const { text, word, projects, search } = useController(AidSearch);
  return (
    <div className="screen" style={{ background: 'var(--page-grey)' }}>
      <SearchBar controller={text} hint="搜索互帮互助项目" onSearch={search} opensKeyboard />
      <ScrollView className="grow" onRefresh={word ? projects.refresh : undefined}>
        {word ? (
          <InfiniteList
            list={projects}
            columns={1}
            itemBuilder={(project) => (
              <AidCard
                project={project}
                onTap={() => openAidProject(project)}
                onHelp={() => nav.push('/social/assist/help', project)}
              />
            )}
            empty={<NoAid text="暂无搜索结果" />}
          />
        ) : (
          <EmptyState text="请输入搜索内容" />
        )}
      </ScrollView>
    </div>
  );
});
