import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';

/** What the estate lets its residents know. */
export const CommunityNoticeModel = model({ id: intRule()('id'), name: textRule()('name') });
export type CommunityNoticeModel = Model<typeof CommunityNoticeModel>;
