/*
 * Checks how the router finds the handler for a method and path, and that it rejects ambiguous
 * tables as soon as it is built.
 */
import { expect, test } from 'vitest';
import { router } from '../../../server/routes.ts';

const saying = (text: string) => () => text;

test('a fixed path is preferred to one with an id, whichever domain comes first', () => {
  const find = router([
    { 'GET posts/:id': saying('one'), 'DELETE posts/:ids': saying('gone') },
    { 'GET posts/list': saying('list') },
  ]);
  expect(find('GET posts/list')?.handler({} as never)).toBe('list');
  // The id is decoded, so %2C arrives as a comma and one path segment can carry several ids.
  expect(find('GET posts/1%2C2')).toMatchObject({ params: { id: '1,2' } });
  expect(find('GET posts/1/comments')).toBeUndefined();
});

test('two handlers for the same call throw at the start', () => {
  expect(() =>
    router([{ 'GET posts/:id': saying('one') }, { 'GET posts/:postId': saying('other') }]),
  ).toThrow('GET posts/:postId');
});
