import { expect, test, vi } from 'vitest';
import { shareText } from '@/platform/share';

/** Closes the share sheet without a choice; undefined while none is open. */
let cancel: ((reason: Error) => void) | undefined;

vi.mock('@capacitor/share', () => ({
  Share: {
    canShare: async () => ({ value: true }),
    async share() {
      if (cancel) throw new Error("Can't share while sharing is in progress");
      return new Promise((_, reject) => {
        cancel = reject;
      });
    },
  },
}));

test('neither a double tap nor a cancelled share counts as a failure', async () => {
  const first = shareText('你好');
  expect(await shareText('你好')).toBe(true);
  cancel?.(new Error('Share canceled'));
  expect(await first).toBe(true);
});
