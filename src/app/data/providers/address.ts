import { DioHttp } from '@/app/core/utils/dio_http';
import type { Int64 } from '@/app/core/utils/json_value';
import { AddressModel, addressJson } from '@/app/data/models/address_model';
import { withRows } from '@/app/data/models/response_model';
import { latestAddresses } from '@/app/data/services/latest_addresses';

/** The resident's delivery addresses, or only the default one. */
export async function getAddressList(limit: number, { isDefault = false } = {}) {
  const queryParameters = { page: 1, limit, ...(isDefault && { default1: 1 }) };
  const reply = withRows(await DioHttp.get('visit/address/androidList', { queryParameters }), AddressModel);
  reply.rows.forEach(latestAddresses.note);
  return reply;
}

export async function getDefaultAddress(): Promise<AddressModel | undefined> {
  const { rows = [] } = await getAddressList(1, { isDefault: true });
  return rows[0];
}

const loading = { extra: { loading: true } };

export const addAddress = (address: AddressModel) =>
  DioHttp.post('visit/address', { data: addressJson(address), ...loading });

export async function updateAddress(address: AddressModel) {
  const data = { ...addressJson(address), modify: true, isModify: true };
  const reply = await DioHttp.post('visit/address', { data, ...loading });
  latestAddresses.note(address);
  return reply;
}

export const deleteAddress = (id: Int64) => DioHttp.delete(`visit/address/${id}`, loading);

export const setDefaultAddress = (id: Int64) =>
  DioHttp.get('visit/address/setDefaultAddress', {
    queryParameters: { id },
    extra: { loading: true, changesData: true },
  });
