import { OpenLists } from '@/app/core/navigation/open_lists';

/** Pages that show projects. Refresh them after a donation, or when a project is closed. */
export const projectLists = new OpenLists();
/** Pages that show activities. Refresh them when the resident signs up, signs in or out, or follows one. */
export const activityLists = new OpenLists();
