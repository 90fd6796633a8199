import { observer } from 'mobx-react-lite';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { FootBar } from '@/app/core/widgets/sum_bar';
import { AppLocationService } from '@/app/data/services/app_location_service';

/** Offers to locate the phone. Hidden once that has succeeded. */
export const LocationBar = observer(function LocationBar() {
  const { hasFreshLocation, isLocating, ensureLocation } = AppLocationService.to;
  if (hasFreshLocation) return null;
  return (
    <FootBar>
      <span className="grow">授权定位为您提供就近精选推荐</span>
      <div>
        <PrimaryBtn
          text="去开启"
          size="low"
          loading={isLocating}
          onTap={() => ensureLocation({ forceRefresh: true, showPermissionMessage: true })}
        />
      </div>
    </FootBar>
  );
});
