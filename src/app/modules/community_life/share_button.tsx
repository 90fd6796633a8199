import { comingSoon } from '@/app/core/utils/coming_soon';
import { Icon } from '@/app/core/widgets/icon';
import { toast } from '@/app/core/widgets/toast';
import share from '@/assets/images/share.svg?raw';

export const ShareButton = () => (
  <button type="button" aria-label="分享" onClick={() => toast(comingSoon)}>
    <Icon svg={share} size={20} />
  </button>
);
