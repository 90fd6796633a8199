import type { Json } from '@/app/core/utils/json_value';
import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule({ nullText: true });

/** An activity of the estate as lists show it. */
export const CommunityActiveModel = model(
  {
    id: intRule()('id'),
    activityName: text('activityName', 'title'),
    orgName: text('orgName', 'organizationName'),
    content: text('activityContent', 'content'),
    creatorName: text('creatorName', 'activityReleasePeople'),
    createTime: text('createTime'),
    pictures: (json: Json) =>
      text(
        'images',
        'coverImage',
        'firstImg',
      )(json)
        .split(',')
        .map((url) => url.trim())
        .filter(Boolean),
  },
  {
    get displayName() {
      return this.activityName || this.orgName;
    },
  },
);
export type CommunityActiveModel = Model<typeof CommunityActiveModel>;
