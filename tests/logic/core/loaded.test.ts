import { expect, test } from 'vitest';
import { Loaded } from '@/app/core/utils/loaded';

test('whoever waits for a record that is fetched again meanwhile gets the newest, not nothing', async () => {
  const answers: ((text: string) => void)[] = [];
  const record = new Loaded(() => new Promise<string>((answer) => answers.push(answer)));
  const seen = record.refresh().then(() => record.value);
  record.refresh();
  answers[0]?.('old');
  await Promise.resolve();
  answers[1]?.('new');
  expect(await seen).toBe('new');
});
