import { expect, test } from 'vitest';
import { GroupbuyDetailModel } from '@/app/data/models/groupbuy/groupbuy_detail';
import { MallAddresses } from '@/app/modules/local_mall/controllers/mall_addresses';
import { CommunityGroupbuyConfirmOrderController } from '@/app/modules/local_mall/groupbuy/controllers/community_groupbuy_confirm_order_controller';
import { GroupOptions } from '@/app/modules/local_mall/groupbuy/controllers/group_options';
import { entryOf } from '../entry_of';

const group = (parentName: string, ...words: string[]) => ({
  parentName,
  skuList: words.map((skuName) => ({ skuName })),
});
const options = (goods: object, more = {}) =>
  new GroupOptions(GroupbuyDetailModel.fromJson({ productPrice: 15, goodsList: [goods], ...more }));

test("each variant has its own price and limit, and one that isn't sold has no specName", () => {
  const shirt = options({
    skuSettingDTOList: [group('颜色', '红', '蓝'), group('尺寸', 'L', 'XL')],
    skuParamDTOList: [
      { name: '红/颜色/L/尺寸/', salePrice: '12.5', stock: 3 },
      { name: '蓝/颜色/L/尺寸/', salePrice: 0, price: '14', stock: '0' },
    ],
  });
  expect([shirt.specName, shirt.specShortName, shirt.unitPrice, shirt.limitNum]).toEqual([
    '红/颜色/L/尺寸/',
    '红 L',
    1250,
    3,
  ]);
  shirt.choose(0, 1);
  expect([shirt.specName, shirt.unitPrice, shirt.limitNum]).toEqual(['蓝/颜色/L/尺寸/', 1400, 99]);
  shirt.choose(1, 1);
  expect([shirt.specName, shirt.unitPrice]).toEqual(['', 1500]);
});

test('a flash sale has its own price and stock, and a product without variants counts as one variant', () => {
  const sku = { name: '标准', price: 15, salePrice: 12, secKillPrice: 9.9, stock: 50, remainNum: 2 };
  const sale = options({ skuParamDTOList: [sku] }, { isSeckill: 1 });
  expect([sale.specName, sale.specShortName, sale.unitPrice, sale.limitNum]).toEqual([
    '标准',
    '标准',
    990,
    2,
  ]);
  const supplied = options(
    {},
    { groupSupplierGoods: { skuParamDTOList: [{ ...sku, salePrice: 3, stock: 4 }] } },
  );
  expect([supplied.specName, supplied.unitPrice, supplied.limitNum]).toEqual(['标准', 300, 4]);
  const plain = options({}, { groupName: '鸡蛋', remainNum: 7 });
  expect([plain.specName, plain.unitPrice, plain.limitNum]).toEqual(['鸡蛋', 1500, 7]);
});

test('the quantity can be lowered step by step after choosing a variant with less in stock', () => {
  const { product } = options({
    skuSettingDTOList: [group('颜色', '红', '蓝')],
    skuParamDTOList: [
      { name: '红/颜色/', stock: 9 },
      { name: '蓝/颜色/', stock: 2 },
    ],
  });
  const find = () => ({ addresses: new MallAddresses() });
  const order = new CommunityGroupbuyConfirmOrderController(entryOf(product, { find }));
  order.setQuantity(5);
  order.selectSpecOption(0, 1);
  const after = [6, 4, 5].map((count) => {
    order.setQuantity(count);
    return order.quantity;
  });
  expect(after).toEqual([5, 4, 4]);
});
