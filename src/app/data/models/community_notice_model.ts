import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';
import { UserInfoModel } from './user_info_model';

const text = textRule();

/** A notice from the estate to its residents. */
export const CommunityNoticeModel = model(
  {
    id: intRule()('id'),
    name: text('name'),
    detail: text('detail'),
    createTime: text('createTime'),
    createBy: text('createBy'),
    communityUserId: intRule()('communityUserId'),
  },
  {
    get publisherUser(): UserInfoModel {
      return UserInfoModel.fromJson({ ownerId: this.communityUserId });
    },
  },
);
export type CommunityNoticeModel = Model<typeof CommunityNoticeModel>;
