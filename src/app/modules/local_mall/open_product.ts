import { nav } from '@/app/core/navigation/navigator';
import type { Int64 } from '@/app/core/utils/json_value';
import { toast } from '@/app/core/widgets/toast';
import type { MallProduct } from '@/app/data/models/mall_product';
import { mallTracker } from './local_mall_behavior_tracker';

/** Opens the services of a category, or of one of its subcategories. */
export function goServiceList(title: string, firstCategoryId: Int64, secondCategoryId?: Int64) {
  mallTracker.recordClick('查看服务分类', { id: secondCategoryId ?? firstCategoryId, name: title });
  return nav.push('/mall/service-list', { title, firstCategoryId, secondCategoryId });
}

/** Each kind of product has a page of its own. */
export function goLocalMallProductDetail(product: MallProduct) {
  const { kind, productId: id, tenantId } = product;
  if (kind !== 'group') mallTracker.clickProduct(kind === 'ser' ? '查看服务详情' : '查看团购商品', product);
  if (kind === 'ser') return nav.push('/mall/service-detail', { product });
  if (kind === 'mall') return nav.push('/mall/group-detail', { product });
  if (!id) return toast('暂无团购数据');
  return nav.push('/local-mall/groupbuy/skill/detail', { id, tenantId });
}
