import type { Json } from '../../src/app/core/utils/json_value.ts';
import { type MakeDomain, open, paged, refuse, requireFields, timeText } from '../domain.ts';
import { metresBetween } from '../seeds/places.ts';
import { charitySearch } from '../shared/charity_search.ts';
import { estateOffset, shiftBack } from '../shared/estate.ts';
import {
  acceptedHelpers,
  applicationStates,
  findHelp,
  type Help,
  helperRow,
  helpRow,
  helpStates,
  helpsOf,
  isVolunteerCall,
  presentHelpers,
} from '../shared/helps.ts';
import { comment, commentsOn } from '../shared/reactions.ts';
import type { Resident } from '../world.ts';

const { waiting, cancelled, accepted, refused, signedIn, settled } = applicationStates;

/** How close helpers have to be to the place to sign in, in metres. */
const near = 500;

/** For neighbours who want to help: finds requests, takes applications, and signs helpers in at the place. */
export const aroundHelp: MakeDomain = (world) => {
  const helps = helpsOf(world);
  const find = (id: unknown) => findHelp(world, id);
  const row = (help: Help, query?: Json) => helpRow(world, help, query);
  const applicationOf = (help: Help, resident: Resident) =>
    help.helpers.findLast((helper) => helper.resident === resident && helper.state !== cancelled);
  const isOpen = ({ state, ends }: Help) =>
    [helpStates.open, helpStates.helped].includes(state) && ends > world.now();

  charitySearch(world).set('4', (query) =>
    helps
      .filter((help) => isOpen(help) && help.title.includes(String(query.keyword)))
      .map((help) => row(help, query)),
  );
  const metres = (help: Help, query: Json) => Number(row(help, query).distance || 0) * 1000;
  const commentRows = (help: Help) =>
    commentsOn(world, help)
      .toReversed()
      .map(({ by, text, time }) => ({
        memberId: by.id,
        name: by.nickName,
        avatar: world.file(by.avatar),
        content: text,
        createTime: timeText(time),
      }));

  /**
   * What a resident can do about a request, in the app's numbers (`btnState`): 0 nothing, 1 accepted, 2 has applied, 3
   * can apply, 4 signed in, 5 refused, 6 the request is over.
   */
  const btnStateOf = (help: Help, resident: Resident | undefined) => {
    if (!resident || help.owner === resident || help.state === helpStates.unpaid) return 0;
    const application = applicationOf(help, resident);
    const btnStates = { [waiting]: 2, [accepted]: 1, [refused]: 5, [signedIn]: 4, [settled]: 4 };
    const btnState = application && btnStates[application.state as keyof typeof btnStates];
    if (btnState === 4 || (btnState && isOpen(help))) return btnState;
    if (!isOpen(help)) return 6;
    return acceptedHelpers(help).length < help.places ? 3 : 0;
  };

  return {
    calls: {
      'GET community/charityCircum/getCircumListForDistance': open(({ query }) =>
        paged(
          helps
            .filter(isOpen)
            .filter(({ helpType }) => {
              // The app has two filters: 1 for calls for volunteers, 2 for all other requests.
              if (!query.helpType) return true;
              return query.helpType === '1' ? helpType === 1 : helpType !== 1;
            })
            .filter((help) => !Number(query.meter) || metres(help, query) <= Number(query.meter))
            .sort((a, b) => metres(a, query) - metres(b, query) || b.time - a.time)
            .map((help) => row(help, query)),
          query,
        ),
      ),
      'GET community/charityCircum/getCircumByIdentity': ({ query, resident }) => {
        const help = find(query.circumId);
        const btnState = btnStateOf(help, resident);
        const knows = isVolunteerCall(help) || help.owner === resident || btnState === 1 || btnState === 4;
        return {
          ...row(help, query),
          state: undefined,
          btnState,
          content: help.text,
          startTime: timeText(help.starts),
          endTime: timeText(help.ends),
          fileList: help.pictures.map((name) => world.file(name)),
          voice: world.file(help.voice),
          phone: knows ? help.phone : '',
          realSignPeople: presentHelpers(help).length,
          helpMsgList: help.helpers
            .filter(({ state }) => state !== cancelled)
            .map((one) => helperRow(world, one, help)),
          allMsgList: commentRows(help),
        };
      },
      'GET community/charityCircum/getHelpListByCircumId': ({ query }) => {
        const help = find(query.circumId);
        return help.helpers
          .filter(({ state }) => state !== cancelled)
          .map((one) => helperRow(world, one, help));
      },
      'GET community/circumResponse/getParentResponseMsgList': ({ query }) => {
        const help = find(query.circumId);
        if (query.type !== '2') return paged(commentRows(help), query);
        const asked = Number(query.state);
        const wanted = (state: number) => (asked ? state === asked : state !== cancelled);
        return paged(
          help.helpers
            .filter(({ state }) => wanted(state))
            .toReversed()
            .map((one) => helperRow(world, one, help)),
          query,
        );
      },
      'POST community/circumResponse/addResponseMsg': ({ body, resident }) => {
        requireFields(body, { numbers: 'parentId circumId msgType', texts: 'content' });
        const text = String(body.content ?? '').trim() || refuse('评论不能为空');
        return comment(world, resident, find(body.circumId), text).id;
      },

      'GET community/charityCircum/applyForHelp': ({ query, resident }) => {
        requireFields(query, { texts: 'circumId content' });
        const help = find(query.circumId);
        if (help.owner === resident) refuse('不能申请自己发布的求助');
        const before = applicationOf(help, resident);
        if (before) refuse(before.state === refused ? '申请被驳回不可申请' : '您已申请，请勿重复申请');
        if (!isOpen(help)) refuse('项目已结束');
        if (acceptedHelpers(help).length >= help.places) refuse('名额已满');
        const text = String(query.content ?? '');
        const helper = { id: world.newId(), resident, text, time: world.now(), state: waiting, fen: 0 };
        help.helpers.push(helper);
      },
      'GET community/charityCircum/cancelHelp': ({ query, resident }) => {
        const application = applicationOf(find(query.circumId), resident);
        if (application?.state !== waiting) return refuse('当前状态不能取消申请');
        application.state = cancelled;
      },
      'GET community/charityCircum/signHelp': ({ query, resident }) => {
        const help = find(query.circumId);
        const application = applicationOf(help, resident);
        if (application?.state !== accepted) return refuse('当前状态不能签到');
        if (!Number(query.lat) || !Number(query.lon)) refuse('未获取到您的位置');
        const at = shiftBack(
          { latitude: Number(query.lat), longitude: Number(query.lon) },
          estateOffset(world, query),
        );
        if (metresBetween(at, help) > near) refuse('您不在求助地点附近，无法签到');
        application.state = signedIn;
      },
    },
  };
};
