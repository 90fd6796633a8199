import type { HomeServiceCommentStatsModel } from '@/app/data/models/home_service_models';

export const reviewKinds = (counts?: HomeServiceCommentStatsModel) => [
  { value: 1, label: '全部', count: counts?.all ?? 0 },
  { value: 2, label: '晒图', count: counts?.withPictures ?? 0 },
  { value: 3, label: '差评', count: counts?.bad ?? 0 },
  { value: 4, label: '好评', count: counts?.good ?? 0 },
];
