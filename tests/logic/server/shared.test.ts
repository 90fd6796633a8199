/*
 * Checks the rules of the server's shared data: who may open an archive, which price or number of
 * places applies, and whether the seeds fit together. Each test creates its own World and works on
 * the residents, products and listings seeded there, so a change to the seeds can break a test
 * without any change to the rules.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { answers } from '../../../server/seeds/answers.ts';
import { activitiesOf, organisationsOf, peopleIn, signUp } from '../../../server/shared/activities.ts';
import { billsOf } from '../../../server/shared/bills.ts';
import { catalogueOf, productOf } from '../../../server/shared/catalogue.ts';
import { couponsOf } from '../../../server/shared/coupons.ts';
import {
  addToFamily,
  archiveFor,
  memberFor,
  ownArchive,
  relativesOf,
} from '../../../server/shared/families.ts';
import { yuan } from '../../../server/shared/ledger.ts';
import { listingsOf, removeListings } from '../../../server/shared/listings.ts';
import { type Resident, World } from '../../../server/world.ts';

test('an archive opens for its owner and their family only, and joining works both ways', () => {
  const world = new World();
  const [xiaoman, zhou, chen] = world.residents as [Resident, Resident, Resident];
  const archive = ownArchive(world, xiaoman);
  const relation = relativesOf(world, zhou).find((one) => one.archive === archive);
  // The id is accepted as text here and as a number below.
  expect(archiveFor(world, zhou, String(archive.id))).toBe(archive);
  expect(() => archiveFor(world, chen, archive.id)).toThrow('没有权限');
  expect(() => memberFor(world, chen, relation?.id)).toThrow('不在您的家庭中');

  // One call has two effects: chen may now open this archive, and chen's own archive appears in
  // xiaoman's family under the last word given, 哥哥.
  addToFamily(world, chen, archive, '妹妹', '哥哥');
  expect(archiveFor(world, chen, archive.id)).toBe(archive);
  const back = relativesOf(world, xiaoman).find(({ relationship }) => relationship === '哥哥');
  expect(memberFor(world, xiaoman, back?.id)).toBe(ownArchive(world, chen));
});

test('a new resident gets the archive that their family has created with that phone number', () => {
  const world = new World();
  const father = relativesOf(world, world.residents[0] as Resident).find(
    (one) => one.relationship === '爸爸',
  );
  // Joining with the phone number stored in the father's archive must hand over that very archive,
  // not a new one. The family link exists from his side as well, with the resident who has him as
  // father shown as 女儿.
  const joined = world.join(String(father?.archive.data.phone));
  expect(ownArchive(world, joined)).toBe(father?.archive);
  expect(relativesOf(world, joined)).toMatchObject([{ relationship: '女儿' }]);
});

test('coupons and bills can still be read after their resident has changed the phone number', () => {
  const world = new World();
  const xiaoman = world.residents[0] as Resident;
  // A lookup of owners by their old phone number would find nobody after this change. The checks
  // compare the resident object itself, which stays the same.
  xiaoman.phone = '13512345678';
  expect(couponsOf(world).own[0]?.owner).toBe(xiaoman);
  expect(billsOf(world)[0]?.owner).toBe(xiaoman);
});

test('the usual prices apply again after a flash sale', () => {
  const world = new World();
  const product = catalogueOf(world).products.find(({ saleEnds }) => saleEnds);
  const [spec] = product?.specs ?? expect.fail('nothing is on sale');
  expect(spec.fen).toBeLessThan(spec.oldFen);
  // Moving the end one millisecond into the past is enough: productOf must then give the old price
  // without anybody resetting the product.
  if (product) product.saleEnds = world.now() - 1;
  expect(productOf(world, product?.id).specs[0].fen).toBe(spec.oldFen);
});

test('an activity accepts each resident once, and no more people than it has places', () => {
  const world = new World();
  const activity = activitiesOf(world).findLast(({ signUps }) => signUps.length > 0);
  if (!activity) throw new Error('nobody has signed up for anything');
  expect(() => signUp(world, activity, activity.signUps[0]?.resident as Resident)).toThrow('已报名');
  // Places are counted in people, not in sign-ups, since one resident can bring several. The
  // refused attempt with one too many must take no place, or the next one, which fills the
  // activity exactly, would fail.
  const free = activity.places - peopleIn(activity);
  expect(() => signUp(world, activity, world.join('13000130000'), { people: free + 1 })).toThrow('名额不足');
  signUp(world, activity, world.join('13000130001'), { people: free });
  expect(peopleIn(activity)).toBe(activity.places);
});

test("removing one's own listing together with somebody else's removes neither", () => {
  const world = new World();
  const all = listingsOf(world);
  const mine = all.find(({ owner }) => owner === world.residents[0]);
  const other = all.find(({ owner }) => owner === world.residents[1]);
  // One's own id comes first in the list, so all ids have to be checked before the first removal;
  // otherwise that listing would be gone when the second id is refused.
  expect(() => removeListings(world, mine?.owner as Resident, `${mine?.id},${other?.id}`)).toThrow('只能');
  expect(all).toContain(mine);
});

test('products that the assistant offers are sold by shops with the same name and price', () => {
  const world = new World();
  const cards = answers.flatMap((answer) => answer.cards ?? []).filter(({ productId }) => productId);
  // Without this check the loop would pass unnoticed if no card had a product.
  expect(cards).not.toHaveLength(0);
  for (const { productId, title, price, shopName } of cards) {
    const { name, specs, shop, trade } = productOf(world, productId);
    const offered = {
      title: name,
      price: `¥${yuan(specs[0].fen).replace(/\.?0+$/, '')}`,
      shopName: shop.name,
      trade,
    };
    // The page that a card opens can only order products of shops.
    expect(offered).toEqual({ title, price, shopName, trade: 'store' });
  }
});

test('all pictures and videos in the seeds exist', () => {
  const world = new World();
  const { shops, products, banners, categories, workers } = catalogueOf(world);
  const names = [
    ...listingsOf(world).flatMap(({ pictures, video }) => [...pictures, video ?? '']),
    ...products.flatMap(({ pictures }) => pictures),
    ...[...shops, ...banners, ...categories].map(({ picture }) => picture),
    ...activitiesOf(world).flatMap(({ pictures }) => pictures),
    ...organisationsOf(world).map(({ logo }) => logo),
    ...[...workers, ...world.residents].map(({ avatar }) => avatar),
  ];
  // An empty name stands for no picture, as with a listing without a video, and does not count as
  // missing. The path is relative, so the tests have to run from the folder that contains server.
  const isMissing = (name: string) => name && !existsSync(`server/assets/${name}`);
  expect(names.filter(isMissing)).toEqual([]);
});
