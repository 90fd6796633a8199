import { page } from '@/app/core/navigation/entry';
import { FollowersView, GroupsView, NewFriendsView, NoticesView } from '../views/pet_manager_list_view';
import { startPetManager } from './pet_manager_binding';

/** The lists behind the entrances of the contacts. */
export const groups = page(GroupsView, startPetManager);
export const followers = page(FollowersView, startPetManager);
export const newFriends = page(NewFriendsView, startPetManager);
export const notices = page(NoticesView, startPetManager);
