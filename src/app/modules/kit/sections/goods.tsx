import { useState } from 'react';
import { crystals } from '@/app/core/utils/point_names';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { Counter } from '@/app/core/widgets/element/counter';
import { AskButton } from '@/app/core/widgets/goods/ask_button';
import { CouponCard } from '@/app/core/widgets/goods/coupon_card';
import { KindStrip } from '@/app/core/widgets/goods/kind_strip';
import { Price } from '@/app/core/widgets/goods/price';
import { ProductCard } from '@/app/core/widgets/goods/product_card';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { ReviewFilter, ReviewItem } from '@/app/core/widgets/goods/review_item';
import { Switch } from '@/app/core/widgets/switch';
import { toast } from '@/app/core/widgets/toast';
import { LocalMallCouponModel } from '@/app/data/models/local_mall_coupon_model';
import { mallProduct } from '@/app/data/models/mall_product';
import shop from '@/assets/images/health_tab_mall_d.svg?raw';

export const title = '商品与购买';

const picture = (name: string) => `/files/${name}.webp`;
const kinds = [
  { id: 1, name: '日常保洁', image: picture('categories/cleaning') },
  { id: 2, name: '家电维修', image: picture('categories/repair') },
];
const noodles = mallProduct({
  title: '老巷牛肉面双人餐',
  subtitle: '老巷面馆',
  price: '¥39.8',
  oldPrice: '¥56',
  image: picture('dishes/beef-noodles'),
  label: '到店团购',
  soldText: '已售865件',
  distanceText: '350m',
});
const cleaning = mallProduct({
  title: '厨卫深度保洁',
  providerName: '周晓燕',
  price: '158元/4小时',
  image: picture('services/cleaning'),
  label: '上门服务',
  soldText: '已售1.2万件',
});
const coupon = LocalMallCouponModel.fromJson({
  productName: '新客立减券',
  tenantName: '老巷面馆',
  couponsType: 3,
  j: 10,
});

const Goods = () => {
  const [kind, setKind] = useState(1);
  const [stars, setStars] = useState(1);
  const [count, setCount] = useState(2);
  return (
    <div style={{ background: 'var(--page-mall)', paddingBottom: 12 }}>
      <KindStrip kinds={kinds} chosen={kind} onChoose={({ id }) => setKind(id)} />
      <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 10, padding: 12 }}>
        <ProductCard product={noodles} onTap={() => toast(noodles.title)} />
        <ProductCard product={cleaning} onTap={() => toast(cleaning.title)} />
      </div>
      <Block>
        <ProductSummary
          image={noodles.image}
          title={noodles.title}
          notes={['双人']}
          price={noodles.price}
          count={<Counter value={count} onChanged={setCount} />}
        />
        <BlockRow label="专享优惠券" value="-¥10" isPrice onTap={() => toast('优惠券')} />
        <BlockRow label={`${crystals}抵扣`} note={`可用1280${crystals}`}>
          <Switch label={`${crystals}抵扣`} checked />
        </BlockRow>
        <BlockRow label="服务金额">
          <Price text="¥1,280.00" size={26} />
        </BlockRow>
      </Block>
      <CouponCard coupon={coupon} onTap={() => toast('优惠券')} />
      <Block title="评价" action={<AskButton icon={shop} text="店铺" onTap={() => toast('店铺')} />}>
        <ReviewFilter
          kinds={[
            { value: 1, label: '全部', count: 328 },
            { value: 2, label: '晒图', count: 96 },
          ]}
          chosen={stars}
          onChoose={setStars}
        />
        <ReviewItem
          name="梧桐树下"
          avatar={picture('avatars/grandma')}
          stars={5}
          time="2026-06-07 10:20"
          text="灶台缝里都擦到了。"
          pictures={[picture('rooms/kitchen-mint')]}
          labels={['服务热情']}
          reply="谢谢您的肯定。"
          note="深度保洁 (158元/4小时)"
        />
      </Block>
    </div>
  );
};
export default Goods;
