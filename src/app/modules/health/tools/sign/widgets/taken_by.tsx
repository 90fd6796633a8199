import { Icon } from '@/app/core/widgets/icon';
import type { HealthSignModel } from '@/app/data/models/health/health_sign';
import cabin from '@/assets/images/health_sign_icon_cabin.svg?raw';
import manager from '@/assets/images/health_sign_icon_manager.svg?raw';
import css from '../views/health_sign_pages.module.css';

/** Who measured, and where. */
export const TakenBy = ({ check }: { check: HealthSignModel }) => (
  <div className={css.by}>
    <Icon svg={manager} />
    <span className="cut">{check.leaderName || '健康管家'}</span>
    <Icon svg={cabin} />
    <span className="cut">{check.cabinName || '健康小屋'}</span>
  </div>
);
