import type { Resident } from '../world.ts';

/** People of 澄屿花园. Anybody else who signs in joins as a new resident. */
export const seedResidents = (): Resident[] => [
  {
    id: 1001,
    phone: '13800138000',
    nickName: '林小满',
    avatar: 'avatars/woman.webp',
    sex: '1',
    birthday: '1991-05-21',
    remark: '住在3栋，喜欢做饭和种花，周末常去社区花园帮忙。',
    city: '杭州市',
  },
  {
    // Long ids are the rule on the real server; one here keeps everybody honest.
    id: 1948327650219483137n,
    phone: '13900139000',
    nickName: '周阿姨',
    avatar: 'avatars/grandma.webp',
    sex: '1',
    birthday: '1956-11-02',
    remark: '退休教师，早上在喷泉广场打太极。',
    city: '杭州市',
  },
  {
    id: 1003,
    phone: '13700137000',
    nickName: '老陈修修补补',
    avatar: 'avatars/repairman.webp',
    sex: '0',
    birthday: '1978-03-15',
    remark: '水电维修二十年，邻居有事随时喊我。',
    city: '杭州市',
  },
  {
    id: 1004,
    phone: '13600136000',
    nickName: '程诺',
    avatar: 'avatars/programmer.webp',
    sex: '0',
    birthday: '1996-08-30',
    remark: '',
    city: '杭州市',
  },
];
