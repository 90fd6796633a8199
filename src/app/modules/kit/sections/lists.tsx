import { makeAutoObservable, when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { PagedList } from '@/app/core/utils/paged_list';
import { CardItem } from '@/app/core/widgets/card_item';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { toast } from '@/app/core/widgets/toast';
import { CardModel } from '@/app/data/models/card_model';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { wait } from '@/platform/clock';
import css from '../kit_view.module.css';

export const title = '分页列表';

const titles = [
  '小区的银杏黄了，傍晚散步刚刚好',
  '楼下新开的小火锅',
  '九成新儿童自行车，孩子长大了骑不了，自提优先',
];
const pictures = [
  'neighbourhood/estate-autumn',
  'dishes/hotpot',
  'goods/bouquet',
  'activities/picnic',
  'rooms/balcony',
];
const user = UserInfoModel.fromJson({
  ownerId: 1003,
  nickName: '老陈修修补补',
  avatar: '/files/avatars/repairman.webp',
});

const card = (id: number) =>
  new CardModel({
    id,
    title: titles[id % titles.length],
    image: `/files/${pictures[id % pictures.length]}.webp`,
    userInfo: id % 7 === 3 ? undefined : user,
    isShip: id % 6 === 2,
    price: id * 12.5,
    salePrice: id % 4 === 1 ? id * 15 : undefined,
    favoriteCount: id,
    likeCount: id * 3,
  });

/** 2,000 cards, from a server that is a little slow and fails when told to. */
class Cards {
  delay = 300;
  fails = false;
  /** Cards that the page adds before those of the list. */
  own: CardModel[] = [];
  readonly list = new PagedList(async (page, size) => {
    await wait(this.delay);
    if (this.fails) throw new Error('温馨提示:网络连接失败');
    const first = (page - 1) * size + 1;
    return { rows: Array.from({ length: size }, (_, i) => card(first + i)), total: 2000 };
  });

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get rows() {
    return [...this.own, ...this.list.items];
  }

  addOne() {
    const own = new CardModel({
      id: 3000 + this.own.length,
      title: '刚刚发布',
      image: `/files/${pictures[0]}.webp`,
    });
    this.own = [own, ...this.own];
  }
}

async function loadAll(cards: Cards) {
  cards.delay = 0;
  // The first page may still be on its way; until it is there, asking for more does nothing.
  await when(() => !cards.list.isLoading);
  while (cards.list.hasMore && !cards.list.error) await cards.list.loadMore();
  cards.delay = 300;
  toast(`${cards.list.items.length} 张`);
}

export default observer(function Lists() {
  const [cards] = useState(() => new Cards());
  const [columns, setColumns] = useState(2);
  return (
    <div className={css.stack}>
      <div className={css.flow}>
        <label>
          <input type="checkbox" onChange={(event) => (cards.fails = event.target.checked)} /> 断网
        </label>
        <button type="button" className="btn low quiet" onClick={() => setColumns(3 - columns)}>
          {columns === 2 ? '单列' : '双列'}
        </button>
        <button type="button" className="btn low quiet" onClick={cards.list.reload}>
          重新加载
        </button>
        <button type="button" className="btn low quiet" onClick={cards.addOne}>
          添一张
        </button>
        <button type="button" className="btn low quiet" onClick={() => loadAll(cards)}>
          全部载入
        </button>
      </div>
      <ScrollView onRefresh={cards.list.refresh} style={{ height: 600, background: 'var(--page-grey)' }}>
        <InfiniteList
          list={cards.list}
          rows={cards.rows}
          columns={columns}
          itemBuilder={(model) => (
            <CardItem
              model={model}
              onTap={() => toast(model.title)}
              showPrice={Number(model.id) % 2 === 0}
              showLike
            />
          )}
        />
      </ScrollView>
    </div>
  );
});
