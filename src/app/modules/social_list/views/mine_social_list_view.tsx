import { useController } from '@/app/core/navigation/use_controller';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { FindFriends } from '@/app/modules/pet_manager/widgets/find_friends';
import arrow from '@/assets/images/arrow_right.svg?raw';
import { MineSocialListController } from '../controllers/mine_social_list_controller';
import css from './mine_social_list_view.module.css';

export function MineSocialListView() {
  const list = useController(MineSocialListController);
  const { label, people } = list;
  return (
    <div className="screen">
      <CommonAppBar title={label} />
      <ScrollView className={`grow ${css.list}`} onRefresh={people.refresh}>
        <InfiniteList
          list={people}
          columns={1}
          gap={0}
          loading={<LoadingState shape="people" />}
          empty={
            <EmptyState text={`暂无${label}`}>
              <FindFriends />
            </EmptyState>
          }
          itemBuilder={(person) => (
            <button
              type="button"
              className={`row press ${css.person}`}
              onClick={() => list.openProfile(person)}
            >
              <FallbackPicture className="face" src={person.avatar} />
              <span className="grow">
                <b className="t cut">{person.name || '未设置昵称'}</b>
                <span className="s num cut">{maskPhoneNumber(person.phone) || '未绑定手机号'}</span>
              </span>
              <Icon svg={arrow} />
            </button>
          )}
        />
      </ScrollView>
    </div>
  );
}
