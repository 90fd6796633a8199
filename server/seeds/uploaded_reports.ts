/** What residents photographed and uploaded, by the name in the archive. */
export const uploadedReports: Record<
  string,
  { days: number; title: string; organizationName: string; picture: string }
> = {
  林小满: {
    days: 168,
    title: '入职体检报告',
    organizationName: '威海市中心医院',
    picture: 'reports/blood.svg',
  },
  周慧琴: {
    days: 23,
    title: '心电图报告',
    organizationName: '澄屿社区卫生服务中心',
    picture: 'reports/heart.svg',
  },
};
