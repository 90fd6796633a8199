import type { ListingKind } from '@/app/data/models/my_listing';
import jobs from '@/assets/images/bg.webp';
import homes from '@/assets/images/bg_house.webp';
import things from '@/assets/images/bg_secondh.webp';
import banner from '@/assets/images/square_employment_service.webp';

const trade = {
  title: '平台交易须知',
  content: '在购买前与卖家充分沟通，确认宝贝细节并达成一致，发货后不支持无理由退货',
};

interface ListingPages {
  /** The title of the list page. */
  title: string;
  picture: string;
  detail: '/square/secondh/detail' | '/house/detail' | '/employment/detail';
  /** How many attributes the detail page shows side by side. */
  columns: number;
  rules: { title: string; content: string };
  banner?: string;
  /** The message when the resident wants to chat, but the seller is unknown. */
  noSeller: string;
  /** Whether it can be bought in the app. Homes can't. */
  isSold: boolean;
}

/** All three kinds share one list page and one detail page. This is where they differ. */
export const listingPages: Record<ListingKind, ListingPages> = {
  secondHand: {
    title: '二手闲置',
    picture: things,
    detail: '/square/secondh/detail',
    noSeller: '卖家信息异常',
    columns: 1,
    rules: trade,
    isSold: true,
  },
  house: {
    title: '房屋租赁',
    picture: homes,
    detail: '/house/detail',
    noSeller: '卖家信息异常',
    columns: 2,
    rules: trade,
    isSold: false,
  },
  job: {
    title: '灵活用工',
    picture: jobs,
    detail: '/employment/detail',
    noSeller: '请您先关注对方',
    banner,
    columns: 1,
    rules: { title: '小贴士', content: '如服务包含额外费用，请与卖家沟通后再交易' },
    isSold: true,
  },
};
