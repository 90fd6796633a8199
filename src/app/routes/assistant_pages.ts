import type { Routes } from '@/app/core/navigation/navigator';

/** The assistant, chats and calls. */
export const assistantPages: Routes = {
  '/pet-manager': () => import('@/app/modules/pet_manager/bindings/pet_manager_binding'),
  '/pet-manager/chat': () => import('@/app/modules/pet_manager/bindings/pet_manager_chat_binding'),
};
