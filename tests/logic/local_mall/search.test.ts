import { afterEach, expect, test } from 'vitest';
import { getLocalMallProducts } from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { signIn, startServer, stopServer, xiaoman } from '../stand_in';

afterEach(stopServer);

test('goods and services are found by words, among all or one kind of them; guests may look around', async () => {
  await startServer();
  const find = async (content: string, mallType?: string) => {
    const place = AppLocationService.defaultLocation;
    const { rows } = await getLocalMallProducts({ page: 1, place, content, mallType });
    return rows.map(({ kind }) => kind);
  };
  expect(await find('')).toHaveLength(10);
  signIn(xiaoman);
  expect(await find('牛肉')).toContain('mall');
  expect(await find('牛肉', '3')).toEqual([]);
  expect(new Set(await find('保洁', '3'))).toEqual(new Set(['ser']));
});
