import { DioHttp } from '@/app/core/utils/dio_http';
import { CommunityActiveModel } from '@/app/data/models/community_active_model';
import { CommunityNoticeModel } from '@/app/data/models/community_notice_model';
import { withRows } from '@/app/data/models/response_model';

/** What the property manager has to say; `isTop` leaves only what is pinned. */
export async function getCommunityNoticeList(page: number, limit: number, { isTop = false } = {}) {
  const queryParameters = { page, limit, ...(isTop && { top: 1 }) };
  return withRows(
    await DioHttp.get('community/ad/findAdListPage', { queryParameters }),
    CommunityNoticeModel,
  );
}

/** The estate's activities, the next first; `activityName` finds some by their name. */
export async function getCommunityActivityList(
  pageNum: number,
  pageSize: number,
  filter: { activityName?: string } = {},
) {
  const queryParameters = { pageNum, pageSize, ...filter };
  return withRows(
    await DioHttp.get('community/front/community/activity/list', { queryParameters }),
    CommunityActiveModel,
  );
}
