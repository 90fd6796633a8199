import { DioHttp } from '@/app/core/utils/dio_http';
import { asMap, asMaps, type Int64, type Json, JsonValue } from '@/app/core/utils/json_value';
import { FoundGroupbuyModel } from '@/app/data/models/groupbuy/found_groupbuy';
import { GroupbuyModel } from '@/app/data/models/groupbuy/groupbuy';
import { GroupbuyDetailModel } from '@/app/data/models/groupbuy/groupbuy_detail';
import {
  CommunityGroupbuyOrderAttentionModel,
  GroupbuyOrderModel,
} from '@/app/data/models/groupbuy/groupbuy_order';
import {
  CommunityGroupbuyMessageModel,
  CommunityGroupbuyRecentModel,
  GroupbuyLocationModel,
} from '@/app/data/models/groupbuy/groupbuy_portal';
import { GroupbuyCateModel, LocalMallBannerModel } from '@/app/data/models/local_mall_api';
import type { LocationInfoModel } from '@/app/data/models/location_info_model';
import { withData, withRows } from '@/app/data/models/response_model';

const loading = { extra: { loading: true } };
const products = 'shopping/api/community/groupProduct';
const orders = 'shopping/api/community/groupOrder';

export async function getCommunityGroupbuyBanners() {
  const queryParameters = { type: 5, showType: 1 };
  const path = 'marketing/api/two/chat/banner/getBannerList';
  return withData(await DioHttp.get(path, { queryParameters }), LocalMallBannerModel).rows;
}

/** The categories, as a tree of two levels. */
export async function getCommunityGroupbuyCateList() {
  const queryParameters = { grade: 2, type: 1 };
  const path = 'shopping/api/community/group/web/getGroupClassListByApp';
  return withData(await DioHttp.get(path, { queryParameters }), GroupbuyCateModel).rows;
}

interface Search {
  page: number;
  size?: number;
  place: LocationInfoModel;
  /** 1 the nearest first, 2 the best, 3 the most sold, 4 the cheapest. */
  sortType?: number;
  classId?: Int64;
}

export async function getCommunityGroupbuyList({ page, size = 10, place, sortType = 0, classId }: Search) {
  const queryParameters = {
    limit: size,
    page,
    lat: String(place.latitude),
    lon: String(place.longitude),
    mallType: 1,
    sortType,
    ...(classId && { classId: String(classId) }),
  };
  return withRows(
    await DioHttp.get('shopping/api/product/search/getProductList', { queryParameters }),
    GroupbuyModel,
  );
}

/** Searches by product name. */
export async function getProductGroupCardList(page: number, productName: string, place: LocationInfoModel) {
  const { latitude, longitude } = place;
  const queryParameters = { page, limit: 10, productName, latitude, longitude };
  const path = 'shopping/api/product/search/getSecKillProductList';
  return withRows(await DioHttp.get(path, { queryParameters }), FoundGroupbuyModel);
}

interface FlashSearch {
  page?: number;
  size?: number;
  place: LocationInfoModel;
  sortType?: number;
  classId?: Int64;
}

/** Flash sales of the group leaders nearby. `size` is a number of leaders, each with any number of products. */
export async function getCommunityGroupbuySkillList({
  page = 1,
  size = 4,
  place,
  sortType = 0,
  classId,
}: FlashSearch) {
  const queryParameters = {
    sortType,
    limit: size,
    page,
    latitude: String(place.latitude),
    longitude: String(place.longitude),
    ...(classId && { classId: String(classId) }),
  };
  const { data, rows } = await DioHttp.get(`${products}/getSecKillGroupProductListByLoc`, {
    queryParameters,
  });
  const sold = asMaps(data ?? rows).flatMap(({ siteName, groupProductList }) =>
    asMaps(groupProductList).map((product) =>
      GroupbuyModel.fromJson({
        ...product,
        siteName,
        isSeckill: 1,
        sales: product.orderNum ?? product.sales,
      }),
    ),
  );
  return { rows: sold };
}

