import { page } from '@/app/core/navigation/entry';
import type { PetAiCardItem } from '../data/pet_assistant_models';
import { AiCardDetailView } from '../views/ai_card_detail_view';

declare global {
  interface PageTypes {
    '/pet-manager/ai-card-detail': { args?: PetAiCardItem; result: undefined };
  }
}

export default page(AiCardDetailView);
