export interface DeviceProduct {
  id: number;
  productName: string;
  productModel: string;
  manufacturer: string;
  protocolCode: string;
  description: string;
}

export interface DeviceKind {
  id: number;
  categoryCode: string;
  categoryName: string;
  isWearable: '0' | '1';
  products: DeviceProduct[];
}

const product = (
  id: number,
  productName: string,
  productModel: string,
  manufacturer: string,
  protocolCode: string,
  description: string,
): DeviceProduct => ({ id, productName, productModel, manufacturer, protocolCode, description });

/** The catalogue: two shelves with kinds of devices, and the products of each that residents can bind. */
export const deviceShelves: {
  id: number;
  categoryCode: string;
  categoryName: string;
  kinds: DeviceKind[];
}[] = [
  {
    id: 1,
    categoryCode: 'wearable',
    categoryName: '穿戴设备',
    kinds: [
      {
        id: 11,
        categoryCode: 'watch',
        categoryName: '智能手表',
        isWearable: '1',
        products: [
          product(111, '安心定位手表', 'AX-W2', '安康通', 'iot', '心率、血氧、定位，按一下呼叫家人'),
          product(112, '长辈血压手表', 'AX-BP1', '安康通', 'iot', '气囊测血压，数据自动存入档案'),
        ],
      },
      {
        id: 12,
        categoryCode: 'ring',
        categoryName: '健康智能戒指',
        isWearable: '1',
        products: [product(121, '智能戒指', 'V8', '轻环科技', 'ble', '全天监测心率、血氧和睡眠')],
      },
      {
        id: 13,
        categoryCode: 'pulse',
        categoryName: '脉诊仪',
        isWearable: '1',
        products: [product(131, '岚衡脉诊仪', 'LH-M1', '岚衡', 'ble', '在家测脉象，三分钟出报告')],
      },
    ],
  },
  {
    id: 2,
    categoryCode: 'home',
    categoryName: '居家设备',
    kinds: [
      {
        id: 21,
        categoryCode: 'scale',
        categoryName: '智能体重秤',
        isWearable: '0',
        products: [product(211, '体脂体重秤', 'HS-20', '衡记', 'wifi', '站上去即可，体重自动记录')],
      },
      {
        id: 22,
        categoryCode: 'bp',
        categoryName: '血压计',
        isWearable: '0',
        products: [product(221, '臂式血压计', 'BP-A3', '衡记', 'wifi', '大字显示，语音播报')],
      },
    ],
  },
];

export const stations = [
  {
    cabinCode: 'CY001',
    cabinName: '澄屿花园健康小屋',
    address: '澄屿花园会所一层',
    devices: ['血压计', '血糖仪', '体成分仪', '四诊仪'],
  },
  {
    cabinCode: 'CY002',
    cabinName: '邻里中心健康小屋',
    address: '邻里中心二楼 206',
    devices: ['血压计', '心电图机'],
  },
];

/** The instruments at the stations, by the sign in their QR code ("photo_CY001"). */
export const instruments: Record<string, string> = { CY001: '四诊仪（澄屿花园）' };
