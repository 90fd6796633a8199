import { asMap, type Json } from '@/app/core/utils/json_value';
import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';
import { UserInfoModel } from './user_info_model';

const text = textRule();

/** A message under a post or a listing. */
export const CommentModel = model({
  commentsId: intRule()('commentsId'),
  commenter: (json: Json) => UserInfoModel.fromJson(asMap(json.commenter)),
  /** For display, as "3小时前". */
  time: text('time'),
  poiName: text('poiName'),
  content: text('content'),
});
export type CommentModel = Model<typeof CommentModel>;
