import { asMaps, type Int64, type Json } from '@/app/core/utils/json_value';
import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';
import { pictureRule } from './picture_address';

const text = textRule();
const id = intRule();

export const MallBanner = model({
  id: id('id'),
  title: text('title'),
  url: pictureRule('url'),
  /** What it advertises; 0 for nothing that can be bought. */
  productId: id('productId'),
});
export type MallBanner = Model<typeof MallBanner>;

/** A kind of goods, with the kinds within it. */
export interface MallCategory {
  id: Int64;
  name: string;
  image: string;
  parentId: Int64;
  children: MallCategory[];
}

export const MallCategory = {
  fromJson(json: Json): MallCategory {
    return {
      id: id('id')(json),
      name: text('name')(json),
      image: pictureRule('img', 'image')(json),
      parentId: id('parentId')(json),
      children: asMaps(json.childClassList ?? json.children).map(MallCategory.fromJson),
    };
  },
};
