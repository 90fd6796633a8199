import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { refuse } from '../domain.ts';
import { seedActivities, seedOrganisations } from '../seeds/activities.ts';
import type { Resident, World } from '../world.ts';
import type { Spot } from './listings.ts';

/** A charity organisation in the estate. */
export interface Organisation {
  kind: 'organisation';
  id: Int64;
  name: string;
  /** Below /files/. */
  logo: string;
  text: string;
  members: number;
}

export interface SignUp {
  id: Int64;
  resident: Resident;
  name: string;
  phone: string;
  people: number;
  time: number;
  /** When they signed in and out at the place. */
  arrived?: number;
  left?: number;
}

export interface Activity {
  kind: 'activity';
  id: Int64;
  /** Missing if the property manager organises it. */
  organisation?: Organisation;
  title: string;
  text: string;
  pictures: string[];
  place: Spot;
  starts: number;
  ends: number;
  /** When it was announced, and could be joined. */
  opens: number;
  /** The last moment to sign up. */
  closes: number;
  places: number;
  signUps: SignUp[];
}

export const organisationsOf = (world: World): Organisation[] =>
  world.part('organisations', () => seedOrganisations(world));

/** All activities, of organisations and of the property manager. */
export const activitiesOf = (world: World): Activity[] =>
  world.part('activities', () => seedActivities(world, organisationsOf(world)));

export const peopleIn = ({ signUps }: Activity): number =>
  signUps.reduce((sum, { people }) => sum + people, 0);

export function signUp(
  world: World,
  activity: Activity,
  resident: Resident,
  { name = resident.nickName, phone = resident.phone, people = 1 } = {},
): SignUp {
  if (activity.signUps.some((one) => one.resident === resident && one.name === name))
    refuse('您已报名，请勿重复报名');
  if (activity.closes < world.now()) refuse('报名已结束');
  if (!Number.isSafeInteger(people) || people < 1) refuse('报名人数不正确');
  if (peopleIn(activity) + people > activity.places) refuse('名额不足');
  const added = { id: world.newId(), resident, name, phone, people, time: world.now() };
  activity.signUps.push(added);
  return added;
}

/** The app's number for the state: 4 open for sign-up, 5 full, 6 sign-up closed, 7 running, 8 over. */
export function stateOf(world: World, activity: Activity): number {
  const now = world.now();
  if (now > activity.ends) return 8;
  if (now > activity.starts) return 7;
  if (now > activity.closes) return 6;
  return peopleIn(activity) < activity.places ? 4 : 5;
}
