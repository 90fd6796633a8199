import { OpenLists } from '../open_lists';

/** Something has become of a request for help. */
export const { follow: followHelps, refresh: refreshHelps } = new OpenLists();
