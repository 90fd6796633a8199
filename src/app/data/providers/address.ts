import { DioHttp } from '@/app/core/utils/dio_http';
import { AddressModel } from '@/app/data/models/address_model';
import { withRows } from '@/app/data/models/response_model';

/** The resident's delivery addresses, or only the default one. */
export async function getAddressList(limit: number, { isDefault = false } = {}) {
  const queryParameters = { page: 1, limit, ...(isDefault && { default1: 1 }) };
  return withRows(await DioHttp.get('visit/address/androidList', { queryParameters }), AddressModel);
}
