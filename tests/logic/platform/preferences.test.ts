import { expect, test, vi } from 'vitest';
import { preferences } from '@/platform/preferences';

test('a value that a full phone cannot store is kept in memory, and the stored older one is removed', async () => {
  await preferences.set('auth_token', 'old');
  vi.spyOn(localStorage, 'setItem').mockImplementationOnce(() => {
    throw new Error('QuotaExceededError');
  });
  await preferences.set('auth_token', 'new');
  expect(preferences.get('auth_token')).toBe('new');
  expect(localStorage.getItem('auth_token')).toBeNull();
  await preferences.remove('auth_token');
  expect(preferences.get('auth_token')).toBeUndefined();
});
