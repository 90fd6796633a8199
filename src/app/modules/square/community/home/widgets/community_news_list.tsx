import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { SquareCommunityHomeController } from '../controllers/square_community_home_controller';
import css from './community.module.css';

export const CommunityNewsList = observer(function CommunityNewsList() {
  const { noticeList, noNotices } = useController(SquareCommunityHomeController);
  return (
    <ScrollView className={css.content} onRefresh={noticeList.refresh}>
      <InfiniteList
        list={noticeList}
        columns={1}
        gap={13}
        empty={<EmptyState text={noNotices || '没有更多了'} />}
        endText={noNotices || undefined}
        errorTexts={{ retryText: '重新加载' }}
        itemBuilder={({ id, name, detail, createBy, createTime }) => (
          <button
            type="button"
            className={`press ${css.notice}`}
            onClick={() => nav.push('/square/community/info', id)}
          >
            <h2 className="cut">{name}</h2>
            <p className={css.text}>{detail}</p>
            <small className="num">
              {createBy}
              <time>{createTime.slice(0, 16)}</time>
            </small>
          </button>
        )}
      />
    </ScrollView>
  );
});
