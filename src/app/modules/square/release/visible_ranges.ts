/** Who may see a post, with the server's numbers. */
export const visibleRanges = [
  { value: 1, title: '广场可见', subtitle: '所有可见' },
  { value: 2, title: '仅主页可见', subtitle: '他人只能在你的主页看见' },
  { value: 4, title: '仅陌生人可见', subtitle: '密友,你关注的,关注你的人均不可见' },
  { value: 5, title: '仅话题广场可见', subtitle: '只能在标签对应的话题广场中可见' },
  { value: 6, title: '仅自己可见' },
];
