import { Icon } from '@/app/core/widgets/icon';
import { toast } from '@/app/core/widgets/toast';
import share from '@/assets/images/share.svg?raw';
import { comingSoon } from './coming_soon';

export const ShareButton = () => (
  <button type="button" aria-label="分享" onClick={() => toast(comingSoon)}>
    <Icon svg={share} size={20} />
  </button>
);
