import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();

/** One of a resident's delivery addresses. */
export const AddressModel = model({
  id: intRule()('id'),
  nikename: text('nikename', 'name'),
  tel: text('tel', 'phone'),
  address: text('address', 'memberAddress'),
});
export type AddressModel = Model<typeof AddressModel>;