export async function getCommunityGroupbuySkillCateList() {
  return withData(await DioHttp.get(`${products}/querySecKillGoodsClass`), GroupbuyCateModel).rows;
}

export async function getNearestCommunityGroupbuyMaster({ latitude, longitude }: LocationInfoModel) {
  const queryParameters = { latitude: String(latitude), longitude: String(longitude) };
  const path = 'shopping/api/community/group/master/getNearestGroupMaster';
  const { data } = await DioHttp.get(path, { queryParameters });
  return data ? GroupbuyLocationModel.fromJson(data) : undefined;
}

export async function getCommunityGroupbuyDetail(id: Int64) {
  const { data } = await DioHttp.get(`${products}/getQztGroupProductDetail`, { queryParameters: { id } });
  return data ? GroupbuyDetailModel.fromJson(data) : undefined;
}

export async function getCommunityGroupbuyRecentList(page: number) {
  const queryParameters = { limit: 10, page };
  return withData(
    await DioHttp.get(`${products}/getUserQztGroupProductDetail`, { queryParameters }),
    CommunityGroupbuyRecentModel,
  );
}

export async function getCommunityGroupbuyListByLeader(masterId: Int64, type: number, page: number) {
  const queryParameters = { masterId, type, limit: 10, page };
  const path = `${products}/getQztGroupProductListByMasterInfo`;
  return withData(await DioHttp.get(path, { queryParameters }), CommunityGroupbuyRecentModel);
}

export async function getCommunityGroupbuyMessageList(page: number) {
  const queryParameters = { limit: 10, page };
  const path = 'shopping/api/community/group/message/getUserMessageList';
  return withData(await DioHttp.get(path, { queryParameters }), CommunityGroupbuyMessageModel);
}

export async function getCommunityGroupbuyUnreadMessageCount(): Promise<number> {
  const { data, rows } = await DioHttp.get('shopping/api/community/group/message/getUserMessageNumber');
  return Number(JsonValue.intValue(data ?? rows));
}

/** In yuan; empty if the leader doesn't deliver to that place. */
export async function getCommunityGroupbuyDeliveryFee(groupId: Int64, latitude: number, longitude: number) {
  const queryParameters = {
    groupId: String(groupId),
    latitude: String(latitude),
    longitude: String(longitude),
  };
  const { data, rows } = await DioHttp.get(`${orders}/getDeliveryPrice`, { queryParameters });
  return String(data ?? rows ?? '');
}

/** Places an order. With the balance, it is paid at once. */
export async function payCommunityGroupbuyOrder(payload: Json): Promise<Json> {
  const { data, rows } = await DioHttp.post(`${orders}/payGroupOrder`, { data: payload, ...loading });
  return asMap(data ?? rows);
}

export async function getCommunityGroupbuyOrderAttention() {
  const { data, rows } = await DioHttp.get(`${orders}/getUserOrderTotal`);
  return CommunityGroupbuyOrderAttentionModel.fromJson(data ?? rows);
}

/** The resident's orders with this `state`; 0 for all. */
export async function getCommunityGroupbuyOrderList(state: number, page: number) {
  const queryParameters = { type: state, limit: 10, page };
  return withData(await DioHttp.get(`${orders}/getUserOrderList`, { queryParameters }), GroupbuyOrderModel);
}

export async function getCommunityGroupbuyOrderDetail(orderId: Int64) {
  const { data } = await DioHttp.get(`${orders}/findGroupOrderById`, { queryParameters: { orderId } });
  return data ? GroupbuyOrderModel.fromJson(data) : undefined;
}

export const applyCommunityGroupbuyRefund = (orderId: Int64) =>
  DioHttp.get(`${orders}/applyRefund`, {
    queryParameters: { orderId },
    extra: { loading: true, changesData: true },
  });
