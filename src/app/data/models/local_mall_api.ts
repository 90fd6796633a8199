import { asMaps, type Int64, type Json } from '@/app/core/utils/json_value';
import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';
import { pictureRule } from './picture_address';

const text = textRule();
const id = intRule();

export const LocalMallBannerModel = model({
  id: id('id'),
  title: text('title'),
  url: pictureRule('url'),
  /** The advertised product; 0 for none. */
  productId: id('productId'),
  /** The sale that the product is part of; 0 for none. */
  activityId: id('activityId'),
});
export type LocalMallBannerModel = Model<typeof LocalMallBannerModel>;

/** A product category with its subcategories. */
export interface LocalMallChannelModel {
  id: Int64;
  name: string;
  image: string;
  parentId: Int64;
  /** The kinds of trade that the category is for, as comma-separated numbers: "1,2". */
  classIds?: string;
  children: LocalMallChannelModel[];
}

/** Reads a category. Its picture is under the first of the keys `pictures` that has one. */
const categoryRecord = (...pictures: string[]) => {
  const fromJson = (json: Json): LocalMallChannelModel => ({
    id: id('id')(json),
    name: text('name')(json),
    image: pictures.map((key) => pictureRule(key)(json)).find(Boolean) ?? '',
    parentId: id('parentId')(json),
    classIds: text('classIds')(json) || undefined,
    children: asMaps(json.childClassList ?? json.children).map(fromJson),
  });
  return { fromJson };
};

export const LocalMallChannelModel = categoryRecord('img', 'image');
/** In group buying, the other picture comes first. */
export const GroupbuyCateModel = categoryRecord('image', 'img');
