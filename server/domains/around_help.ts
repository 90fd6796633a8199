import { randomInt } from 'node:crypto';
import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import {
  byId,
  type Call,
  type Envelope,
  expects,
  type MakeDomain,
  open,
  paged,
  refuse,
  timeText,
} from '../domain.ts';
import { type HelpSeed, helpSeeds } from '../seeds/helps.ts';
import { nearby } from '../seeds/places.ts';
import { charitySearch } from '../shared/charity_search.ts';
import { metresBetween, movedFor, shift, shiftBack } from '../shared/estate.ts';
import { fenOf, yuan } from '../shared/ledger.ts';
import { decryptPayPassword } from '../shared/pay_password.ts';
import {
  alipayOrder,
  type Channel,
  paidFor,
  passOn,
  pay,
  refund,
  refundable,
  settle,
  wechatOrder,
  whenPaid,
} from '../shared/payments.ts';
import { comment, commentsOn } from '../shared/reactions.ts';
import type { Resident } from '../world.ts';

/** What became of an application, in the numbers that the app knows. */
const waiting = 1;
const cancelled = 2;
const accepted = 3;
const refused = 4;
const signedIn = 5;
const settled = 7;
const closed = 8;

interface Helper {
  id: Int64;
  resident: Resident;
  text: string;
  time: number;
  state: number;
  /** Why not. */
  reason?: string;
  /** With it they get their share; the publisher tells them when they are content. */
  code?: string;
  fen: number;
  settledAt?: number;
}

interface Help {
  kind: 'help';
  id: Int64;
  owner: Resident;
  helpType: number;
  title: string;
  text: string;
  pictures: string[];
  /** A recording, below /files/. */
  voice: string;
  address: string;
  /** Where the estate really stands; see `movedFor`. */
  latitude: number;
  longitude: number;
  phone: string;
  starts: number;
  ends: number;
  fen: number;
  places: number;
  /** 1 unpaid, 2 cancelled, 3 open, 4 somebody is accepted, 5 done, 6 refunded, 7 all have their money. */
  state: number;
  time: number;
  helpers: Helper[];
  returned?: { fen: number; time: number };
}

/** What a request is told with, published or not. */
const written = {
  numbers: 'id? helpType signInType needPeople',
  texts: 'organization? voice? singleAwardMoney? sumMoney?',
};
const alwaysWritten = 'title content address phone startTime endTime latitude longitude';

const hour = 3_600_000;
const channels: Record<string, Channel> = { BALANCE: 'balance', WX_APP: 'wechat', ALIPAY_APP: 'alipay' };
/** As far as somebody may stand from the place where they sign in. */
const near = 500;

const taken = ({ helpers }: Help) =>
  helpers.filter(({ state }) => [accepted, signedIn, settled].includes(state));
const present = ({ helpers }: Help) => helpers.filter(({ state }) => [signedIn, settled].includes(state));
const sumOf = ({ fen, places }: Help) => fen * places;
const yuanOf = (fen: number) => String(fen / 100);
const isVolunteerCall = ({ helpType }: Help) => helpType === 1;

