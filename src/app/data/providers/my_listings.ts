import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { Outdated } from '@/app/core/utils/failure';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { wholeList } from '@/app/core/utils/whole_list';
import { inReview, type ListingKind, listingNames, listingReader } from '@/app/data/models/my_listing';
import { withRows } from '@/app/data/models/response_model';
import { TokenService } from '@/app/data/services/token_service';

const loading = { extra: { loading: true } };

async function getOwn(kind: ListingKind, state: number, title: string, pageNum: number, pageSize: number) {
  const { path, owner, shelf } = listingNames[kind];
  const queryParameters = {
    pageNum,
    pageSize,
    [owner]: TokenService.userId,
    ...(title && { title }),
    [shelf]: state,
  };
  return withRows(
    requireSignIn(await DioHttp.get(`community/${path}/list2`, { queryParameters })),
    listingReader(kind),
  );
}

/** The resident's own listings: those that neighbours can see (`isOn`), or those taken down. */
export const getMyListings = (
  kind: ListingKind,
  isOn: boolean,
  title: string,
  pageNum: number,
  pageSize: number,
) => getOwn(kind, listingNames[kind][isOn ? 'on' : 'off'], title, pageNum, pageSize);

/** New jobs that are still in review. `getMyListings` doesn't return them. */
export const getJobsInReview = async (title: string) => (await getOwn('job', inReview, title, 1, 50)).rows;

const isAt = async (kind: ListingKind, state: number, { images, description }: Json) =>
  (await getOwn(kind, state, '', 1, 10)).rows.some(
    ({ pictures, source }) => pictures.join() === images && source.description === description,
  );

/** Whether a listing that was just published is still in review. Only jobs are reviewed. */
export const awaitsReview = async (kind: ListingKind, listing: Json) =>
  kind === 'job' && isAt(kind, inReview, listing);

/** Whether the server has the listing, either in review or visible to everybody. */
export const isListed = async (kind: ListingKind, listing: Json) =>
  (await isAt(kind, listingNames[kind].on, listing)) || awaitsReview(kind, listing);

const allOn = (kind: ListingKind, isOn: boolean) =>
  wholeList((page, size) => getMyListings(kind, isOn, '', page, size));

const change = (kind: ListingKind, id: Int64, changed: Json, isDone: () => Promise<boolean>) => {
  const { path, id: name } = listingNames[kind];
  const data = { [name]: id, ...changed };
  return ensureDone(() => DioHttp.put(`community/${path}`, { data, ...loading }), isDone);
};

export const updateListingShelf = (kind: ListingKind, id: Int64, isOn: boolean) => {
  const { shelf, on, off } = listingNames[kind];
  const isThere = async () => (await allOn(kind, isOn)).some((one) => one.id === id);
  return change(kind, id, { [shelf]: isOn ? on : off }, isThere);
};

/**
 * Throws `Outdated` if one of the listings is no longer in the list where the page shows it: it was sold, or changed on
 * another phone. The server doesn't check that, and would put a sold item on sale again.
 */
export async function ensureOnShelf(kind: ListingKind, isOn: boolean, ...ids: Int64[]) {
  const there = (await allOn(kind, isOn)).map(({ id }) => id);
  if (!ids.every((id) => there.includes(id)))
    throw new Outdated(`已${isOn ? '售出或下架' : '上架或删除'}，请核对后再操作`);
}

/** In yuan. */
export const updateListingPrice = (kind: ListingKind, id: Int64, price: number) =>
  change(kind, id, { [listingNames[kind].price]: price }, async () =>
    (await allOn(kind, true)).some((one) => one.id === id && one.price === price),
  );

export async function deleteListings(kind: ListingKind, ids: Int64[]) {
  if (ids.length === 0) return;
  await ensureDone(
    () => DioHttp.delete(`community/${listingNames[kind].path}/${ids.join(',')}`, loading),
    async () => {
      const left = await Promise.all([allOn(kind, true), allOn(kind, false)]);
      return left.flat().every(({ id }) => !ids.includes(id));
    },
  );
}
