import { useState } from 'react';
import { Carousel } from '@/app/core/widgets/carousel';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { Icon } from '@/app/core/widgets/icon';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import arrow from '@/assets/images/arrow_down.svg?raw';
import right from '@/assets/images/arrow_right.svg?raw';
import baby from '@/assets/images/group_kinds/baby.webp';
import daily from '@/assets/images/group_kinds/daily.webp';
import delivery from '@/assets/images/group_kinds/delivery.webp';
import drinks from '@/assets/images/group_kinds/drinks.webp';
import frozen from '@/assets/images/group_kinds/frozen.webp';
import fruit from '@/assets/images/group_kinds/fruit.webp';
import grain from '@/assets/images/group_kinds/grain.webp';
import noodles from '@/assets/images/group_kinds/noodles.webp';
import paper from '@/assets/images/group_kinds/paper.webp';
import pets from '@/assets/images/group_kinds/pets.webp';
import snacks from '@/assets/images/group_kinds/snacks.webp';
import vegetables from '@/assets/images/group_kinds/vegetables.webp';
import css from './community_group_buying_page.module.css';

const banners = [
  ['社区团购', '拼拼 更实惠', '马上拼团'],
  ['今日鲜蔬', '好货送到家', '立即抢购'],
  ['爆款饮品', '省心省钱省时间', '去看看'],
];
const kinds = [
  [
    ['时令水果', fruit],
    ['蔬菜生鲜', vegetables],
    ['粮油调味', grain],
    ['纸品家清', paper],
    ['方便速食', noodles],
    ['休闲零食', snacks],
    ['酒水饮料', drinks],
  ],
  [
    ['宠物用品', pets],
    ['日用百货', daily],
    ['母婴优选', baby],
    ['冷冻速食', frozen],
  ],
];
const orders = ['距离优先', '好评优先', '限量优先', '底价优先'];

/** A static page that shows what group buying looks like, for estates without any. */
export function CommunityGroupBuyingPage() {
  const [keyword] = useState(() => new TextController());
  const [order, setOrder] = useState(orders[0]);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="社区团购"
        backgroundColor="transparent"
        actions={
          <span className={css.estate}>
            澄屿花园
            <Icon svg={arrow} size={16} />
          </span>
        }
      />
      <div className={css.search}>
        <SearchLine controller={keyword} hintText="搜索商家、商品名称" />
      </div>
      <ScrollView className="grow">
        <Carousel loop autoplay dots="below">
          {banners.map(([title, text, more]) => (
            <div key={title}>
              <div className={css.banner}>
                <b>{title}</b>
                {text}
                <i>{more}</i>
                <img src={delivery} alt="" />
              </div>
            </div>
          ))}
        </Carousel>
        <div className={css.panel}>
          <Carousel dots="below">
            {kinds.map((page) => (
              <div key={page[0]?.[0]} className={css.grid}>
                {page.map(([name, picture]) => (
                  <span key={name}>
                    <img src={picture} alt="" />
                    {name}
                  </span>
                ))}
              </div>
            ))}
          </Carousel>
        </div>
        <p className={css.address}>
          <span className="tag warm">自提点</span>
          <span className="grow cut">拱墅区滨河路***18号</span>
          <Icon svg={right} size={18} />
        </p>
        <section className={css.section}>
          <h2>秒杀专区</h2>
          <p>暂无商品</p>
          <small>
            查看更多
            <Icon svg={arrow} size={14} />
          </small>
        </section>
        <section className={css.section}>
          <h2>精选团购</h2>
          <FilterBar
            filters={orders.map((name) => ({
              name,
              isOn: name === order,
              onTap: () => setOrder(name),
              hasArrow: true,
            }))}
          />
          <p>暂无商品</p>
        </section>
      </ScrollView>
    </div>
  );
}
