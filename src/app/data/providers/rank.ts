import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import type { Int64 } from '@/app/core/utils/json_value';
import { RankItemModel } from '@/app/data/models/rank_item_model';
import { withData } from '@/app/data/models/response_model';

const path = 'points/points/honor-roll';

/** The whole honour roll, in order of rank. */
export async function getRankList(): Promise<RankItemModel[]> {
  const reply = requireSignIn(await DioHttp.get(`${path}/current`));
  return withData(reply, RankItemModel).rows;
}

/** Likes a neighbour on the roll, or takes the like back. */
export const doRankLike = (id: Int64) => DioHttp.post(`${path}/${id}/like`);
