import { expect, test, vi } from 'vitest';
import { preferences } from '@/platform/preferences';

test('what a full phone can not store holds in memory, and nothing older comes back at the next start', async () => {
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
