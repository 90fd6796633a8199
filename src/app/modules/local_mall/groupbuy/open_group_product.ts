import { nav } from '@/app/core/navigation/navigator';
import type { Int64 } from '@/app/core/utils/json_value';
import { mallTracker } from '../local_mall_behavior_tracker';

export function openGroupProduct({ id, name }: { id: Int64; name: string }, action = '查看团购商品') {
  mallTracker.recordClick(action, { id, name });
  return nav.push('/local-mall/groupbuy/skill/detail', { id });
}
