import { page } from '@/app/core/navigation/entry';
import { PetManagerHomeView } from '../views/pet_manager_home_view';
import { startPetManager } from './start_pet_manager';

/** The assistant's home: a page of its own, and the middle one of the tabs. */
export default page(PetManagerHomeView, startPetManager);
