import { expect, test } from 'vitest';
import { getDictionaryList } from '@/app/data/providers/dictionary';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { setHttpTransport } from '@/platform/http_transport';
import { pageOf } from '../../../server/domain.ts';

test('dictionaries are fetched once for simultaneous callers, and kept after a restart and a 401', async () => {
  const option = (dictSort: unknown, dictLabel: string) => ({
    dictSort,
    dictLabel,
    dictValue: `${dictSort}`,
  });
  const sexes = [option('3', '未知'), option(1, '男'), 7, option(2.9, '女')];
  const answers = [{ code: 200, data: { sys_user_sex: sexes } }, { code: 401 }];
  setHttpTransport(async () => ({ status: 200, text: JSON.stringify(answers.shift()) }));

  const service = new DictionaryService();
  await Promise.all([service.refreshAfterLogin(), service.refreshAfterLogin()]);
  expect(answers).toHaveLength(1);
  await service.refreshAfterLogin();

  const restarted = new DictionaryService();
  await restarted.init();
  for (const dictionaries of [service, restarted]) {
    const labels = dictionaries.getOptions('sys_user_sex').map(({ dictLabel }) => dictLabel);
    expect(labels).toEqual(['男', '女', '未知']);
    expect(dictionaries.getLabel('sys_user_sex', '1')).toBe('男');
    expect(dictionaries.getLabel('sys_user_sex', '9')).toBe('9');
  }
});

test('all options of a dictionary load, even if the server sends ten at a time', async () => {
  const options = Array.from({ length: 70 }, (_, dictSort) => ({ dictSort }));
  setHttpTransport(async ({ url }) => {
    const rows = pageOf(options, Object.fromEntries(new URL(url).searchParams));
    return { status: 200, text: JSON.stringify({ code: 200, rows, total: options.length }) };
  });
  expect(await getDictionaryList('trade')).toMatchObject(options);
});
