import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { Icon } from '@/app/core/widgets/icon';
import { useCentred } from '@/app/core/widgets/use_centred';
import add from '@/assets/images/health_member_add.svg?raw';
import { HealthHomeController } from '../controllers/health_home_controller';
import css from './member_selector.module.css';

/** Selects the family member whose data is shown, and adds new members. */
export const MemberSelector = observer(function MemberSelector({ ref }: { ref: Ref<HTMLElement> }) {
  const home = useController(HealthHomeController);
  const { relations, selectedRelationId, relatives, onMemberChanged, loadPage } = home;
  const row = useCentred<HTMLDivElement>(selectedRelationId);
  return (
    <nav ref={ref} className={css.selector} aria-label="家庭成员">
      <div ref={row} className={css.row} role="tablist">
        {relations.map((relation) => (
          <button
            key={String(relation.relationId)}
            type="button"
            role="tab"
            aria-selected={relation.relationId === selectedRelationId}
            onClick={() => onMemberChanged(relation)}
          >
            {relation.name}
          </button>
        ))}
        {relatives.error && !relatives.value && (
          <button type="button" className={css.failed} onClick={loadPage}>
            家人信息加载失败，重试
          </button>
        )}
      </div>
      <button
        type="button"
        className={`reach ${css.add}`}
        aria-label="添加亲友"
        onClick={() => nav.push('/health/add-member')}
      >
        <Icon svg={add} />
      </button>
    </nav>
  );
});
