import { nav } from '@/app/core/navigation/navigator';
import { toast } from '@/app/core/widgets/toast';
import type { MallProduct } from '@/app/data/models/mall_product';

/** Each kind of product has a page of its own. */
export function openProduct(product: MallProduct) {
  const { kind, productId: id, tenantId } = product;
  if (kind === 'ser') return nav.push('/mall/service-detail', { product });
  if (kind === 'mall') return nav.push('/mall/group-detail', { product });
  if (!id) return toast('暂无团购数据');
  return nav.push('/local-mall/groupbuy/skill/detail', { id, tenantId });
}
