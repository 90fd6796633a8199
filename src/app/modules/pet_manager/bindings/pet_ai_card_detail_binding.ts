import { page } from '@/app/core/navigation/entry';
import type { PetAiCardItem } from '../data/pet_assistant_models';
import { PetAiCardDetailView } from '../views/pet_ai_card_detail_view';

declare global {
  interface PageTypes {
    '/pet-manager/ai-card-detail': { args?: PetAiCardItem; result: undefined };
  }
}

export default page(PetAiCardDetailView);
