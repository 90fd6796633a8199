import type { Json } from '@/app/core/utils/json_value';
import type { ListingKind } from '@/app/data/models/my_listing';

const amount = /^\d+(\.\d{1,2})?$/;
const whole = /^\d+$/;

export interface NumberField {
  key: string;
  /** Where the question has several numbers. */
  name?: string;
  before?: string;
  unit: string;
  maxLength?: number;
  /** How it is written. */
  form: RegExp;
  /** There may be none of it. */
  optional?: true;
}

/** Whether what was typed is a number that says something. */
export const isNumber = (text: string, { form, optional }: NumberField): boolean =>
  text === '' ? optional === true : form.test(text) && (optional === true || Number(text) !== 0);

/** Answered in words, by choice from a dictionary of the server, or in numbers. */
export type Question = { label: string } & (
  | { key: string; maxLength: number; keyboardType?: 'numeric' | 'tel' }
  | { key: string; dictionary: string; showOther?: true }
  | { numbers: NumberField[] }
);

interface ListingForm {
  title: string;
  hint: string;
  /** What the listing is like, under this title. */
  aboutTitle: string;
  about: Question[];
  /** What it costs and whom to ask. */
  terms: (item: Json) => Question[];
  /** What can't be left open: asked for in this order, and so. */
  needs: Record<string, string>;
  /** Where neighbours find it afterwards. */
  home: '/secondh/home' | '/house/home' | '/employment/home';
  /** What the server wants to know besides, and nobody is asked. */
  fresh: Json;
  read?: (item: Json) => Json;
  write?: (answers: Record<string, string>) => Json;
}

const counts = { viewCount: 0, likeCount: 0, commentCount: 0, favoriteCount: 0, shareCount: 0 };
const shared = { description: '提示请输入描述', images: '提示请上传图片' };
const yuan = (key: string): NumberField => ({ key, unit: '元', maxLength: 11, form: amount });
const contact = (name: string, phone: string): Question[] => [
  { label: '联系人', key: name, maxLength: 11 },
  { label: '联系电话', key: phone, maxLength: 11, keyboardType: 'tel' },
];

/** One form serves all three kinds; this is where they differ. */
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
    terms: () => [
      { label: '销售价', numbers: [yuan('price')] },
      { label: '原价', numbers: [yuan('originalPrice')] },
    ],
    needs: {
      categoryName: '提示请输入分类',
      brand: '提示请输入品牌',
      conditionDescription: '提示请选择成色',
      price: '提示请输入价格',
      originalPrice: '请输入原价',
      ...shared,
    },
    home: '/secondh/home',
    fresh: { ...counts, itemId: 0, communityId: 0, categoryId: 0, auditStatus: 0, delFlag: 0, isLike: false },
    // Buyers come for it, also where an older offer was sent.
    write: () => ({ tradeMode: 2, shippingMethods: '无需邮寄', supportPickup: 1 }),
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
          // Also below the ground.
          { key: 'floor', unit: '楼', form: /^-?\d+$/ },
        ],
      },
      { label: '装修', key: 'category', dictionary: 'house_decoration' },
      { label: '电梯', key: 'elevator', dictionary: 'house_elevator' },
      { label: '朝向', key: 'orientation', dictionary: 'house_orientation' },
    ],
    terms: () => [{ label: '价格', numbers: [yuan('price')] }, ...contact('owner', 'tel')],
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
    fresh: { ...counts, houseId: 0, communityId: 0, deposit: 0, remark: '' },
    read({ roomLayout }) {
      const [, rooms = '', halls = rooms && '0'] = /(\d+)室(?:(\d+)厅)?/.exec(String(roomLayout)) ?? [];
      return { rooms, halls };
    },
    write: ({ rooms, halls }) => ({ roomLayout: `${rooms}室${halls || 0}厅` }),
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
    terms: ({ priceUnit }) => [
      {
        label: '价格',
        numbers: [
          {
            key: 'priceUnitCount',
            name: '时长',
            before: '每',
            unit: String(priceUnit),
            maxLength: 8,
            form: amount,
          },
          yuan('priceAmount'),
        ],
      },
      ...contact('contactName', 'contactPhone'),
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
    fresh: { ...counts, id: 0, status: 0, priceUnit: '小时', priceUnitCount: 1 },
  },
};
