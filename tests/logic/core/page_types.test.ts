import { expect, test } from 'vitest';
import { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';

declare global {
  interface PageTypes {
    '/test/pet': { args: { id: number }; result: 'fed' };
    '/test/any-pet': { args?: { id: number } };
  }
}

class PetController {
  readonly id;
  constructor(entry: Entry<'/test/pet'>) {
    this.id = entry.args.id;
  }
}

// Never called: only the compiler checks these lines.
async function checked() {
  const fed: 'fed' | undefined = await nav.push('/test/pet?from=home', { id: 3 });
  await nav.push('/test/any-pet');
  await nav.push('/test/somewhere', 'anything');
  // @ts-expect-error: it can't do without an id
  await nav.push('/test/pet');
  // @ts-expect-error: not that record
  await nav.push('/test/any-pet', { name: '小白' });
  // @ts-expect-error: there is no such page
  await nav.push('/ordr/my');
  // @ts-expect-error: web pages have a title
  await nav.push('/common/web', { titel: '用户协议', url: '' });
  // @ts-expect-error: pages that declare nothing take nothing
  await nav.push('/settings', { id: 3 });
  // @ts-expect-error: it answers nothing
  const answer: 'fed' = await nav.push('/test/any-pet');
  return { fed, answer };
}

test('a page gets the arguments that it declares', () => {
  expect(checked).toBeTypeOf('function');
  const entry = new Entry('/test/pet', () => null, { id: 3 }, {}, undefined, nav);
  expect(entry.put(PetController).id).toBe(3);
});
