export interface Point {
  latitude: number;
  longitude: number;
}

export interface Place extends Point {
  name: string;
  address: string;
  area: Area;
}

interface Area {
  province: string;
  /** Empty in cities that are their own province. */
  city: string;
  district: string;
  adcode: string;
  latitude: number;
  longitude: number;
}

const areaRows: [string, string, string, string, number, number][] = [
  ['浙江省', '杭州市', '拱墅区', '330105', 30.2905, 120.152],
  ['山东省', '威海市', '环翠区', '371002', 37.5133, 122.1204],
  ['北京市', '', '朝阳区', '110105', 39.9219, 116.4435],
  ['上海市', '', '浦东新区', '310115', 31.2215, 121.5447],
  ['广东省', '深圳市', '南山区', '440305', 22.5333, 113.9304],
];

const areas: Area[] = areaRows.map(([province, city, district, adcode, latitude, longitude]) => {
  return { province, city, district, adcode, latitude, longitude };
});

/** By district: name, address, and how many metres east and north of the middle of its area. */
const placeRows: Record<string, [string, string, number, number][]> = {
  '330105': [
    ['澄屿花园', '滨河路18号', 0, 0],
    ['澄屿花园南门', '滨河路与梧桐街交叉口', 30, -180],
    ['澄屿社区服务中心', '梧桐街6号', 210, -120],
    ['澄屿小学', '书院路2号', -320, 240],
    ['澄屿公园', '滨河路99号', 480, 260],
    ['澄屿农贸市场', '梧桐街31号', 390, -260],
    ['澄屿地铁站B口', '书院路', -460, -90],
    ['澄屿图书馆', '书院路15号', -280, 420],
    ['澄屿社区卫生服务站', '梧桐街12号', 250, -60],
    ['喷泉广场', '滨河路40号', 140, 90],
    ['晨光牧场鲜奶站', '梧桐街20号', 320, -170],
    ['老巷面馆', '梧桐街27号', 350, -210],
    ['鲜果时光', '滨河路22号', 60, -40],
    ['安心到家家政', '书院路8号', -210, 150],
    ['滨河养老服务中心', '滨河路61号', 270, 190],
    ['运河文化公园', '运河东路1号', 900, 760],
    ['北岸购物中心', '运河东路88号', 1250, 420],
    ['市第三人民医院', '学院北路39号', -1400, 980],
  ],
  '371002': [
    ['威海公园', '海滨中路57号', 620, -540],
    ['幸福门', '海滨中路', 540, -80],
    ['环翠楼公园', '环翠楼街', -860, 210],
    ['威海站', '青岛中路', -700, -5200],
    ['海港客运站', '海滨北路53号', 480, 640],
  ],
  '110105': [
    ['朝阳公园', '朝阳公园南路1号', 2900, 1900],
    ['团结湖公园', '团结湖南里16号', 600, 700],
    ['日坛公园', '日坛北路6号', -450, -620],
  ],
  '310115': [
    ['世纪公园', '锦绣路1001号', 700, -400],
    ['滨江大道', '滨江大道', -4200, 1800],
  ],
  '440305': [
    ['深圳湾公园', '滨海大道', 2600, -1700],
    ['南山图书馆', '南山大道2093号', -500, 200],
  ],
};

const degree = 111_320;

const placeIn = (area: Area, [name, address, east, north]: [string, string, number, number]): Place => ({
  name,
  address,
  latitude: Number((area.latitude + north / degree).toFixed(6)),
  longitude: Number((area.longitude + east / degree / Math.cos((area.latitude * Math.PI) / 180)).toFixed(6)),
  area,
});

export const places: Place[] = areas.flatMap((area) =>
  (placeRows[area.adcode] ?? []).map((row) => placeIn(area, row)),
);

/** A place so many metres east and north of 澄屿花园. */
export const nearby = (name: string, address: string, east: number, north: number): Place =>
  placeIn(areas[0] as Area, [name, address, east, north]);

export const home = places[0] as Place;

/** Exact enough within a town. */
export const metresBetween = (a: Point, b: Point): number =>
  degree *
  Math.hypot(a.latitude - b.latitude, (a.longitude - b.longitude) * Math.cos((a.latitude * Math.PI) / 180));

/** The position that a request sends. Calls have two names for each coordinate; missing ones are NaN. */
export const positionIn = (asked: Record<string, unknown>): Point => ({
  latitude: Number(asked.lat ?? asked.latitude),
  longitude: Number(asked.lon ?? asked.longitude),
});

/** The metres from the caller to a place. Callers from more than 50 km away count as standing in 澄屿花园. */
export function metresFrom(asked: Record<string, unknown>, place: Point): number {
  const metres = metresBetween(place, positionIn(asked));
  return metres < 50_000 ? metres : metresBetween(place, home);
}