/** Neighbours who ask for help and neighbours who give it. */
export const aroundHelp: MakeDomain = (world) => {
  const helps: Help[] = [];
  const drafts = new Map<Resident, Json>();

  whenPaid(world, 'help', ({ about }) => {
    const help = byId(helps, about);
    if (help?.state === 1) help.state = 3;
  });
  const request = (help: Help, channel: Channel) => ({
    payer: help.owner,
    purpose: 'help',
    about: help.id,
    subject: `求助：${help.title}`,
    fen: sumOf(help),
    channel,
  });

  function seed({ at: [east, north, address], reward = 0, ...one }: HelpSeed, n: number) {
    const now = Date.now();
    const owner = world.byPhone(one.owner) ?? refuse('用户不存在');
    const { latitude, longitude } = nearby(one.title, address, east, north);
    const help: Help = {
      kind: 'help',
      id: world.newId(),
      owner,
      helpType: one.helpType,
      title: one.title,
      text: one.text,
      pictures: [one.picture],
      voice: one.voice ?? '',
      address,
      latitude,
      longitude,
      phone: owner.phone,
      fen: reward * 100,
      starts: now + one.starts * hour,
      ends: now + (one.starts + one.hours) * hour,
      places: one.places,
      state: reward ? 1 : 3,
      time: now - (n * 2 + 4) * hour,
      helpers: one.helpers.map(([phone, text, state], i) => ({
        id: world.newId(),
        resident: world.byPhone(phone) ?? owner,
        text,
        state,
        fen: 0,
        time: now - (i + 1) * hour,
      })),
    };
    helps.push(help);
    if (reward) world.at(help.time, () => settle(world, pay(world, request(help, 'wechat'))));
    if (taken(help).length > 0) help.state = 4;
    for (const [phone, text] of one.comments ?? [])
      world.at(now - hour, () => comment(world, world.byPhone(phone) ?? owner, help, text));
  }
  helpSeeds.forEach(seed);

  const find = (id: unknown) => byId(helps, id) ?? refuse('求助不存在');
  const own = ({ query, resident }: Call) => {
    const help = find(query.circumId);
    return help.owner === resident ? help : refuse('只有发布人可以操作');
  };
  const applicationOf = (help: Help, resident: Resident) =>
    help.helpers.findLast((helper) => helper.resident === resident && helper.state !== cancelled);
  /** The publisher answers one application. */
  const answered = ({ query, resident }: Call) => {
    const help = helps.find(({ helpers }) => byId(helpers, query.responseId));
    const helper = help && byId(help.helpers, query.responseId);
    if (!help || !helper || help.owner !== resident) return refuse('申请不存在');
    if (helper.state !== waiting || help.state > 4) return refuse('该申请已处理');
    return { help, helper };
  };
  const isOpen = ({ state, ends }: Help) => (state === 3 || state === 4) && ends > world.now();

  /** What the list, the page and the lists of one's own have in common. */
  const row = (help: Help, query: Json = {}): Json => {
    const asked = { lat: query.lat, lon: query.lon };
    const place = shift(help, movedFor(world, asked));
    const at = { latitude: Number(asked.lat ?? 0), longitude: Number(asked.lon ?? 0) };
    return {
      id: help.id,
      firstPic: world.file(help.pictures[0] ?? ''),
      helpType: help.helpType,
      title: help.title,
      memberName: help.owner.nickName,
      memberHeading: world.file(help.owner.avatar),
      singleAwardMoney: yuanOf(help.fen),
      sumMoney: yuanOf(sumOf(help)),
      realPeople: taken(help).length,
      needPeople: help.places,
      latitude: String(place.latitude),
      longitude: String(place.longitude),
      distance: at.latitude ? (metresBetween(at, place) / 1000).toFixed(2) : '',
      address: help.address,
      createTime: timeText(help.time),
      state: help.state,
    };
  };
  charitySearch(world).set('4', (query) =>
    helps
      .filter((help) => isOpen(help) && help.title.includes(String(query.keyword)))
      .map((help) => row(help, query)),
  );
  const metres = (help: Help, query: Json) => Number(row(help, query).distance || 0) * 1000;
  const helperRow = ({ id, resident, text, time, state, reason }: Helper, help: Help): Json => ({
    id,
    memberId: resident.id,
    nickName: resident.nickName,
    heading: world.file(resident.avatar),
    content: text || (isVolunteerCall(help) ? '报名参加' : ''),
    createTime: timeText(time),
    state,
    responseState: state,
    children: reason ? [{ name: help.owner.nickName, content: reason }] : [],
  });
  const commentRows = (help: Help) =>
    commentsOn(world, help)
      .toReversed()
      .map(({ by, text, time }) => ({
        name: by.nickName,
        avatar: world.file(by.avatar),
        content: text,
        createTime: timeText(time),
      }));

  /** How somebody stands to a request, which decides what they can do. */
  const standOf = (help: Help, resident: Resident | undefined) => {
    if (!resident || help.owner === resident || help.state === 1) return 0;
    const application = applicationOf(help, resident);
    const stands = { [waiting]: 2, [accepted]: 1, [refused]: 5, [signedIn]: 4, [settled]: 4 };
    const stand = application && stands[application.state as keyof typeof stands];
    if (stand === 4 || (stand && isOpen(help))) return stand;
    if (!isOpen(help)) return 6;
    return taken(help).length < help.places ? 3 : 0;
  };

  const back = (help: Help, fen: number) => {
    const payment = paidFor(world, 'help', help.id);
    if (!payment || fen <= 0) return;
    refund(world, payment, fen);
    help.returned = { fen, time: world.now() };
  };
  const end = (help: Help, state: number) => {
    help.state = state;
    for (const helper of help.helpers)
      if (helper.state === waiting || helper.state === accepted) helper.state = closed;
  };
  const mayFinish = (help: Help) => {
    if (![3, 4].includes(help.state)) refuse('该求助不能完成');
    if (help.starts > world.now()) refuse('未到开始时间，不能完成求助');
  };

  const timeOf = (text: unknown) => Date.parse(`${String(text).replace(' ', 'T')}+08:00`);
  const names = (addresses: unknown) =>
    (Array.isArray(addresses) ? addresses : []).map((address) => world.fileName(address)).filter(Boolean);

  return {
    calls: {
      'GET community/charityCircum/getCircumListForDistance': open(({ query }) =>
        paged(
          helps
            .filter(isOpen)
            .filter(({ helpType }) => {
              // Appointments and urgent ones are requests, too.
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
        const stand = standOf(help, resident);
        const knows = isVolunteerCall(help) || help.owner === resident || stand === 1 || stand === 4;
        return {
          ...row(help, query),
          state: undefined,
          btnState: stand,
          content: help.text,
          startTime: timeText(help.starts),
          endTime: timeText(help.ends),
          fileList: help.pictures.map((name) => world.file(name)),
          voice: world.file(help.voice),
          phone: knows ? help.phone : '',
          realSignPeople: present(help).length,
          helpMsgList: help.helpers
            .filter(({ state }) => state !== cancelled)
            .map((one) => helperRow(one, help)),
          allMsgList: commentRows(help),
        };
      },
      'GET community/charityCircum/getHelpListByCircumId': ({ query }) => {
        const help = find(query.circumId);
        return help.helpers.filter(({ state }) => state !== cancelled).map((one) => helperRow(one, help));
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
            .map((one) => helperRow(one, help)),
          query,
        );
      },
      'POST community/circumResponse/addResponseMsg': ({ body, resident }) => {
        expects(body, { numbers: 'parentId circumId msgType', texts: 'content' });
        const text = String(body.content ?? '').trim() || refuse('评论不能为空');
        return comment(world, resident, find(body.circumId), text).id;
      },

      'GET community/charityCircum/applyForHelp': ({ query, resident }) => {
        expects(query, { texts: 'circumId content' });
        const help = find(query.circumId);
        if (help.owner === resident) refuse('不能申请自己发布的求助');
        const before = applicationOf(help, resident);
        if (before) refuse(before.state === refused ? '申请被驳回不可申请' : '您已申请，请勿重复申请');
        if (!isOpen(help)) refuse('项目已结束');
        if (taken(help).length >= help.places) refuse('名额已满');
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
          movedFor(world, query),
        );
        if (metresBetween(at, help) > near) refuse('您不在求助地点附近，无法签到');
        application.state = signedIn;
      },
      'GET community/charityCircum/agreeHelp': (call) => {
        const { help, helper } = answered(call);
        if (taken(help).length >= help.places) refuse('名额已满');
        helper.state = accepted;
        help.state = 4;
      },
      'GET community/charityCircum/refuseHelp': (call) => {
        const { helper } = answered(call);
        Object.assign(helper, { state: refused, reason: String(call.query.refuseContent ?? '') });
      },
      'GET community/charityCircum/finishHelp': (call) => {
        if (!['1', '2'].includes(String(call.query.giveMoneyType))) refuse('请选择结算方式');
        const help = own(call);
        mayFinish(help);
        const there = present(help);
        const whole = sumOf(help);
        // By all places, those who came share what was meant for everybody.
        const shared = call.query.giveMoneyType === '2' && there.length > 0 ? whole : help.fen * there.length;
        there.forEach((helper, i) => {
          helper.fen = Math.floor(shared / there.length) + Number(i < shared % there.length);
          helper.code = String(randomInt(100_000, 1_000_000));
        });
        back(help, whole - shared);
        end(help, there.length > 0 ? 5 : 7);
      },
      'GET community/charityCircum/finishHelpForVolunteer': (call) => {
        const help = own(call);
        mayFinish(help);
        for (const helper of present(help)) Object.assign(helper, { state: settled, settledAt: world.now() });
        end(help, 5);
      },
      'GET community/charityCircum/giveMoneyByHelpPeople': ({ query, resident }) => {
        const help = find(query.circumId);
        const helper = byId(help.helpers, query.responseId);
        if (helper?.resident !== resident) return refuse('申请不存在');
        if (helper.state === settled) refuse('已结算，请勿重复操作');
        if (help.state !== 5 || helper.state !== signedIn) refuse('发布人还没有完成求助');
        if (!helper.code || helper.code !== String(query.settleMoneyCode)) refuse('结算码不正确');
        const payment = paidFor(world, 'help', help.id);
        if (payment && helper.fen > 0)
          passOn(world, payment, resident, Math.min(helper.fen, refundable(payment)));
        Object.assign(helper, { state: settled, settledAt: world.now(), code: undefined });
        if (help.helpers.every(({ state }) => state !== signedIn)) help.state = 7;
      },
      'GET community/charityCircum/cancelCircum': (call) => {
        const help = own(call);
        if (help.state === 4) refuse('已有邻居在帮忙，不能关闭');
        if (help.state !== 1 && help.state !== 3) refuse('该求助已结束');
        const isPaid = help.state === 3 && help.fen > 0;
        if (isPaid) back(help, sumOf(help));
        end(help, isPaid ? 6 : 2);
      },

      'GET community/charityCircum/getNoPublishCircum': ({ resident }) => drafts.get(resident) ?? {},
      'POST community/charityCircum/addOrUpdateNoPublishCircum': ({ body, resident }) => {
        const left = alwaysWritten.replaceAll(/\w+/g, '$&?');
        expects(body, { ...written, texts: `${written.texts} ${left}` });
        if (!Array.isArray(body.fileList)) refuse('参数不正确：fileList');
        drafts.set(resident, { ...body, id: drafts.get(resident)?.id ?? world.newId() });
      },
      'POST community/charityCircum/addCircum': ({ body, resident }) => {
        expects(body, { ...written, texts: `${written.texts} ${alwaysWritten} authCode` });
        if (!Array.isArray(body.imgList)) refuse('参数不正确：imgList');
        const text = (key: string) => String(body[key] ?? '').trim();
        const helpType = Number(body.helpType);
        const fen = helpType === 1 ? 0 : fenOf(body.singleAwardMoney);
        const places = Number(body.needPeople);
        const [starts, ends] = [timeOf(body.startTime), timeOf(body.endTime)];
        if (!text('title') || !text('content') || !text('address')) refuse('请完整填写求助信息');
        if (!Number.isSafeInteger(places) || places < 1) refuse('申请人次不正确');
        if (helpType !== 1 && !(fen > 0)) refuse('出价不正确');
        if (helpType !== 1 && fenOf(body.sumMoney) !== fen * places) refuse('总价不正确');
        if (!(starts <= ends)) refuse('开始时间不能大于结束时间');
        if (!world.takeCode(text('phone'), text('authCode'))) refuse('验证码错误或已过期');
        const point = { latitude: Number(body.latitude) || 0, longitude: Number(body.longitude) || 0 };
        const help: Help = {
          kind: 'help',
          id: world.newId(),
          owner: resident,
          helpType,
          title: text('title'),
          text: text('content'),
          pictures: names(body.imgList),
          address: text('address'),
          voice: world.fileName(body.voice),
          ...shiftBack(point, movedFor(world, { lat: point.latitude, lon: point.longitude })),
          phone: text('phone'),
          starts,
          ends,
          fen,
          places,
          state: fen ? 1 : 3,
          time: world.now(),
          helpers: [],
        };
        helps.push(help);
        drafts.delete(resident);
        return row(help);
      },
      'POST community/charityCircum/payCircum': ({ body, resident }) => {
        expects(body, { numbers: 'circumId', texts: 'payChannel payPassword?' });
        const help = find(body.circumId);
        if (help.owner !== resident) return refuse('求助不存在');
        if (help.state !== 1) return refuse('该求助已支付或已取消');
        const channel = channels[String(body.payChannel)] ?? refuse('不支持的支付渠道');
        const password = channel === 'balance' ? decryptPayPassword(world, body.payPassword) : undefined;
        const payment = pay(world, request(help, channel), password);
        if (channel === 'balance') return { status: 'PAID' };
        return { channelPayload: channel === 'wechat' ? wechatOrder(payment) : alipayOrder(payment) };
      },

      'GET community/charityCircum/getCircumListForPublishPeople': ({ query, resident }) => {
        const wanted: Record<string, number[]> = { 0: [1], 7: [2, 6, 7] };
        const states = wanted[String(query.state)] ?? [Number(query.state)];
        return paged(
          helps
            .filter(({ owner, state }) => owner === resident && states.includes(state))
            .sort((a, b) => b.time - a.time)
            .map((help) => row(help)),
          query,
        );
      },
      'GET community/charityCircum/getResponseListForResponsePeople': ({ query, resident }) =>
        applied(resident, query),
      'GET community/circumResponse/getCircumListForPeopleInfo': ({ query }) =>
        applied(world.resident(query.memberId), query),
      'GET community/circumResponsePeople/getPeopleInfoByMemberId': ({ query }) => {
        const resident = world.resident(query.memberId) ?? refuse('申请人信息不存在');
        const all = helps.flatMap(({ helpers }) => helpers.filter((one) => one.resident === resident));
        const count = (state: number) => all.filter((one) => one.state === state).length;
        return {
          memberId: resident.id,
          headImg: world.file(resident.avatar),
          finishNum: count(settled),
          returnNum: count(refused),
          cancelNum: count(cancelled),
        };
      },
      'GET community/charityCircum/getResponseInfoForResponsePeople': ({ query, resident }) => {
        const help = find(query.circumId);
        const helper = byId(help.helpers, query.responseId);
        if (helper?.resident !== resident) return refuse('申请不存在');
        const knows = [accepted, signedIn, settled].includes(helper.state);
        return {
          memberName: help.owner.nickName,
          phone: knows ? help.phone : '',
          address: help.address,
          circumCode: `QZ${help.id}`,
          responseState: helper.state,
          helpMsg: helperRow(helper, help),
        };
      },
      'GET community/charityCircum/getBalanceListForCompleted': ({ query, resident }) => {
        const help = find(query.circumId);
        const isOwner = help.owner === resident;
        const shares = help.helpers.filter((one) => one.settledAt || one.code);
        return paged(
          [
            ...shares
              .filter((one) => isOwner || one.resident === resident)
              .map(({ resident: { nickName }, fen, code, settledAt }) => ({
                memberName: nickName,
                money: settledAt && fen ? yuan(fen) : '',
                // Nobody but the publisher may read it.
                content: isOwner && code ? `结算码 ${code}` : settledAt ? '已完成' : '待结算',
                createTime: settledAt ? timeText(settledAt) : '',
              })),
            ...(isOwner && help.returned
              ? [
                  {
                    memberName: '退款',
                    money: yuan(help.returned.fen),
                    createTime: timeText(help.returned.time),
                  },
                ]
              : []),
          ],
          query,
        );
      },
    },
  };

  function applied(resident: Resident | undefined, query: Json): Envelope {
    const state = Number(query.state);
    const found = helps.flatMap((help) =>
      help.helpers
        .filter((one) => one.resident === resident && (!state || one.state === state))
        .map((helper) => ({ help, helper })),
    );
    return paged(
      found
        .sort((a, b) => b.helper.time - a.helper.time)
        .map(({ help, helper }) => ({
          ...row(help),
          responseId: helper.id,
          responseState: helper.state,
          createTime: timeText(helper.time),
        })),
      query,
    );
  }
};
