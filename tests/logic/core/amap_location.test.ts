import { expect, test } from 'vitest';
import { AmapLocationService } from '@/app/core/libs/amap_location';
import { calculateAroundHelpDistanceText } from '@/app/core/utils/around_help_distance';
import { CoordinateTransform } from '@/app/core/utils/coordinate_transform';
import { LocationConstants, LocationInfoModel } from '@/app/data/models/location_info_model';
import { type HttpRequest, setHttpTransport, TransportFailure } from '@/platform/http_transport';

let asked: URL;
const answer = (reply: unknown, status = 200) =>
  setHttpTransport(async ({ url }: HttpRequest) => {
    asked = new URL(url);
    if (reply instanceof Error) throw reply;
    return { status, text: typeof reply === 'string' ? reply : JSON.stringify(reply) };
  });

test('converts GPS positions in China to GCJ-02, the coordinates of Chinese maps', () => {
  const moved = CoordinateTransform.wgs84ToGcj02(39.915, 116.404);
  expect(moved.latitude).toBeCloseTo(39.91640428150164, 9);
  expect(moved.longitude).toBeCloseTo(116.41024449916938, 9);
  expect(CoordinateTransform.wgs84ToGcj02(35.68, 139.76)).toEqual({ latitude: 35.68, longitude: 139.76 });
});

test('reads an address whose missing parts are empty lists', async () => {
  const addressComponent = {
    province: '北京市',
    city: [],
    district: '朝阳区',
    adcode: '110105',
    neighborhood: { name: [], type: [] },
    streetNumber: { street: [], number: [] },
  };
  answer({ status: '1', regeocode: { formatted_address: '北京市朝阳区', addressComponent, pois: [] } });
  const { code, pois } = await AmapLocationService.reverseGeocode('116.4435,39.9219');
  expect(code).toBe(1);
  expect(pois).toEqual(
    new LocationInfoModel({
      latitude: 39.9219,
      longitude: 116.4435,
      province: '北京市',
      city: '北京市',
      district: '朝阳区',
      address: '北京市朝阳区',
      adCode: '110105',
    }),
  );
  expect(pois?.fullAddress).toBe('北京市朝阳区');
});

test('reads places whose point is a text, a list or missing', async () => {
  const locations = ['122.1,37.5', ['122.1', '37.5'], [], undefined];
  answer({ status: '1', pois: locations.map((location) => ({ name: '站', address: [], location })) });
  const { pois = [] } = await AmapLocationService.searchPoi('站', 20);
  expect(pois.map(({ longitude, latitude }) => [longitude, latitude])).toEqual([
    [122.1, 37.5],
    [122.1, 37.5],
    [0, 0],
    [0, 0],
  ]);
  expect(pois[0]?.address).toBe('');
  expect(asked.searchParams.get('keywords')).toBe('站');
});

test.each([
  [{ status: '0', info: 'INVALID_USER_KEY' }, 200, 'INVALID_USER_KEY'],
  [{ status: 1, pois: [] }, 200, 'POI搜索失败'],
  ['busy', 503, '服务器错误 (503)'],
  ['<html>', 200, '地图服务暂时不可用，请稍后重试'],
  [new TransportFailure('connection', ''), 0, '网络连接错误'],
  [new TransportFailure('receiveTimeout', ''), 0, '接收响应超时'],
])('says why a search failed: %j', async (reply, status, info) => {
  answer(reply, status);
  expect(await AmapLocationService.searchPoi('站', 20)).toEqual({ code: 0, info });
});

test('returns the length of a route, or undefined when there is none', async () => {
  const way = { origin: '122.1,37.5', destination: '122.2,37.5', mode: 'bike' };
  answer({ status: '1', route: { paths: [{ distance: '1520' }] } });
  expect(await AmapLocationService.routeDistance(way)).toBe(1520);
  expect(asked.pathname).toMatch(/\/direction\/walking$/);
  for (const route of [undefined, { paths: [] }, { paths: [{ distance: '0' }] }]) {
    answer({ status: '1', route });
    expect(await AmapLocationService.routeDistance(way)).toBeUndefined();
  }
  expect(calculateAroundHelpDistanceText(37.5, 122.1, 37.51109, 122.1)).toBe('1.23km');
  expect(calculateAroundHelpDistanceText(37.5, 122.1, 0, 122.1, { unavailableText: '未知' })).toBe('未知');
});

test('a place keeps its fields through toJson and fromJson', () => {
  const place = LocationInfoModel.fromJson({ id: 42, latitude: 37.5, longitude: 122.1, poiName: '站' });
  expect(place.id).toBe('42');
  expect(LocationInfoModel.fromJson(place.toJson())).toEqual(place);
  expect(LocationInfoModel.fromJson({ latitude: '37.5' }).latitude).toBe(37.5);
  expect(LocationInfoModel.fromJson({ adCode: 371002 }).adCode).toBe('371002');
  expect(() => LocationInfoModel.fromJson({ latitude: '北纬' })).toThrow();
  expect(LocationConstants.isNoneLocation(LocationConstants.noneLocation)).toBe(true);
});
