/** Phone numbers of residents in the example data: 林小满, 周阿姨, 老陈修修补补 and 程诺. */
export const [xiaoman, zhou, chen, cheng] = ['13800138000', '13900139000', '13700137000', '13600136000'];
