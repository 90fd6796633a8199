import { countRule, intRule, type Model, model, textRule } from '@/app/core/utils/readers';

const text = textRule();

/** A work in one of a resident's own lists: an image-text post (type 1) or a video (type 2). */
export const MyVideoItemModel = model({
  id: intRule()('id'),
  title: text('title'),
  type: countRule()('type'),
  description: text('description'),
  coverUrl: text('coverUrl'),
  createdAt: text('createdAt'),
  createTime: text('createTime'),
});
export type MyVideoItemModel = Model<typeof MyVideoItemModel>;
