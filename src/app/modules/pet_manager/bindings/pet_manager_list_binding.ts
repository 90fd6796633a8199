import { page } from '@/app/core/navigation/entry';
import {
  FollowersView,
  fixedListView,
  GroupsView,
  NewFriendsView,
  NoticesView,
} from '../views/pet_manager_list_view';
import { startPetManager } from './start_pet_manager';

/** The lists that the contacts page leads to. */
export const groups = page(GroupsView, startPetManager);
export const followers = page(FollowersView, startPetManager);
export const newFriends = page(NewFriendsView, startPetManager);
export const notices = page(NoticesView, startPetManager);

export const petRecords = page(fixedListView('petRecords'));
export const scenic = page(fixedListView('scenic'));
export const activities = page(fixedListView('activities'));
export const order = page(fixedListView('order'));
export const settings = page(fixedListView('settings'));
export const notifications = page(fixedListView('notifications'));
