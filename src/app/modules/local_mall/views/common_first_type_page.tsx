import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { IconGrid } from '@/app/core/widgets/icon_grid';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import css from './mall.module.css';

/** All categories and subcategories of the products that shops sell. */
export const CommonFirstTypePage = observer(function CommonFirstTypePage() {
  const { types } = useController(LocalMallLogic).storeGroup;
  return (
    <div className={`screen ${css.page} ${css.goods}`}>
      <CommonAppBar title={String(useEntry().arg('title') ?? '') || '全部分类'} />
      <ScrollView className="grow" onRefresh={types.refresh}>
        <LoadedView of={types} loading={<LoadingState shape="cards" />}>
          {(all) =>
            all.length === 0 ? (
              <EmptyState text="暂无类别" />
            ) : (
              all.map(({ id: firstTypeId, name, children }) => (
                <Block key={String(firstTypeId)} title={name}>
                  <IconGrid
                    items={children.map((child) => ({ title: child.name, icon: child.image, id: child.id }))}
                    columns={5}
                    iconSize={40}
                    onTap={({ title, id: secondTypeId }) =>
                      nav.push('/mall/common-second-type', { firstTypeId, secondTypeId, title })
                    }
                  />
                </Block>
              ))
            )
          }
        </LoadedView>
      </ScrollView>
    </div>
  );
});
