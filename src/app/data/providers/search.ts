import { DioHttp } from '@/app/core/utils/dio_http';
import { isMap } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import { withRows } from '@/app/data/models/response_model';
import { SearchModel } from '@/app/data/models/search_model';

// The server spells it so.
const path = 'community/serach';
const all = { queryParameters: { pageNum: 1, pageSize: 10_000 } };
const word = textRule()('content', 'keyword', 'searchContent', 'name', 'title');

/** What the resident has searched for, the latest first, and each word once. */
export async function getSearchList(): Promise<string[]> {
  const { rows } = withRows(await DioHttp.get(`${path}/list`, all), SearchModel);
  return [...new Set(rows.map(({ content }) => content).filter(Boolean))];
}

/** The words that residents search for most. */
export async function getSearchRankList(): Promise<string[]> {
  const { data, rows } = await DioHttp.get(`${path}/hotList`, all);
  const words = data ?? rows;
  if (!Array.isArray(words)) return [];
  return words.map((item) => (isMap(item) ? word(item) : String(item ?? ''))).filter(Boolean);
}
