import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { getWholeList } from '@/app/core/utils/get_whole_list';
import { asMap, asMaps } from '@/app/core/utils/json_value';
import { DictionaryModel } from '@/app/data/models/dictionary_model';

const sorted = (options: unknown) =>
  asMaps(options)
    .map(DictionaryModel.fromJson)
    .sort((a, b) => a.dictSort - b.dictSort);

/** All dictionaries that the app's screens use, by type. */
export async function getFrontDictionaryMap(): Promise<Record<string, DictionaryModel[]>> {
  const { data } = requireSignIn(await DioHttp.get('system/dict/data/front/map'));
  return Object.fromEntries(Object.entries(asMap(data)).map(([type, options]) => [type, sorted(options)]));
}

/** The options of one type. Also works for types that `getFrontDictionaryMap` doesn't contain. */
export async function getDictionaryList(dictType: string): Promise<DictionaryModel[]> {
  return sorted((await getWholeList('system/dict/data/list', { status: 0, dictType })).rows);
}
