import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import type { Int64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { Block } from '@/app/core/widgets/block';
import { IconGrid } from '@/app/core/widgets/icon_grid';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import type { HomeServiceCategoryModel } from '@/app/data/models/home_service_models';
import { getHomeServiceSecondCategoryType } from '@/app/data/providers/home_service';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { goServiceList } from '../open_product';
import css from './service_categories.module.css';

/** The categories of home services in a column, with the subcategories of the chosen one beside it. */
export const ServiceCategories = observer(function ServiceCategories() {
  const { categories } = useController(LocalMallLogic).homeServices;
  const [chosenId, setChosenId] = useState<Int64>(0);
  return (
    <LoadedView of={categories}>
      {(all) => {
        const chosen = all.find(({ id }) => id === chosenId) ?? all[0];
        return (
          <div className={css.sides}>
            <nav>
              {all.map(({ id, name }) => (
                <button
                  key={String(id)}
                  type="button"
                  aria-pressed={id === chosen?.id}
                  onClick={() => setChosenId(id)}
                >
                  {name}
                </button>
              ))}
            </nav>
            {chosen && <Kinds key={String(chosen.id)} category={chosen} />}
          </div>
        );
      }}
    </LoadedView>
  );
});

const Kinds = observer(function Kinds({ category }: { category: HomeServiceCategoryModel }) {
  const [kinds] = useState(() => new Loaded(() => getHomeServiceSecondCategoryType(category.id)));
  return (
    <LoadedView of={kinds}>
      {(found) => (
        <Block title={category.name}>
          <IconGrid
            items={(found.length > 0 ? found : [category]).map(({ id, name, image }) => ({
              title: name,
              icon: image,
              id,
            }))}
            columns={3}
            iconSize={48}
            onTap={({ title, id }) => goServiceList(title, category.id, id)}
          />
        </Block>
      )}
    </LoadedView>
  );
});
