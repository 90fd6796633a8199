import type { Entry } from '@/app/core/navigation/entry';
import { JsonValue } from '@/app/core/utils/json_value';
import { PagedList } from '@/app/core/utils/paged_list';
import type { LocalMallHotCommentModel } from '@/app/data/models/mall_shop_models';
import { getLocalMallShopComments } from '@/app/data/providers/mall_shop';

export class MallShopCommentListController {
  readonly reviews: PagedList<LocalMallHotCommentModel>;

  constructor({ args }: Entry<'/mall/shop-comments'>) {
    const tenantId = JsonValue.intValue(args.tenantId);
    this.reviews = new PagedList((page) => getLocalMallShopComments(tenantId, page));
  }
}
