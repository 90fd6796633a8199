import { makeAutoObservable } from 'mobx';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import type { Loaded } from '@/app/core/utils/loaded';
import { PagedList, type PageOfRows } from '@/app/core/utils/paged_list';
import type { LocalMallChannelModel } from '@/app/data/models/local_mall_api';

interface Within {
  firstTypeId?: Int64;
  /** The subcategory to begin with. */
  secondTypeId?: Int64;
}

/** The subcategories of one category, and the products of the chosen one. */
export class KindList<T> {
  readonly products: PagedList<T>;
  sortType = '0';
  private readonly firstTypeId: Int64;
  private secondTypeId: Int64;

  constructor(
    private readonly types: Loaded<LocalMallChannelModel[]>,
    { firstTypeId, secondTypeId }: Within,
    fetch: (asked: { page: number; classId: Int64; sortType: string }) => Promise<PageOfRows<T>>,
  ) {
    // The assistant may pass ids as texts.
    this.firstTypeId = JsonValue.intValue(firstTypeId);
    this.secondTypeId = JsonValue.intValue(secondTypeId);
    this.products = new PagedList(
      async (page) => {
        await types.getOrLoad();
        const { chosen: classId, sortType } = this;
        return classId ? fetch({ page, classId, sortType }) : { rows: [] };
      },
      { end: 'shortPage' },
    );
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get kinds() {
    return this.types.value?.find(({ id }) => id === this.firstTypeId)?.children ?? [];
  }

  get chosen(): Int64 {
    const { kinds, secondTypeId } = this;
    const isKnown = kinds.length === 0 || kinds.some(({ id }) => id === secondTypeId);
    return isKnown && secondTypeId > 0 ? secondTypeId : (kinds[0]?.id ?? this.firstTypeId);
  }

  choose({ id }: { id: Int64 }) {
    this.secondTypeId = id;
    return this.products.reload();
  }

  sort(sortType: string) {
    this.sortType = sortType;
    return this.products.reload();
  }
}
