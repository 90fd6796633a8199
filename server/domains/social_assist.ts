import { type Int64, type Json, parseInt64 } from '../../src/app/core/utils/json_value.ts';
import {
  byId,
  type Call,
  isSameId,
  type MakeDomain,
  open,
  paged,
  refuse,
  requireFields,
  timeText,
} from '../domain.ts';
import { giversOf, type ProjectSeed, projectSeeds } from '../seeds/projects.ts';
import { charitySearch } from '../shared/charity_search.ts';
import { addEntry, fenOf, yuan } from '../shared/ledger.ts';
import { alipayOrder, type Channel, pay, wechatOrder, whenPaid } from '../shared/payments.ts';
import type { Resident } from '../world.ts';

interface Project extends Omit<ProjectSeed, 'owner'> {
  id: Int64;
  /** The project's second id: the app opens its page by `key`, and donates by `id`. */
  key: string;
  owner: Resident;
  time: number;
}

interface Donation {
  id: Int64;
  project: Project;
  giver: Resident;
  fen: number;
  text: string;
  time: number;
  isPaid: boolean;
}

const day = 86_400_000;
const thanks = ['早日康复！', '一点心意', '加油，大家都在', '', '好人一生平安', '孩子说把压岁钱也捐了'];

const pointsFor = ({ fen }: Pick<Donation, 'fen'>) => Math.floor(fen / 100);

/** Residents who raise money for somebody in need, and those who give. */
export const socialAssist: MakeDomain = (world) => {
  const projects = projectSeeds.map(({ owner, ...seed }, i): Project => {
    const id = world.newId();
    return {
      ...seed,
      id,
      key: `P${1001 + i}`,
      owner: world.byPhone(owner),
      time: Date.now() - (i * 9 + 3) * day,
    };
  });
  const donations: Donation[] = projects.flatMap((project, i) =>
    giversOf(world)
      .slice(i, i + 5)
      .map((giver, n) => ({
        id: world.newId(),
        project,
        giver,
        fen: [1000, 5000, 3000, 10_000, 888][n % 5] as number,
        text: thanks[(i + n) % thanks.length] as string,
        time: Date.now() - (n * 7 + i + 1) * 3_600_000,
        isPaid: true,
      })),
  );
  const seeded = donations.length;
  /** Donations since the server's start. Earlier ones are included in the project's `raised`. */
  const added = (project: Project) =>
    donations.slice(seeded).filter((one) => one.project === project && one.isPaid);
  const sum = (given: Donation[]) => given.reduce((all, { fen }) => all + fen, 0);
  const raised = (project: Project) => project.raised * 100 + sum(added(project));
  const givers = (project: Project) => project.givers + added(project).length;
  const findBy = (key: unknown) => projects.find((one) => one.key === key || isSameId(one.id, key));

  whenPaid(world, 'donation', ({ about }) => {
    const donation = byId(donations, about);
    if (!donation) return;
    Object.assign(donation, { isPaid: true, time: world.now() });
    const points = pointsFor(donation);
    const why = { kind: 'PAYMENT', remark: `捐款：${donation.project.title}`, about } as const;
    if (points) addEntry(world, donation.giver, 'points', points, why);
  });

  const row = (project: Project): Json => ({
    ...project.patient,
    id: project.id,
    autoId: project.key,
    projectId: project.key.slice(1),
    title: project.title,
    content: project.text,
    createTime: timeText(project.time),
    name: project.owner.nickName,
    avatar: world.file(project.owner.avatar),
    lifePics: project.pictures.map((name) => world.file(name)),
    state: project.isOpen ? '1' : '3',
    realMoney: yuan(raised(project)),
    targetMoney: yuan(project.goal * 100),
    moneyNum: givers(project),
  });
  const donationRow = ({ id, project, fen, text, time, giver }: Donation): Json => ({
    ...row(project),
    id,
    autoId: project.key,
    state: '',
    name: giver.nickName,
    money: yuan(fen),
    liNum: pointsFor({ fen }),
    content: text,
    createTime: timeText(time),
  });

  charitySearch(world).set('3', ({ keyword }) =>
    projects.filter(({ isOpen, title }) => isOpen && title.includes(String(keyword))).map(row),
  );

  const request = (donation: Donation, channel: Channel) => ({
    payer: donation.giver,
    purpose: 'donation',
    about: donation.id,
    subject: `捐款：${donation.project.title}`,
    fen: donation.fen,
    channel,
  });
  const opener = ({ query, resident }: Call, key: string, channel: Channel) => {
    requireFields(query, { texts: `${key} money type` });
    const donation = byId(donations, query[key]);
    if (donation?.giver !== resident) return refuse('捐款订单不存在');
    if (fenOf(query.money) !== donation.fen) return refuse('支付金额不正确');
    return pay(world, request(donation, channel));
  };

  return {
    calls: {
      'GET community/social/getSocialInfos': open(({ query }) =>
        paged(
          projects.filter(({ isOpen, title }) => isOpen && title.includes(query.title ?? '')).map(row),
          query,
        ),
      ),
      'GET community/social/statisticSocialHomeNum': open(() => ({
        socialTotalMoney: yuan(projects.reduce((all, project) => all + raised(project), 0)),
        socialTotalNum: projects.reduce((all, project) => all + givers(project), 0),
        isRealm: '1',
      })),
      'GET community/social/getSocialDetailInfo': open(({ query }) => {
        const project = findBy(query.id) ?? refuse('项目不存在');
        const given = donations.filter((one) => one.project === project && one.isPaid);
        return {
          social: row(project),
          socialWithdraws: !project.isOpen ? [{ money: project.goal, time: timeText(project.time) }] : [],
          proves: {
            num: project.proofs.length,
            list: project.proofs.map(([name, content]) => ({ name, content })),
          },
          socialDonates: given.sort((a, b) => b.time - a.time).map(donationRow),
        };
      }),
      'GET community/social/getSocialsByMemberId': ({ query, resident }) =>
        paged(projects.filter(({ owner }) => owner === resident).map(row), query),
      'GET community/social/offShelf': ({ query, resident }) => {
        const project = byId(projects, query.id);
        if (project?.owner !== resident) return refuse('项目不存在');
        if (!project.isOpen) return refuse('项目已下架');
        project.isOpen = false;
      },

      'GET community/donate/getDonates': ({ query, resident }) =>
        paged(
          donations
            .filter(({ giver, isPaid }) => giver === resident && isPaid)
            .sort((a, b) => b.time - a.time)
            .map(donationRow),
          query,
        ),
      'POST community/donate/addSocialDonate': ({ body, resident }) => {
        requireFields(body, { texts: 'autoId money content type payPassword?' });
        const project = byId(projects, parseInt64(String(body.autoId))) ?? refuse('项目不存在');
        if (!project.isOpen) refuse('该项目已下架');
        const fen = fenOf(body.money);
        if (!Number.isSafeInteger(fen) || fen <= 0) refuse('捐款金额不正确');
        const text = String(body.content ?? '');
        const donation: Donation = {
          id: world.newId(),
          project,
          giver: resident,
          fen,
          text,
          time: world.now(),
          isPaid: false,
        };
        donations.push(donation);
        // The balance pays at once.
        if (String(body.type) === '1') pay(world, request(donation, 'balance'), String(body.payPassword));
        return { id: donation.id };
      },
      'POST api/wechat/response/WXPaymentOrderCharity': (call) =>
        wechatOrder(opener(call, 'productId', 'wechat')),
      'POST api/aliPay/response/aliPayCharity': (call) => ({
        orderInfo: alipayOrder(opener(call, 'projectId', 'alipay')),
      }),
    },
  };
};
