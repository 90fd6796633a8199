/** Faults that residents have reported: 0 waits, 1 is done. */
export const seedMaintenanceRequests: [
  phone: string,
  status: 0 | 1,
  faultType: string,
  address: string,
  description: string,
  pictures: string,
][] = [
  ['13800138000', 0, '电梯照明', '3栋2单元6楼电梯厅', '电梯厅顶灯一直闪，晚上老人出电梯看不清台阶。', ''],
  [
    '13800138000',
    1,
    '管道电路',
    '3栋2单元602厨房',
    '水槽下面的角阀滴水，接了一盆还在滴。',
    'services/plumbing.webp',
  ],
  ['13800138000', 1, '门禁监控', '3栋一层大门', '门禁刷卡没有反应，要按好几次。', ''],
  ['13900139000', 0, '墙面绿化', '2栋东侧花坛', '花坛的砖松了两块，孩子们常在上面跑。', ''],
];
