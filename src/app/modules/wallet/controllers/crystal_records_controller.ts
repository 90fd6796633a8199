import { makeAutoObservable } from 'mobx';
import { PagedList } from '@/app/core/utils/paged_list';
import { crystals } from '@/app/core/utils/point_names';
import { getWalletCrystalRecords } from '@/app/data/providers/wallet';

const listOf = (direction?: 'CREDIT' | 'DEBIT') =>
  new PagedList((page, size) => getWalletCrystalRecords(page, size, direction), {
    size: 20,
    end: 'total',
    idOf: ({ id }) => id,
    describe: () => `${crystals}明细加载失败，请重试`,
  });

export class CrystalRecordsController {
  readonly filters = [
    { word: '全部', empty: `暂无${crystals}明细`, list: listOf() },
    { word: '收入', empty: '暂无收入明细', list: listOf('CREDIT') },
    { word: '支出', empty: '暂无支出明细', list: listOf('DEBIT') },
  ];
  filter = 0;

  constructor() {
    makeAutoObservable(this, { filters: false }, { autoBind: true });
  }

  selectFilter(filter: number) {
    this.filter = filter;
    this.filters[filter]?.list.reopen();
  }
}
