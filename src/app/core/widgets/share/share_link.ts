import type { Int64 } from '@/app/core/utils/json_value';

/** The link to a detail page, as "velmora:///house/detail/42". */
export const shareLink = (route: string, id: Int64) => `velmora://${route}/${id}`;
