import { expect, test } from 'vitest';
import { decodeJson, encodeJson, JsonValue, parseBool } from '@/app/core/utils/json_value';
import { countRule, intRule, listOf, model, realRule, textRule } from '@/app/core/utils/readers';
import { UserInfoModel } from '@/app/data/models/user_info_model';

test.each([
  ['12', 12],
  [' -7 ', -7],
  ['0x1F', 31],
  ['1948327650219483137', 1948327650219483137n],
  [3.99, 3],
  ['12abc', -1],
  ['3.5', -1],
  ['', -1],
  [null, -1],
  [true, -1],
  ['9223372036854775808', -1],
])('%j as a whole number is %s', (value, expected) => {
  expect(JsonValue.intValue(value, -1)).toBe(expected);
});

test.each([
  [true, true],
  [' Yes ', true],
  ['1', true],
  [1.0, true],
  ['no', false],
  [0, false],
  [undefined, false],
])('%j as a boolean is %s', (value, expected) => {
  expect(parseBool(value)).toBe(expected);
});

test('JSON keeps long ids in both directions', () => {
  const text = '{"id":1948327650219483137,"price":12.5,"ids":[1,9007199254740993]}';
  expect(decodeJson(text)).toEqual({ id: 1948327650219483137n, price: 12.5, ids: [1, 9007199254740993n] });
  expect(encodeJson(decodeJson(text))).toBe(text);
});

const json = { a: null, b: ' ', c: ' 林 ', d: 'null', map: {}, zero: 0, odd: 'x', real: 2.5, five: '5' };
test.each([
  ['the first present text, blank or not', textRule()('a', 'b', 'c'), ' '],
  ['the first filled text', textRule({ pick: 'filled' })('a', 'b', 'c'), ' 林 '],
  ['the first filled text, trimmed', textRule({ pick: 'filled', trim: true })('a', 'b', 'c'), '林'],
  ['no text from a map', textRule({ pick: 'filled' })('map', 'c'), ' 林 '],
  ['"null" as a text', textRule()('d'), 'null'],
  ['"null" as a missing text', textRule({ pick: 'filled', nullText: true, fallback: '--' })('d'), '--'],
  ['the first present number', intRule()('a', 'odd', 'five'), 0],
  ['the first readable number', intRule({ pick: 'readable' })('a', 'odd', 'five'), 5],
  ['the first number that is not 0', intRule({ pick: 'nonZero' })('zero', 'five'), 5],
  ['a real number without its decimals', intRule()('real'), 2],
  ['a real number, rounded', intRule({ reals: 'round' })('real'), 3],
  ['no number if decimals are refused', intRule({ reals: 'refuse', fallback: undefined })('real'), undefined],
  ['a price from text', realRule()('five'), 5],
])('reads %s', (_, read, expected) => {
  expect(read(json)).toBe(expected);
});

test('records can be nested, and anything but a map is read as an empty record', () => {
  const Tag = model({ name: textRule()('name') });
  const Shop = model({ id: intRule()('id'), tags: listOf('tags', Tag) });
  expect(Shop.fromJson({ id: '3', tags: [{ name: '花' }, 7] })).toEqual({ id: 3, tags: [{ name: '花' }] });
  expect(Shop.fromJson('nonsense')).toEqual({ id: 0, tags: [] });
});

test.each([
  [
    { userId: '12', nikeName: '周' },
    { userId: 12, nickName: '周', phone: '' },
  ],
  [
    { ownerId: 'x', userId: 5, phone: 1 },
    { userId: 0, nickName: '1', phone: '1' },
  ],
  [{ nickName: '138 0013 8000' }, { phone: '13800138000' }],
])('reads a resident from %j', (reply, expected) => {
  const user = UserInfoModel.fromJson(reply);
  expect(user).toMatchObject(expected);
  expect(UserInfoModel.fromJson(decodeJson(encodeJson(user)))).toEqual(user);
});

test('getters of a record use its changed fields', () => {
  const Bill = model(
    { state: countRule()('state'), fen: countRule()('amount') },
    {
      get isPaid(): boolean {
        return this.state === 2;
      },
      get label(): string {
        return `${this.fen / 100}元，${this.isPaid ? '已付' : '未付'}`;
      },
    },
  );
  const bill = Bill.fromJson({ state: 1, amount: '1250' });
  expect(bill.label).toBe('12.5元，未付');
  expect(Bill.with(bill, { state: 2 }).label).toBe('12.5元，已付');
  expect(bill.isPaid).toBe(false);
});
