import { OpenLists } from '@/app/core/navigation/open_lists';

/** Somebody has given to a project, or closed it. */
export const openProjects = new OpenLists();
/** The resident has signed up for an activity, or follows one. */
export const openActivities = new OpenLists();
