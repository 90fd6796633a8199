import { countRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();

/** A fault in the estate that a resident has reported. */
export const CommunityMaintenanceRequestModel = model(
  {
    id: text('id'),
    faultType: text('faultType'),
    address: text('address'),
    description: text('description'),
    pictures: (json) => text('images')(json).split(',').filter(Boolean),
    status: countRule()('status'),
  },
  {
    get isHandled(): boolean {
      return this.status === 1;
    },
  },
);
export type CommunityMaintenanceRequestModel = Model<typeof CommunityMaintenanceRequestModel>;
