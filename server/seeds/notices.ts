/** What the property manager lets everybody know, the latest first. */
export const notices: { name: string; content: string; isTop: boolean; daysAgo: number }[] = [
  {
    name: '本周六上午3号楼水箱清洗，请提前储水',
    content: '周六9:00至12:00，3号楼、5号楼停水清洗水箱。请提前储好生活用水，恢复供水后先放水两分钟再使用。',
    isTop: true,
    daysAgo: 0.3,
  },
  {
    name: '喷泉广场新灯已亮，夜间开放到22:00',
    content: '新装的暖光灯每晚18:30亮起。晚上活动请把音量放低一些，照顾楼上早睡的邻居。',
    isTop: true,
    daysAgo: 1.2,
  },
  {
    name: '电动车请停进充电棚',
    content: '楼道和门厅不能停放、充电。充电棚新增了24个车位，扫码即可使用。',
    isTop: false,
    daysAgo: 3,
  },
  {
    name: '垃圾分类投放点调整通知',
    content: '7号楼东侧投放点移到花园入口，早晚投放时间不变。',
    isTop: false,
    daysAgo: 6,
  },
  {
    name: '快递柜升级完成',
    content: '老柜的包裹已全部移到新柜，取件码不变。',
    isTop: false,
    daysAgo: 9,
  },
];
