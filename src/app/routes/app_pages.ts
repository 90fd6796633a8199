import type { Routes } from '@/app/core/navigation/navigator';

/** Every page that can be opened by name, with its code fetched on demand. Names are used verbatim. */
export const routes: Routes = {
  '/auth-gate': () => import('@/app/modules/auth_gate/auth_gate_view'),
};
