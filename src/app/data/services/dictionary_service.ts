import { makeAutoObservable, observableRef } from 'mobx';
import { services } from '@/app/core/services';
import { asMap, asMaps, decodeJson, encodeJson } from '@/app/core/utils/json_value';
import { DictionaryModel } from '@/app/data/models/dictionary_model';
import { getFrontDictionaryMap } from '@/app/data/providers/dictionary';
import { clock } from '@/platform/clock';
import { preferences } from '@/platform/preferences';
import { TokenService } from './token_service';

const cacheKey = 'front_dict_cache_map';

/** The server's dictionaries. They are cached on the phone and refreshed after the sign-in. */
export class DictionaryService {
  dictMap: Record<string, DictionaryModel[]> = {};
  #refreshing?: Promise<void>;

  constructor() {
    makeAutoObservable(this, { dictMap: observableRef });
  }

  static get to() {
    return services.find(DictionaryService);
  }

  async init() {
    const cached = preferences.get(cacheKey);
    if (!cached) return;
    const types = Object.entries(asMap(decodeJson(cached)));
    this.dictMap = Object.fromEntries(
      types.map(([type, options]) => [type, asMaps(options).map(DictionaryModel.fromJson)]),
    );
  }

  async refreshFrontDictMap() {
    const fresh = await getFrontDictionaryMap();
    this.dictMap = fresh;
    await preferences.set(cacheKey, encodeJson(fresh));
  }

  /** Concurrent callers share one request. If it fails, the old dictionaries stay. */
  refreshAfterLogin(): Promise<void> {
    this.#refreshing ??= this.refreshFrontDictMap()
      .catch(() => {
        clock.after(30_000, () => this.loadIfMissing());
      })
      .finally(() => {
        this.#refreshing = undefined;
      });
    return this.#refreshing;
  }

  /** Without any dictionaries, residents read "1" in place of 女. */
  private loadIfMissing() {
    if (TokenService.isSignedIn && Object.keys(this.dictMap).length === 0) this.refreshAfterLogin();
  }

  getOptions(type: string): DictionaryModel[] {
    return [...(this.dictMap[type] ?? [])];
  }

  /** The label of a stored value, or the value itself if it has none. */
  getLabel(type: string, value: string): string {
    if (!value.trim()) return '';
    return this.dictMap[type]?.find((option) => option.dictValue === value)?.dictLabel ?? value;
  }
}
