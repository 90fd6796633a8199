import { nav } from '@/app/core/navigation/navigator';
import { Block } from '@/app/core/widgets/goods/block';
import { Bought } from '@/app/core/widgets/goods/bought';
import { Icon } from '@/app/core/widgets/icon';
import type { AroundHelpDetailModel } from '@/app/data/models/around_help';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import css from './help_header.module.css';

/** On the pages of those who asked and those who help: what it is about. */
export const HelpHeader = ({ help }: { help: AroundHelpDetailModel }) => {
  const {
    displayImages,
    title,
    isVolunteerCall,
    singleAwardMoney,
    applicantCount,
    needPeople,
    address,
    latitude,
    longitude,
  } = help;
  return (
    <Block className={css.header}>
      <Bought
        image={displayImages[0] ?? ''}
        title={title || '求助详情'}
        price={isVolunteerCall ? '' : `￥${singleAwardMoney || 0}/人`}
        count={`已申请:${applicantCount}/${needPeople}人`}
      />
      {address && (
        <button
          type="button"
          className="press"
          onClick={() =>
            nav.push('/periphery/map/location', { lat: latitude, lon: longitude, name: address, address })
          }
        >
          <Icon svg={pin} size={16} />
          <span className="cut">{address}</span>
        </button>
      )}
    </Block>
  );
};
