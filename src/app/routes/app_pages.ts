import type { Routes } from '@/app/core/navigation/navigator';

/** Every page that can be opened by name, with its code fetched on demand. Names are used verbatim. */
export const routes: Routes = {
  '/auth-gate': () => import('@/app/modules/auth_gate/bindings/auth_gate_binding'),
  '/login': () => import('@/app/modules/login/bindings/login_binding'),
  '/main/tab': () => import('@/app/modules/main_tab/bindings/main_tab_binding'),
  '/mine': () => import('@/app/modules/main_tab/bindings/mine_binding'),
  '/pet-manager': () => import('@/app/modules/pet_manager/bindings/pet_manager_binding'),
  '/pet-manager/chat': () => import('@/app/modules/pet_manager/bindings/pet_manager_chat_binding'),
  // Every shared component on one page; never in a release.
  ...(import.meta.env.MODE === 'standin' && { '/kit': () => import('@/app/modules/kit/kit_view') }),
  '/common/web': () => import('@/app/modules/common/web/common_web_view'),
};
