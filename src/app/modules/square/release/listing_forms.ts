import type { Json } from '@/app/core/utils/json_value';
import { isPhoneNumber } from '@/app/core/utils/phone_number';
import type { ListingKind } from '@/app/data/models/my_listing';
import { unitText } from '@/app/data/models/order/my_order';

const amount = /^\d+(\.\d{1,2})?$/;
const whole = /^\d+$/;

export interface NumberField {
  key: string;
  /** Names the number in messages, if the question has several. */
  name?: string;
  before?: string;
  unit: string;
  maxLength?: number;
  /** The format that a valid number has. */
  form: RegExp;
  /** It may be 0 or empty. */
  optional?: true;
}

/** Whether the text is a valid answer. */
export const isNumber = (text: string, { form, optional }: NumberField): boolean =>
  text === '' ? optional === true : form.test(text) && (optional === true || Number(text) !== 0);

/** Answered in words, by choice from a dictionary of the server, or in numbers. */
export type Question = { label: string } & (
  | { key: string; maxLength: number; keyboardType?: 'numeric' }
  | { key: string; dictionary: string; showOther?: true }
  | { numbers: NumberField[] }
);

export interface TermField {
  key: string;
  name: string;
  keyboardType?: 'decimal' | 'tel';
  maxLength?: number;
  /** Around what is typed, as in "每 2 小时". */
  before?: string;
  unit?: string;
  /** It is shown with its fraction, as "80.0". */
  isPrice?: true;
}

/** Fields that belong together and are asked for in a sheet of their own, such as the price. */
export interface Term {
  label: string;
  title: string;
  fields: TermField[];
  /** The answers as the form shows them. */
  text: (answers: Record<string, string>) => string;
  /** It is orange, and its sheet mentions the platform's fee. */
  isPrice?: true;
}

/** The message for an invalid answer in the sheet of a term; undefined if the answer is valid. */
export function termProblem({ name, keyboardType }: TermField, text: string): string | undefined {
  if (!keyboardType) return undefined;
  if (!text) return `请输入${name}`;
  if (keyboardType === 'tel') return isPhoneNumber(text) ? undefined : '请输入正确的手机号';
  if (!/^-?\d+(\.\d{1,2})?$/.test(text)) return `请输入正确的${name}`;
  return Number(text) > 0 ? undefined : `${name}必须大于0`;
}

interface ListingForm {
  title: string;
  hint: string;
  /** The title above the `about` questions. */
  aboutTitle: string;
  about: Question[];
  /** Price and contact. */
  terms: (item: Json) => Term[];
  /** The messages for required answers that are missing, in the order in which they are checked. */
  needs: Record<string, string>;
  /** The list that opens after publishing. */
  home: '/secondh/home' | '/house/home' | '/employment/home';
  /** Fields that the form doesn't ask for, as the server wants them in a new listing. An edited one keeps its own. */
  fresh: Json;
  read?: (item: Json) => Json;
  write?: (answers: Record<string, string>) => Json;
  /** Fields that the server's record doesn't have; they aren't sent. */
  notInRecord?: string[];
}

const counts = { viewCount: 0, likeCount: 0, commentCount: 0, favoriteCount: 0, shareCount: 0 };
const shared = { description: '提示请输入描述', images: '提示请上传图片' };
const yuan = (amount = '') => `￥${Number(amount).toFixed(2)}`;
const price = (...fields: TermField[]): Term => ({
  label: '价格',
  title: '定价',
  isPrice: true,
  fields,
  text: ({ price }) => yuan(price),
});
const selling: TermField = {
  key: 'price',
  name: '销售价',
  keyboardType: 'decimal',
  maxLength: 11,
  isPrice: true,
};
const original: TermField = { ...selling, key: 'originalPrice', name: '原价' };
const contact = (name: string, phone: string): Term => ({
  label: '联系方式',
  title: '联系方式',
  fields: [
    { key: name, name: '联系人', maxLength: 11 },
    { key: phone, name: '联系电话', keyboardType: 'tel' },
  ],
  text: (answers) => `${answers[name]} ${answers[phone]}`.trim(),
});

