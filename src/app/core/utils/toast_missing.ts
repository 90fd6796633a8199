import { toast } from '@/app/core/widgets/toast';
import type { Loaded } from './loaded';

/** For a tap that needs a value that isn't there: says whether it is still loading or has failed to load. */
export const toastMissing = ({ isLoading }: Pick<Loaded<unknown>, 'isLoading'>, what: string) =>
  toast(isLoading ? `正在获取${what}，请稍候` : `获取${what}失败`);
