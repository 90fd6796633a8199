import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { byId, refuse } from '../domain.ts';
import { seedFamilies } from '../seeds/families.ts';
import type { Resident, World } from '../world.ts';

export interface Archive {
  id: Int64;
  /** Missing if the person has no account, like most children. */
  owner?: Resident;
  /** The whole archive as the app sent it. */
  data: Json;
}

/** Joins two archives of one family, whose owners may use each other's. */
export interface Relation {
  id: Int64;
  between: [Archive, Archive];
  /** What the first calls the second, and the other way round. */
  names: [string, string];
}

export interface Families {
  archives: Archive[];
  relations: Relation[];
}

export const familiesOf = (world: World): Families => world.part('families', () => seedFamilies(world));

/** A resident's own archive. If the family has made one with the same phone number before, that becomes theirs. */
export function ownArchive(world: World, resident: Resident): Archive {
  const { archives } = familiesOf(world);
  const known =
    archives.find(({ owner }) => owner === resident) ??
    archives.find(({ owner, data }) => !owner && data.phone === resident.phone);
  if (known) {
    known.owner = resident;
    return known;
  }
  const { nickName: name, phone, sex, birthday } = resident;
  const archive = { id: world.newId(), owner: resident, data: { name, phone, sex, birthday } };
  archives.push(archive);
  return archive;
}

/** The family of a resident: what they call each member, and the archive. */
export function relativesOf(world: World, resident: Resident) {
  const own = ownArchive(world, resident);
  return familiesOf(world).relations.flatMap(({ id, between: [one, other], names }) => {
    if (one === own) return [{ id, relationship: names[0], archive: other }];
    return other === own ? [{ id, relationship: names[1], archive: one }] : [];
  });
}

/** The only check of access to health data: residents can use their own archive and those of their family. */
export const mayUse = (world: World, who: Resident, archive: Archive): boolean =>
  ownArchive(world, who) === archive || relativesOf(world, who).some((one) => one.archive === archive);

/** Finds an archive by its id. Refuses if `who` may not use it. */
export function archiveFor(world: World, who: Resident, fileId: unknown): Archive {
  const archive = byId(familiesOf(world).archives, fileId);
  return archive && mayUse(world, who, archive) ? archive : refuse('您没有权限查看该健康档案');
}

/** The archive with this id, or the resident's own if there is no id. */
export const archiveOrOwn = (world: World, who: Resident, fileId: unknown): Archive =>
  fileId ? archiveFor(world, who, fileId) : ownArchive(world, who);

/** Finds a record that belongs to an archive. Refuses with `refusal` if there is none that `who` may use. */
export function recordFor<T extends { id: unknown; archive: Archive }>(
  world: World,
  who: Resident,
  records: T[],
  id: unknown,
  refusal: string,
): T {
  const record = byId(records, id);
  return record && mayUse(world, who, record.archive) ? record : refuse(refusal);
}

/** Finds an archive by the id of the relation, which most health calls send. 0 or nothing stands for the resident. */
export function memberFor(world: World, who: Resident, relationId: unknown): Archive {
  if (!relationId || String(relationId) === '0') return ownArchive(world, who);
  const relative = byId(relativesOf(world, who), relationId);
  return relative?.archive ?? refuse('该成员不在您的家庭中');
}

/**
 * Adds an archive to a resident's family. If it is there already, only `name` changes, which is what the resident calls
 * the person. `back` is what the person calls the resident, mostly unknown.
 */
export function addToFamily(world: World, resident: Resident, archive: Archive, name: string, back = '') {
  const own = ownArchive(world, resident);
  if (own === archive) refuse('不能添加自己');
  const { relations } = familiesOf(world);
  const known = relations.find(({ between }) => between.includes(own) && between.includes(archive));
  if (known) {
    known.names[known.between.indexOf(own)] = name;
    return known;
  }
  const relation: Relation = { id: world.newId(), between: [own, archive], names: [name, back] };
  relations.push(relation);
  return relation;
}
