type Row = [name: string, phone: string, sex: '先生' | '女士', place: string, house: string];

/** Delivery addresses by the resident's phone; the first is the default one. */
export const addresses: Record<string, Row[]> = {
  '13800138000': [
    ['林小满', '13800138000', '女士', '澄屿花园', '3栋2单元602'],
    ['林小满', '13800138000', '女士', '北岸购物中心', '写字楼B座17层前台'],
    ['林国栋', '13500135108', '先生', '威海公园', '5栋101'],
  ],
  '13900139000': [['周慧琴', '13900139000', '女士', '澄屿花园', '2栋501']],
  '13700137000': [['陈建平', '13700137000', '先生', '澄屿农贸市场', '东侧五金店']],
};
