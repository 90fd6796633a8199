import type { ServerResponse } from 'node:http';
import { drawMap } from './map_picture.ts';
import { metresBetween, metresFrom, type Place, type Point, places } from './seeds/places.ts';

const refuse = (info: string) => ({ status: '0', info });
const accept = (fields: object) => ({ status: '1', info: 'OK', infocode: '10000', ...fields });

function readPoint(text: string | undefined): Point | undefined {
  const [longitude, latitude] = (text ?? '').split(',').map(Number);
  return longitude && latitude ? { latitude, longitude } : undefined;
}

const nearest = (point: Point) =>
  places.map((place) => ({ place, metres: metresBetween(point, place) })).sort((a, b) => a.metres - b.metres);

const poi = (place: Place, metres?: number) => ({
  name: place.name,
  address: place.address,
  location: `${place.longitude},${place.latitude}`,
  pname: place.area.province,
  cityname: place.area.city || place.area.province,
  adname: place.area.district,
  adcode: place.area.adcode,
  distance: metres === undefined ? [] : String(Math.round(metres)),
});

type Answer = (query: Record<string, string | undefined>) => object;

function route({ origin, destination }: Record<string, string | undefined>, detour: number) {
  const [from, to] = [readPoint(origin), readPoint(destination)];
  if (!from || !to) return refuse('INVALID_PARAMS');
  return accept({
    route: { paths: [{ distance: String(Math.round(metresFrom({ ...from }, to) * detour)) }] },
  });
}

const answers: Record<string, Answer> = {
  '/geocode/regeo'({ location, radius }) {
    const point = readPoint(location);
    if (!point) return refuse('INVALID_PARAMS');
    const found = nearest(point);
    const { area, address } = (found[0] as (typeof found)[0]).place;
    const near = found.filter(({ metres }) => metres <= Number(radius));
    const [street] = /^.+?[路街道]/.exec(address) ?? [];
    return accept({
      regeocode: {
        formatted_address: area.province + area.city + area.district + (near[0]?.place.address ?? ''),
        // Where there is nothing to say, the real service sends an empty list.
        addressComponent: {
          province: area.province,
          city: area.city || [],
          district: area.district,
          adcode: area.adcode,
          neighborhood: { name: [], type: [] },
          streetNumber: { street: (near.length > 0 && street) || [], number: [] },
        },
        pois: near.map(({ place, metres }) => poi(place, metres)),
      },
    });
  },

  '/place/text'({ keywords = '', city, offset }) {
    const words = keywords.split(/\s+/).filter(Boolean);
    const found = places.filter(({ name, address, area }) => {
      const text = [name, address, ...Object.values(area)].join(' ');
      return words.every((word) => text.includes(word)) && (!city || text.includes(city));
    });
    // Asked without a city for a name that several have, the real service only says which ones.
    const isVague = !city && new Set(found.map(({ area }) => area)).size > 1;
    return accept({
      count: String(found.length),
      pois: isVague ? [] : found.slice(0, Number(offset)).map((place) => poi(place)),
    });
  },

  '/place/around'({ location, radius, offset }) {
    const point = readPoint(location);
    if (!point) return refuse('INVALID_PARAMS');
    const near = nearest(point).filter(({ metres }) => metres <= Number(radius));
    return accept({ pois: near.slice(0, Number(offset)).map(({ place, metres }) => poi(place, metres)) });
  },

  '/direction/driving': (query) => route(query, 1.4),
  '/direction/walking': (query) => route(query, 1.2),
};

/** Takes the place of the outside map service, below /map/v3. */
export function serveMap(response: ServerResponse, url: URL) {
  const path = url.pathname.replace('/map/v3', '');
  const query = Object.fromEntries(url.searchParams);
  const hasKey = /^[\da-f]{32}$/.test(query.key ?? '');
  const centre = readPoint(query.location);
  if (path === '/staticmap' && hasKey && centre) {
    const [width = 400, height = 400] = (query.size ?? '')
      .split('*')
      .map((side) => Math.min(Number(side), 1024));
    const marker = readPoint(query.markers?.split(':')[1]);
    response.setHeader('Content-Type', 'image/png');
    return response.end(drawMap({ ...centre, width, height, zoom: Number(query.zoom), marker }));
  }
  const answer = answers[path];
  response.setHeader('Content-Type', 'application/json; charset=utf-8');
  if (!answer) return response.writeHead(404).end();
  response.end(JSON.stringify(hasKey ? answer(query) : refuse('INVALID_USER_KEY')));
}
