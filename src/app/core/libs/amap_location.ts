import { Failure, failureText } from '@/app/core/utils/failure';
import { asMap, asMaps, decodeJson, isMap, type Json } from '@/app/core/utils/json_value';
import { LocationInfoModel } from '@/app/data/models/location_info_model';
import { sendHttp, TransportFailure } from '@/platform/http_transport';
import { settings } from '@/settings';

/** What the map service answered: `code` 1 with its places, or 0 with the reason in `info`. */
export interface ReturnModel<Places> {
  code: 0 | 1;
  info: string;
  pois?: Places;
}

interface Point {
  latitude: number;
  longitude: number;
}

/** A point as the map service writes it, longitude first. */
export const coordinateText = ({ latitude, longitude }: Point) => `${longitude},${latitude}`;

const unreadable = '地图服务暂时不可用，请稍后重试';
const transportTexts = {
  connection: '网络连接错误',
  sendTimeout: '发送请求超时',
  receiveTimeout: '接收响应超时',
};

const address = (path: string, query: Record<string, string>) =>
  `${settings.mapServer}${path}?${new URLSearchParams({ key: settings.mapKey, ...query })}`;

async function ask<T>(
  path: string,
  query: Record<string, string>,
  refusal: string,
  read: (reply: Json) => T,
): Promise<ReturnModel<T>> {
  try {
    const limits = { sendTimeout: 30_000, receiveTimeout: 30_000 };
    const { status, text } = await sendHttp({
      method: 'GET',
      url: address(path, query),
      headers: {},
      ...limits,
    });
    if (status < 200 || status > 299) throw new Failure(`服务器错误 (${status})`);
    const reply = asMap(decodeJson(text));
    if (reply.status !== '1') return { code: 0, info: textIn(reply.info) || refusal };
    return { code: 1, info: '', pois: read(reply) };
  } catch (error) {
    if (error instanceof TransportFailure) return { code: 0, info: transportTexts[error.kind] };
    return { code: 0, info: error instanceof Failure ? failureText(error) : unreadable };
  }
}

/** Reads a text. In place of an empty one, the service sends an empty list. */
function textIn(value: unknown): string {
  const text = Array.isArray(value) ? value[0] : value;
  return typeof text === 'string' ? text : '';
}

function readPoint(text: string): Point {
  const [longitude, latitude] = text.split(',').map((part) => Number(part) || 0);
  return latitude === undefined ? { latitude: 0, longitude: 0 } : { latitude, longitude: longitude ?? 0 };
}

const readPois = (reply: Json) =>
  asMaps(reply.pois).map(
    (poi) =>
      new LocationInfoModel({
        ...readPoint(Array.isArray(poi.location) ? poi.location.slice(0, 2).join() : textIn(poi.location)),
        province: textIn(poi.pname),
        city: textIn(poi.cityname),
        district: textIn(poi.adname),
        address: textIn(poi.address),
        poiName: textIn(poi.name),
        adCode: textIn(poi.adcode),
      }),
  );

function readAddress({ regeocode }: Json, point: Point): LocationInfoModel {
  if (!isMap(regeocode)) throw new Failure(unreadable);
  // For places at sea and abroad, the service reports success but sends only empty lists.
  if (Array.isArray(regeocode.formatted_address)) throw new Failure('该位置没有地址信息');
  const area = asMap(regeocode.addressComponent);
  return new LocationInfoModel({
    ...point,
    province: textIn(area.province),
    // Beijing, Shanghai and the like are both province and city, and the service only fills in the province.
    city: Array.isArray(area.city) ? textIn(area.province) : textIn(area.city),
    district: textIn(area.district),
    street: textIn(asMap(area.streetNumber).street),
    address: textIn(regeocode.formatted_address),
    poiName: textIn(asMaps(regeocode.pois)[0]?.name) || textIn(asMap(area.neighborhood).name),
    adCode: textIn(area.adcode),
  });
}

/** The client of the map service. Requests never reject, but return `code` 0 with the reason. Points are in GCJ-02. */
export const AmapLocationService = {
  /** The address of a point, given as "longitude,latitude". */
  reverseGeocode(location: string): Promise<ReturnModel<LocationInfoModel>> {
    const query = { location, extensions: 'all', poitype: '', radius: '300', roadlevel: '0' };
    return ask('/geocode/regeo', query, '逆地理编码失败', (reply) => readAddress(reply, readPoint(location)));
  },

  /** Without a city, the service often finds no places for a name that many cities have, such as "人民广场". */
  searchPoi(keywords: string, pageSize: number, { city = '' } = {}) {
    const page = { offset: String(pageSize), page: '1' };
    const query = { keywords, city, citylimit: 'true', output: 'json', ...page };
    return ask('/place/text', query, 'POI搜索失败', readPois);
  },

  /** Searches in `city` and, unless a place there has just this name, also elsewhere. `city` may be empty. */
  async searchCityFirst(keywords: string, pageSize: number, city: string) {
    const near = await this.searchPoi(keywords, pageSize, { city });
    // "中山公园(地铁站)" has the name "中山公园", but a shop called "杭州西湖龙井" doesn't have the name "杭州西湖".
    const isThere = near.pois?.some(({ poiName }) => poiName.split('(')[0] === keywords);
    if (!city || !near.pois || isThere) return near;
    const anywhere = await this.searchPoi(keywords, pageSize);
    if (near.pois.length === 0) return anywhere;
    const elsewhere = anywhere.pois?.filter((place) => place.city !== city) ?? [];
    // `city` comes first, unless the words name another one: as 杭州, not 杭州市.
    const names = [elsewhere[0]?.city, elsewhere[0]?.district];
    const isSaid = names.some((name) => name && keywords.includes(name.replace(/市$/, '')));
    return { ...near, pois: isSaid ? [...elsewhere, ...near.pois] : [...near.pois, ...elsewhere] };
  },

  /** Up to 20 places within a kilometre, the nearest first. */
  searchAround(location: string) {
    const query = {
      location,
      keywords: '',
      radius: '1000',
      output: 'json',
      offset: '20',
      sortrule: 'distance',
    };
    return ask('/place/around', query, '周边搜索失败', readPois);
  },

  /** The length of the route in metres; undefined when there is none or the request fails. */
  async routeDistance({ origin, destination, mode }: Route): Promise<number | undefined> {
    const [way, strategy] = mode === 'driving' ? ['driving', { strategy: '10' }] : ['walking', {}];
    const query = { origin, destination, output: 'json', ...strategy };
    const { pois: metres } = await ask(`/direction/${way}`, query, '', (reply) =>
      Number(asMaps(asMap(reply.route).paths)[0]?.distance),
    );
    return metres && metres > 0 ? metres : undefined;
  },

  /** The URL of a map picture centred on a point. `width` and `height` are in pixels. */
  staticMapUrl({ width, height, zoom, marker = false, ...point }: StaticMap): string {
    const location = coordinateText(point);
    const size = { zoom: String(zoom), size: `${width}*${height}` };
    return address('/staticmap', { location, ...size, ...(marker && { markers: `mid,,A:${location}` }) });
  },
};

interface Route {
  /** Both as "longitude,latitude". */
  origin: string;
  destination: string;
  /** "driving"; anything else is on foot. */
  mode: string;
}

interface StaticMap extends Point {
  width: number;
  height: number;
  zoom: number;
  marker?: boolean;
}
