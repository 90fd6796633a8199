import type { Routes } from '@/app/core/navigation/navigator';
import authGate from '@/app/modules/auth_gate/bindings/auth_gate_binding';
import { accountPages } from './account_pages';
import { assistantPages } from './assistant_pages';
import { charityPages } from './charity_pages';
import { groupBuyingPages } from './group_buying_pages';
import { healthPages } from './health_pages';
import { helpPages } from './help_pages';
import { mallPages } from './mall_pages';
import { orderPages } from './order_pages';
import { propertyPages } from './property_pages';
import { salePages } from './sale_pages';
import { squarePages } from './square_pages';

/**
 * Every page that can be opened by name. Its code is loaded on demand. Keep the names as they are, even misspelt ones:
 * the assistant's answers and stored payments refer to them.
 */
export const routes = {
  // Every start begins here, so the code of this page is part of the app's own.
  '/auth-gate': async () => ({ default: authGate }),
  '/login': () => import('@/app/modules/login/bindings/login_binding'),
  '/main/tab': () => import('@/app/modules/main_tab/bindings/main_tab_binding'),
  '/common/web': () => import('@/app/modules/common/web/bindings/common_web_binding'),
  // Most shared components on one page; never in a release.
  ...(import.meta.env.MODE === 'standin' && { '/kit': () => import('@/app/modules/kit/kit_view') }),
  ...accountPages,
  ...assistantPages,
  ...healthPages,
  ...squarePages,
  ...propertyPages,
  ...mallPages,
  ...groupBuyingPages,
  ...orderPages,
  ...salePages,
  ...helpPages,
  ...charityPages,
} satisfies Routes;
