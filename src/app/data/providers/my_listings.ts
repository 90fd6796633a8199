import { DioHttp } from '@/app/core/utils/dio_http';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { type ListingKind, listingNames, listingReader } from '@/app/data/models/my_listing';
import { withRows } from '@/app/data/models/response_model';
import { TokenService } from '@/app/data/services/token_service';

const loading = { extra: { loading: true } };

/** What the resident has published, on the shelf or off it. */
export async function getMyListings(
  kind: ListingKind,
  isOn: boolean,
  title: string,
  pageNum: number,
  pageSize: number,
) {
  const { path, owner, shelf, on, off } = listingNames[kind];
  const queryParameters = {
    pageNum,
    pageSize,
    [owner]: TokenService.userId,
    ...(title && { title }),
    [shelf]: isOn ? on : off,
  };
  return withRows(await DioHttp.get(`community/${path}/list2`, { queryParameters }), listingReader(kind));
}

async function change(kind: ListingKind, id: Int64, changed: Json) {
  const names = listingNames[kind];
  await DioHttp.put(`community/${names.path}`, { data: { [names.id]: id, ...changed }, ...loading });
}

export const updateListingShelf = (kind: ListingKind, id: Int64, isOn: boolean) => {
  const { shelf, on, off } = listingNames[kind];
  return change(kind, id, { [shelf]: isOn ? on : off });
};
/** In yuan. */
export const updateListingPrice = (kind: ListingKind, id: Int64, price: number) =>
  change(kind, id, { [listingNames[kind].price]: price });

export async function deleteListings(kind: ListingKind, ids: Int64[]) {
  if (ids.length > 0) await DioHttp.delete(`community/${listingNames[kind].path}/${ids.join(',')}`, loading);
}
