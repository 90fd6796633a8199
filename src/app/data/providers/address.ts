import { DioHttp } from '@/app/core/utils/dio_http';
import { asMaps } from '@/app/core/utils/json_value';
import { AddressModel } from '@/app/data/models/address_model';

/** The resident's delivery addresses, or only the default one. */
export async function getAddressList(limit: number, { isDefault = false } = {}) {
  const queryParameters = { page: 1, limit, ...(isDefault && { default1: 1 }) };
  const reply = await DioHttp.get('visit/address/androidList', { queryParameters });
  return { ...reply, rows: asMaps(reply.rows).map(AddressModel.fromJson), data: undefined };
}
