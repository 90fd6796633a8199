import { Envelope, type MakeDomain } from '../domain.ts';
import { dictionaries } from '../seeds/dictionaries.ts';

/** Left out of the map of all dictionaries, as on the real server: the app has to ask for this one by its type. */
const listedOnly = 'house_type';

export const dictionary: MakeDomain = () => {
  const options = (type: string) =>
    (dictionaries[type] ?? []).map((option, i) => {
      const [dictValue, dictLabel] = typeof option === 'string' ? [String(i), option] : option;
      return {
        dictCode: i + 1,
        dictSort: i,
        dictLabel,
        dictValue,
        dictType: type,
        isDefault: 'N',
        default: false,
      };
    });

  return {
    calls: {
      'GET system/dict/data/list': ({ query }) => new Envelope({ rows: options(String(query.dictType)) }),
      'GET system/dict/data/front/map': () =>
        Object.fromEntries(
          Object.keys(dictionaries)
            .filter((type) => type !== listedOnly)
            .map((type) => [type, options(type)]),
        ),
    },
  };
};
