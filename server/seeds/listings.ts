import type { Listing, ListingKind, Spot } from '../shared/listings.ts';
import { comment, react } from '../shared/reactions.ts';
import type { Resident, World } from '../world.ts';
import { offers } from './listing_offers.ts';
import { type Place, places } from './places.ts';
import { kindWords, moments, stories, thanks, works } from './posts.ts';
import { chance } from './residents.ts';

const day = 86_400_000;

/** A place as listings store it. */
export const spotAt = ({ name, address, latitude, longitude, area }: Place): Spot => ({
  province: area.province,
  city: area.city,
  district: area.district,
  street: /^.+?[路街道]/.exec(address)?.[0] ?? '',
  address,
  poiName: name,
  adCode: area.adcode,
  latitude,
  longitude,
});

export function seedListings(world: World): Listing[] {
  const people = world.residents;
  const who = (key: string) =>
    people.find(({ phone, nickName }) => phone === key || nickName === key) as Resident;
  const spots = places.slice(0, 12).map(spotAt);
  const listings: Listing[] = [];

  function add(owner: Resident, kind: ListingKind, daysAgo: number, what: Partial<Listing>) {
    const n = listings.length;
    const listing = {
      kind,
      id: world.newId(),
      owner,
      title: '',
      text: what.title ?? '',
      pictures: [],
      place: spots[n % spots.length] as Spot,
      fen: 0,
      shelf: 'on',
      views: 40 + Math.round(chance(n, 3) * 900),
      time: Date.now() - daysAgo * day,
      more: {},
      ...what,
    } satisfies Listing;
    listings.push(listing);
    // The first four are the ones whom developers sign in as: they like and keep more than others.
    const some = (share: number) =>
      people.filter((one, i) => one !== owner && chance(n, i + 7) < (i < 4 ? share * 2.4 : share));
    world.at(listing.time + 3_600_000, () => {
      for (const one of some(0.34)) react(world, one, 'like', listing, true);
      for (const one of some(0.16)) react(world, one, 'favorite', listing, true);
      for (const [i, one] of some(0.07).entries()) {
        const { name: placeName } = places[(n + i) % 5] as Place;
        const text = kindWords[(n * 5 + i) % kindWords.length] as string;
        const parent = comment(world, one, listing, text, { placeName });
        if (i === 0 && n % 2 === 0)
          comment(world, owner, listing, thanks[n % thanks.length] as string, { parent, placeName });
      }
    });
  }

  for (const [dataType, all] of [works, moments].entries()) {
    for (const [key, entries] of Object.entries(all)) {
      entries.forEach(([title, picture, film], age) => {
        const isVideo = picture.startsWith('videos/');
        add(who(key), isVideo ? 'video' : 'article', age * 2.6 + dataType + 0.2 + chance(title.length, age), {
          title,
          text: stories[picture]?.text ?? title,
          pictures: [picture, ...(stories[picture]?.more ?? [])].map((name) => `${name}.webp`),
          ...(isVideo && { video: film ? `videos/${film}` : `${picture}.mp4` }),
          more: { dataType: dataType === 0 ? 0 : 3 },
        });
      });
    }
  }
  offers.forEach(({ by, pictures, yuan, ...what }, age) => {
    const owner = who(by);
    const contact = { contactName: owner.nickName, contactPhone: owner.phone };
    const house = { owner: owner.nickName, tel: owner.phone };
    add(owner, what.kind, age * 0.7 + 0.1, {
      ...what,
      pictures: pictures.map((name) => `${name}.webp`),
      fen: yuan * 100,
      more: { ...(what.kind === 'house' ? house : contact), ...what.more },
    });
  });
  return listings.sort((a, b) => b.time - a.time);
}
