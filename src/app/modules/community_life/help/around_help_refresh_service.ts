import { OpenLists } from '@/app/core/navigation/open_lists';

/** Pages that show requests for help. Refresh them after every change of a request. */
export const AroundHelpRefreshService = new OpenLists();
