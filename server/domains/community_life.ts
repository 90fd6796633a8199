import type { Json } from '../../src/app/core/utils/json_value.ts';
import { Envelope, type MakeDomain, open, paged, timeText } from '../domain.ts';
import { type Activity, activitiesOf, organisationsOf, peopleIn, stateOf } from '../shared/activities.ts';

const hour = 3_600_000;

/** Charity: its organisations, their activities, and signing in there. */
export const communityLife: MakeDomain = (world) => {
  const charitable = () =>
    activitiesOf(world)
      .filter(({ organisation }) => organisation)
      // What is still to come stands above what is over.
      .toSorted((a, b) => Number(a.ends < world.now()) - Number(b.ends < world.now()));

  const activityRow = (activity: Activity): Json => ({
    id: activity.id,
    activityName: activity.title,
    orgName: activity.organisation?.name ?? '澄屿花园物业',
    firstImg: world.file(activity.pictures[0] ?? ''),
    activityState: stateOf(world, activity),
    county: activity.place.poiName,
    realHelp: peopleIn(activity),
    recruitingNum: activity.places,
    activityStartTime: timeText(activity.starts),
    activityEndTime: timeText(activity.ends),
  });

  return {
    calls: {
      'GET community/home/getCharityHomeStatisticsAndBanner': open(() => {
        const organisations = organisationsOf(world);
        const over = activitiesOf(world).filter(({ ends }) => ends < world.now());
        return {
          volunteerOrgNum: organisations.length,
          volunteers: organisations.reduce((sum, { members }) => sum + members, 0),
          activities: 118 + over.length,
          helpTime: 74_520 + over.reduce((sum, one) => sum + peopleIn(one) * 120, 0),
        };
      }),
      'GET community/front/activity/list': open(({ query }) =>
        paged(
          charitable()
            .filter(({ title }) => title.includes(query.title ?? ''))
            .map(activityRow),
          query,
        ),
      ),
      'GET community/activityMember/clickSignInButton': ({ resident }) => {
        const now = world.now();
        const mine = activitiesOf(world).flatMap((activity) =>
          activity.signUps.filter((one) => one.resident === resident).map((signUp) => ({ activity, signUp })),
        );
        const { activity, signUp } =
          mine.find((one) => one.activity.starts - hour < now && one.activity.ends > now) ?? {};
        if (!activity || !signUp) return { checkState: 1 };
        const { arrived, left } = signUp;
        return {
          activityId: activity.id,
          activityName: activity.title,
          checkState: left ? 3 : arrived ? 2 : 4,
          checkTime: arrived ? timeText(arrived) : '',
        };
      },
      // Whoever tries the app has shown who they are.
      'GET system/user/getInfo': () => new Envelope({ realNameAuth: true }),
    },
  };
};
