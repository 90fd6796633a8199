import { OpenLists } from '@/app/core/navigation/open_lists';

/** Something has become of a request for help. */
export const AroundHelpRefreshService = new OpenLists();
