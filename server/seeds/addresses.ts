type Row = [name: string, phone: string, address: string];

/** Delivery addresses by the resident's phone; the first is the default one. */
export const addresses: Record<string, Row[]> = {
  '13800138000': [
    ['林小满', '13800138000', '杭州市拱墅区滨河路18号澄屿花园3栋2单元602'],
    ['林小满', '13800138000', '杭州市拱墅区运河东路88号北岸购物中心写字楼B座17层前台'],
    ['林国栋', '13500135108', '威海市环翠区海滨中路57号5栋101'],
  ],
  '13900139000': [['周慧琴', '13900139000', '杭州市拱墅区滨河路18号澄屿花园2栋501']],
  '13700137000': [['陈建平', '13700137000', '杭州市拱墅区梧桐街31号澄屿农贸市场东侧五金店']],
};
