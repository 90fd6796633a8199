import type { PagedList } from '@/app/core/utils/paged_list';
import { ProductCard } from '@/app/core/widgets/goods/product_card';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { EmptyState } from '@/app/core/widgets/states';
import { type MallProduct, unnamedShop } from '@/app/data/models/mall_product';
import { goLocalMallProductDetail } from '../open_product';

interface Props {
  products: PagedList<MallProduct>;
  /** The text if there are none. */
  empty?: string;
  /** Shows the shop and its rating, too. */
  byShop?: boolean;
}

const ofShop = (product: MallProduct) => ({
  ...product,
  subtitle: product.shopName || unnamedShop,
  score: /^评分(.+)/.exec(product.ratingText)?.[1],
});

/** Products side by side; a tap opens one. */
export const ProductList = ({ products, empty = '暂无数据', byShop }: Props) => (
  <InfiniteList
    list={products}
    gap="var(--s-3)"
    empty={<EmptyState text={empty} />}
    itemBuilder={(product) => (
      <ProductCard
        product={byShop ? ofShop(product) : { ...product, subtitle: '' }}
        onTap={() => goLocalMallProductDetail(product)}
      />
    )}
  />
);
