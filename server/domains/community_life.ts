/*
 * Serves the charity calls from two shared lists in the world, the activities and the
 * organisations. Handlers look an activity up by its id, judge it against the clock and turn it
 * into a row for the app. Sign-ups live inside the activity, so registering, arriving and leaving
 * all work on the one record of that resident, and they have to come in that order. Building the
 * domain also has two side effects: it adds a running activity to the shared list and puts two
 * searches into the map that the search call reads.
 */
import type { Json } from '../../src/app/core/utils/json_value.ts';
import { byId, Envelope, type MakeDomain, open, paged, refuse, requireFields, timeText } from '../domain.ts';
import { spotAt } from '../seeds/listings.ts';
import { metresBetween, nearby } from '../seeds/places.ts';
import {
  type Activity,
  activitiesOf,
  type Organisation,
  organisationsOf,
  peopleIn,
  type SignUp,
  signUp,
  stateOf,
} from '../shared/activities.ts';
import { charitySearch } from '../shared/charity_search.ts';
import { estateOffset, shift } from '../shared/estate.ts';
import { react, reacted, reactionCount } from '../shared/reactions.ts';
import type { Resident } from '../world.ts';

const hour = 3_600_000;

/** Charity: its organisations, their activities, and signing in there. */
export const communityLife: MakeDomain = (world) => {
  /** Activities by their start, but those that are over come last. */
  const inOrder = () => {
    // Gives 1 for an activity that is over and 0 otherwise, so the subtraction in the sort moves
    // finished ones to the back, and a difference of 0 falls through to the earlier start. An
    // activity that ends exactly now is not over yet.
    const isOver = ({ ends }: Activity) => Number(ends < world.now());
    return activitiesOf(world).toSorted((a, b) => isOver(a) - isOver(b) || a.starts - b.starts);
  };
  // The public list and the search leave out activities without an organisation. A resident's own
  // lists use inOrder instead, which still has them.
  const charitable = () => inOrder().filter(({ organisation }) => organisation);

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

  const organisationRow = (organisation: Organisation): Json => {
    // Compares the objects themselves, so an activity has to refer to the very organisation that
    // organisationsOf holds, not to a copy.
    const activities = activitiesOf(world).filter((one) => one.organisation === organisation);
    // Each person in an activity that is over adds 2, and coming or running ones add nothing. With
    // 10 members and one past activity of 5 people, hours is 10 and credibilityTime is (30 + 10) *
    // 60 = 2400.
    const hours = activities.reduce((sum, one) => sum + (one.ends < world.now() ? 2 * peopleIn(one) : 0), 0);
    return {
      id: organisation.id,
      orgLogo: world.file(organisation.logo),
      orgType: 1,
      orgName: organisation.name,
      province: '浙江省',
      city: '杭州市',
      county: '拱墅区',
      activityNum: activities.length,
      credibilityTime: (organisation.members * 3 + hours) * 60,
      allPeople: organisation.members,
      influence: organisation.members * 3 + reactionCount(world, 'follow', organisation),
      summary: organisation.text,
      orgIntroduce: organisation.text,
    };
  };

  // Adds an activity that is running now, so that signing in on the spot can be tried.
  const [xiaoman, zhou] = world.residents;
  // Read once while the domain is built. The times below are fixed relative to that moment,
  // whereas the handlers ask the clock again on each call.
  const now = world.now();
  // Pushing into the shared list makes the activity show up in the lists, counts and searches like
  // any other. If no organisation's name matches, the field is undefined and charitable() drops
  // the activity. The flatMap over the two residents leaves out one who does not exist, so a
  // smaller world gets fewer sign-ups instead of a broken one.
  activitiesOf(world).push({
    kind: 'activity',
    id: world.newId(),
    title: '图书角整理日',
    organisation: organisationsOf(world).find(({ name }) => name.includes('图书角')),
    text: '给三百本旧书贴标签、上架，累了就坐下来翻两页。中途来也欢迎。',
    pictures: ['goods/books.webp'],
    place: spotAt(nearby('澄屿图书角', '滨河路18号澄屿花园会所', 90, 110)),
    starts: now - hour,
    ends: now + 5 * hour,
    opens: now - 24 * hour,
    closes: now + 4 * hour,
    places: 20,
    signUps: [xiaoman, zhou].flatMap((resident) =>
      resident
        ? {
            id: world.newId(),
            resident,
            name: resident.nickName,
            phone: resident.phone,
            people: 1,
            time: now - 20 * hour,
          }
        : [],
    ),
  });

  // An unknown id ends the call here, so callers can use the result without checking it.
  const find = (id: unknown) => byId(activitiesOf(world), id) ?? refuse('活动不存在或已结束');
  // Undefined means that the resident has not registered. Callers get the live record, and arrive
  // and leave write their times into it.
  const signUpOf = (activity: Activity, resident: Resident) =>
    activity.signUps.find((one) => one.resident === resident);
  // Signing in is possible from one hour before the start until the end, both included: for a
  // start at 10:00, 09:00 passes and 08:59 does not. What goes wrong after the lookup is an
  // ordinary answer with status 1 and a message, while success has status 2.
  const arrive = (id: unknown, resident: Resident) => {
    const activity = find(id);
    const mine = signUpOf(activity, resident);
    if (!mine) return { status: 1, message: '您还没有报名该活动' };
    if (activity.starts - hour > world.now()) return { status: 1, message: '活动还没有开始' };
    if (activity.ends < world.now()) return { status: 1, message: '活动已经结束' };
    // Keeps the first arrival, so signing in again answers with the same time and does not move
    // it.
    mine.arrived ??= world.now();
    return { status: 2, signInTime: timeText(mine.arrived) };
  };
  // Needs an arrival but has no time window, so signing out still works after the activity has
  // ended. As with arriving, the first time is kept.
  const leave = (id: unknown, resident: Resident) => {
    const activity = find(id);
    const mine = signUpOf(activity, resident);
    // The optional chaining covers two cases at once: no sign-up at all, and a sign-up without an
    // arrival.
    if (!mine?.arrived) return { status: 1, message: '您还没有签到' };
    mine.left ??= world.now();
    const times = { signInTime: timeText(mine.arrived), signOutTime: timeText(mine.left) };
    return { status: 2, activityName: activity.title, ...times };
  };
  /** Whether the resident is within 550 m of the place, which only the activities of organisations require. */
  const isThere = (id: unknown, query: Json, body: Json) => {
    requireFields(body, { numbers: 'activityId', texts: 'userSignInLatitude userSignInLongitude' });
    const at = { lat: body.userSignInLatitude, lon: body.userSignInLongitude };
    // The detail call moves the place with estateOffset as well, so the two have to change
    // together, or the point shown and the point measured against would drift apart. The sent
    // position is spread last and so wins over a lat or lon in the query.
    const place = shift(find(id).place, estateOffset(world, { ...query, ...at }));
    return metresBetween({ latitude: Number(at.lat), longitude: Number(at.lon) }, place) <= 550;
  };
  const tooFar = { status: 1, message: '请到达签到地点附近后再签到' };
  const followed = (resident: Resident, query: Json) => {
    requireFields(query, { texts: 'orgId type' });
    const { orgId, type } = query;
    // The meaning of orgId depends on type: '1' makes it the id of an organisation, and any other
    // value the id of an activity. Both kinds of target share the 'follow' reaction.
    const target = type === '1' ? byId(organisationsOf(world), orgId) : byId(activitiesOf(world), orgId);
    return { target: target ?? refuse('内容不存在'), resident };
  };
  /** The tab of the resident's list that has an activity: 1 to come, 2 to sign in, 3 signed in, 4 over. */
  const tabOf = ({ starts, ends }: Activity, { arrived }: SignUp) => {
    // The order of the checks matters: being over wins, whether or not the resident signed in. For
    // an activity from 10:00 to 12:00, asking at 11:00 gives 2 before signing in and 3 after it.
    // Somebody who signs in at 09:30 stays in tab 1 until the start has passed.
    if (ends < world.now()) return 4;
    if (starts >= world.now()) return 1;
    return arrived ? 3 : 2;
  };

  // The keys are the values of `type` in the search call below, which answers an empty page for a
  // type without an entry. The functions run on each search, so the rows follow later changes and
  // the clock.
  charitySearch(world)
    .set('1', ({ keyword }) =>
      organisationsOf(world)
        .filter(({ name }) => name.includes(String(keyword)))
        .map(organisationRow),
    )
    .set('2', ({ keyword }) =>
      charitable()
        .filter(({ title }) => title.includes(String(keyword)))
        .map(activityRow),
    );

  return {
    calls: {
      'GET community/home/getCharityHomeStatisticsAndBanner': open(() => {
        const organisations = organisationsOf(world);
        // Taken from all activities, not just the charitable ones. The two totals below start from
        // a fixed base and grow as activities end: the first one over, with 5 people, makes them
        // 119 and 74,520 + 600 = 75,120.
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
      'GET community/front/activity/:id': open(({ params, query, resident }) => {
        const activity = find(params.id);
        const { place, organisation, starts, ends, opens, closes } = activity;
        const point = shift(place, estateOffset(world, query));
        // The row is spread first so that the fields after it win: county is the place's name in
        // lists but its district here. Further down, the slice cuts hours and minutes out of the
        // end's text, "18:30" from "2026-05-01 18:30:00".
        return {
          ...activityRow(activity),
          county: place.district,
          images: activity.pictures.map((name) => world.file(name)).join(),
          activityContent: activity.text,
          creatorName: organisation?.name ?? '澄屿花园物业',
          contactInfo: '0631-5230100',
          recruitStartTime: timeText(opens),
          recruitEndTime: timeText(closes),
          startTime: timeText(starts),
          endTime: timeText(ends),
          activityMode: 2,
          btnState: signUpOf(activity, resident) ? 4 : 1,
          activityAddress: place.address,
          activityAddressDetail: place.poiName,
          signInAddress: place.poiName,
          signInLatitude: String(point.latitude),
          signInLongitude: String(point.longitude),
          dailySignOutTime: timeText(ends).slice(11, 16),
          rewardCredit: 2,
        };
      }),
      'POST community/front/activity/reg': ({ query, resident }) => {
        const activity = find(query.activityId);
        // Registering twice adds no second sign-up. The status tells the cases apart: 2 for
        // already registered, 1 for new.
        if (signUpOf(activity, resident)) return { status: 2 };
        signUp(world, activity, resident);
        return { status: 1 };
      },
      'GET community/activityMember/getActivitiesByUserId': ({ query, resident }) => {
        const found = inOrder().filter((one) => {
          // Comes first because tabOf needs the sign-up, and because an activity without one does
          // not belong in the list at all.
          const mine = signUpOf(one, resident);
          // The first tab, 0, has all.
          return mine && (query.state === '0' || tabOf(one, mine) === Number(query.state));
        });
        return paged(found, query, activityRow);
      },
      'GET community/activity/getActivitiesByFocus': ({ query, resident }) =>
        paged(
          inOrder()
            .filter((one) => reacted(world, resident, 'follow', one))
            .map(activityRow),
          query,
        ),
      'GET community/focusOrg/hasFocusOrg': ({ query, resident }) => ({
        del: reacted(world, resident, 'follow', followed(resident, query).target) ? '0' : '1',
      }),
      'GET community/focusOrg/focusOrg': ({ query, resident }) =>
        void react(world, resident, 'follow', followed(resident, query).target, query.state === '1'),
      'GET community/front/organization/list': open(({ query }) =>
        paged(organisationsOf(world).map(organisationRow), query),
      ),
      'GET community/info/getOrgInfoById': open(({ query }) => {
        const organisation = byId(organisationsOf(world), query.Id) ?? refuse('未找到组织详情');
        // Goes through charitable() for its order, so the organisation's finished activities come
        // last.
        const activities = charitable().filter((one) => one.organisation === organisation);
        return { ...organisationRow(organisation), activityList: activities.map(activityRow) };
      }),
      'GET community/front/charity/search': open(({ query }) =>
        paged(charitySearch(world).get(String(query.type))?.(query) ?? [], query),
      ),

      'GET community/activityCheck/userSignIn': ({ query, resident }) => {
        requireFields(query, { texts: 'activityId checkPointLatitude checkPointLongitude' });
        return arrive(query.activityId, resident);
      },
      'GET community/activityCheck/userSignOut': ({ query, resident }) => leave(query.activityId, resident),
      'POST community/front/orgActSign/orgActSignIn': ({ query, body, resident }) =>
        isThere(body.activityId, query, body) ? arrive(body.activityId, resident) : tooFar,
      'POST community/front/orgActSign/orgActSignOut': ({ body, resident }) => {
        requireFields(body, { texts: 'activityId userSignInLatitude userSignInLongitude' });
        return leave(body.activityId, resident);
      },
      'GET community/front/orgActSign/status': ({ query, resident }) => {
        const activity = find(query.activityId);
        // Without a sign-up both times are undefined, which gives signStatus 0. Below, `left` is
        // tested before `arrived`, as whoever has left has also arrived.
        const { arrived, left } = signUpOf(activity, resident) ?? {};
        return {
          signStatus: left ? 2 : arrived ? 1 : 0,
          activityName: activity.title,
          signInTime: arrived && timeText(arrived),
          signOutTime: left && timeText(left),
        };
      },

      'GET community/activityMember/clickSignInButton': ({ resident }) => {
        const now = world.now();
        // Takes the first match in the shared list's own order, not by start. Activities that the
        // resident has already left are skipped, so the button moves on to the next one that is
        // open for signing in.
        const activity = activitiesOf(world).find((one) => {
          const mine = signUpOf(one, resident);
          return mine && !mine.left && one.starts - hour < now && one.ends > now;
        });
        if (!activity) return { checkState: 1 };
        // The search above matched only activities with a sign-up, so the empty object is there
        // for the types alone.
        const { arrived } = signUpOf(activity, resident) ?? {};
        return {
          activityId: activity.id,
          activityName: activity.title,
          checkState: arrived ? 2 : 4,
          checkTime: arrived ? timeText(arrived) : '',
        };
      },
      // Here, everybody's identity counts as verified.
      'GET system/user/getInfo': () => new Envelope({ realNameAuth: true }),
    },
  };
};
