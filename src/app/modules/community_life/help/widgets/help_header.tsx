import { nav } from '@/app/core/navigation/navigator';
import { Block } from '@/app/core/widgets/block';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { Icon } from '@/app/core/widgets/icon';
import { toast } from '@/app/core/widgets/toast';
import type { AroundHelpDetailModel } from '@/app/data/models/around_help';
import arrow from '@/assets/images/arrow_right.svg?raw';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import css from './help_header.module.css';

export const openHelpPlace = ({ latitude, longitude, address }: AroundHelpDetailModel) =>
  latitude && longitude
    ? nav.push('/periphery/map/location', { lat: latitude, lon: longitude, name: address, address })
    : toast('暂无位置信息');

/** Summary of a request, for the pages of its publisher and of its helpers. */
export const HelpHeader = ({ help }: { help: AroundHelpDetailModel }) => {
  const { displayImages, title, isVolunteerCall, share, applicantCount, needPeople, address } = help;
  return (
    <Block className={css.header}>
      <ProductSummary
        image={displayImages[0] ?? ''}
        title={title || '求助详情'}
        price={isVolunteerCall ? '' : `￥${share}/人`}
        count={`已申请:${applicantCount}/${needPeople}人`}
      />
      {address && (
        <button type="button" className="press" onClick={() => openHelpPlace(help)}>
          <Icon svg={pin} size={16} />
          <span className="cut grow">{address}</span>
          <Icon svg={arrow} size={16} />
        </button>
      )}
    </Block>
  );
};
