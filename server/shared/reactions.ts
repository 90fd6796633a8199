import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import type { Resident, World } from '../world.ts';

/** Whatever residents react to: a listing, a comment, a shop, a piece of music. */
export interface Target {
  kind: string;
  id: Int64;
}

export type Reaction = 'like' | 'dislike' | 'favorite' | 'follow';

/** Who reacted how to what, and when. Residents who follow each other are in domains/friends.ts. */
const reactionsOf = (world: World): Map<string, { target: Target; by: Map<Resident, number> }> =>
  world.part('reactions', () => new Map());

const keyOf = (how: Reaction, { kind, id }: Target) => `${how} ${kind} ${id}`;

export const reacted = (world: World, by: Resident, how: Reaction, target: Target): boolean =>
  reactionsOf(world).get(keyOf(how, target))?.by.has(by) ?? false;

export const reactionCount = (world: World, how: Reaction, target: Target): number =>
  reactionsOf(world).get(keyOf(how, target))?.by.size ?? 0;

/** Sets a reaction to `on`, or toggles it by default. Returns whether it is on now. */
export function react(
  world: World,
  by: Resident,
  how: Reaction,
  { kind, id }: Target,
  on = !reacted(world, by, how, { kind, id }),
): boolean {
  const all = reactionsOf(world);
  const key = keyOf(how, { kind, id });
  const given = all.get(key) ?? { target: { kind, id }, by: new Map() };
  all.set(key, given);
  if (on) given.by.set(by, world.now());
  else given.by.delete(by);
  return on;
}

/** What a resident reacted to in that way, the latest first. */
export const reactedTo = (world: World, by: Resident, how: Reaction): Target[] =>
  [...reactionsOf(world)]
    .flatMap(([key, given]) => {
      const time = given.by.get(by);
      return time !== undefined && key.startsWith(`${how} `) ? [{ target: given.target, time }] : [];
    })
    .sort((a, b) => b.time - a.time)
    .map(({ target }) => target);

export interface Comment extends Target {
  kind: 'comment';
  by: Resident;
  on: Target;
  /** The comment that this one answers. */
  parent?: Comment;
  text: string;
  /** Where it was written, as the app says it. */
  placeName: string;
  time: number;
}

/** All comments, oldest first. */
export const commentsOf = (world: World): Comment[] => world.part('comments', () => []);

export const commentsOn = (world: World, { kind, id }: Target): Comment[] =>
  commentsOf(world).filter(({ on }) => on.kind === kind && on.id === id);

export function comment(
  world: World,
  by: Resident,
  on: Target,
  text: string,
  { parent, placeName = '' }: Partial<Pick<Comment, 'parent' | 'placeName'>> = {},
): Comment {
  const target = { kind: on.kind, id: on.id };
  const added: Comment = {
    kind: 'comment',
    id: world.newId(),
    by,
    on: target,
    parent,
    text,
    placeName,
    time: world.now(),
  };
  commentsOf(world).push(added);
  return added;
}