/** All three kinds share one form. This is where they differ. */
export const listingForms: Record<ListingKind, ListingForm> = {
  secondHand: {
    title: '二手闲置',
    hint: '描述一下具体信息～',
    aboutTitle: '分类/品牌/成色/等',
    about: [
      { label: '分类', key: 'categoryName', maxLength: 11 },
      { label: '品牌', key: 'brand', maxLength: 11 },
      { label: '成色', key: 'conditionDescription', dictionary: 'secondhand_condition' },
    ],
    terms: () => [price(selling, original)],
    needs: {
      categoryName: '提示请输入分类',
      brand: '提示请输入品牌',
      conditionDescription: '提示请选择成色',
      price: '提示请输入价格',
      ...shared,
    },
    home: '/secondh/home',
    fresh: {
      ...counts,
      itemId: 0,
      communityId: 0,
      categoryId: 0,
      status: 0,
      auditStatus: 0,
      delFlag: 0,
      isLike: false,
      conditionLevel: null,
      auditRemark: null,
      createdAt: '',
      updatedAt: '',
      sellerUser: null,
    },
    // Buyers always collect the item, even if an edited listing offered shipping before.
    write: () => ({ tradeMode: 2, shippingMethods: '无需邮寄', supportPickup: 1 }),
    notInRecord: ['adCode'],
  },
  house: {
    title: '房屋租赁',
    hint: '描述一下房屋具体信息～',
    aboutTitle: '房源类型/户型/装修/等',
    about: [
      { label: '类型', key: 'rentType', dictionary: 'house_type' },
      {
        label: '户型',
        numbers: [
          { key: 'rooms', name: '房间数量', unit: '室', form: whole },
          { key: 'halls', unit: '厅', form: whole, optional: true },
        ],
      },
      { label: '总面积', numbers: [{ key: 'area', unit: 'm²', maxLength: 6, form: amount }] },
      {
        label: '楼层',
        numbers: [
          { key: 'totalFloors', name: '总楼层', before: '共', unit: '楼层', form: whole },
          // Floors below the ground are negative.
          { key: 'floor', unit: '楼', form: /^-?\d+$/ },
        ],
      },
      { label: '装修', key: 'category', dictionary: 'house_decoration' },
      { label: '电梯', key: 'elevator', dictionary: 'house_elevator' },
      { label: '朝向', key: 'orientation', dictionary: 'house_orientation' },
    ],
    terms: () => [price(selling), contact('owner', 'tel')],
    needs: {
      rooms: '请输入房间数量',
      owner: '提示请输入联系人姓名',
      tel: '提示请输入联系人手机号',
      category: '提示请选择装修类型',
      rentType: '提示请选择房屋类型',
      elevator: '提示请选择电梯',
      price: '提示请输入租金',
      area: '提示请输入面积',
      floor: '提示请输入楼层',
      totalFloors: '提示请输入总楼层',
      orientation: '提示请选择朝向',
      ...shared,
    },
    home: '/house/home',
    fresh: { ...counts, houseId: 0, communityId: 0, status: 0, deposit: 0, remark: '', ownerUser: null },
    read({ roomLayout }) {
      const [, rooms = '', halls = rooms && '0'] = /(\d+)室(?:(\d+)厅)?/.exec(String(roomLayout)) ?? [];
      return { rooms, halls };
    },
    write: ({ rooms, halls }) => ({ roomLayout: `${rooms}室${halls || 0}厅` }),
    notInRecord: ['rooms', 'halls'],
  },
  job: {
    title: '灵活用工',
    hint: '描述一下服务具体信息～',
    aboutTitle: '服务范围/技能/经验/等',
    about: [
      { label: '类型', key: 'jobType', dictionary: 'trade', showOther: true },
      { label: '经验', key: 'experience', dictionary: 'work_experience' },
      { label: '年龄', key: 'age', maxLength: 2, keyboardType: 'numeric' },
      { label: '学历', key: 'education', dictionary: 'health_edu_level' },
    ],
    terms: (item, unit = unitText(item) || '小时') => [
      {
        ...price(
          {
            key: 'priceUnitCount',
            name: '时长',
            keyboardType: 'decimal',
            maxLength: 8,
            before: '每',
            unit,
          },
          {
            key: 'priceAmount',
            name: '价格',
            keyboardType: 'decimal',
            maxLength: 10,
            unit: '元',
            isPrice: true,
          },
        ),
        // "1.50" hours are shown as 1.5.
        text: ({ priceAmount, priceUnitCount }) =>
          `${yuan(priceAmount)}/${priceUnitCount && Number(priceUnitCount)}${unit}`,
      },
      contact('contactName', 'contactPhone'),
    ],
    needs: {
      contactName: '提示请输入联系人姓名',
      contactPhone: '提示请输入联系人手机号',
      jobType: '提示请选择服务类型',
      experience: '提示请选择经验',
      age: '提示请输入年龄',
      education: '提示请选择学历',
      priceAmount: '提示请输入价格',
      priceUnitCount: '提示请输入服务时长',
      ...shared,
    },
    home: '/employment/home',
    fresh: {
      ...counts,
      id: 0,
      status: 0,
      auditStatus: 0,
      saleCount: 0,
      commentRate: 0,
      ratingScore: 0,
      priceUnit: '小时',
      priceUnitCount: 1,
      publisherUser: null,
    },
  },
};
