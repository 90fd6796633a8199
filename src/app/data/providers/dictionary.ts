import { DioHttp } from '@/app/core/utils/dio_http';
import { SignedOut } from '@/app/core/utils/failure';
import { asMap, asMaps } from '@/app/core/utils/json_value';
import { DictionaryModel } from '@/app/data/models/dictionary_model';

const sorted = (options: unknown) =>
  asMaps(options)
    .map(DictionaryModel.fromJson)
    .sort((a, b) => Number(a.dictSort) - Number(b.dictSort));

/** The options of one type, straight from the server. */
export async function getDictionaryList(dictType: string): Promise<DictionaryModel[]> {
  const { rows } = await DioHttp.get('system/dict/data/list', { queryParameters: { status: 0, dictType } });
  return sorted(rows);
}

/** All dictionaries that the app's screens use, by type. */
export async function getFrontDictionaryMap(): Promise<Record<string, DictionaryModel[]>> {
  const { code, data } = await DioHttp.get('system/dict/data/front/map');
  // An ended sign-in brings no data; that must not pass for a server without dictionaries.
  if (code === 401) throw new SignedOut();
  return Object.fromEntries(Object.entries(asMap(data)).map(([type, options]) => [type, sorted(options)]));
}
