import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useEntry } from '@/app/core/navigation/use_controller';
import { once } from '@/app/core/utils/once';
import { copyText, openNavigation } from '@/app/core/utils/outside_apps';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FactButton } from '@/app/core/widgets/goods/facts';
import { Icon } from '@/app/core/widgets/icon';
import { MapMarker, MapPin, StaticMap } from '@/app/core/widgets/map/static_map';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import type { GroupbuyLocationModel } from '@/app/data/models/groupbuy/groupbuy_portal';
import { formatDistance } from '@/app/data/models/mall_product';
import { AppLocationService } from '@/app/data/services/app_location_service';
import pin from '@/assets/images/icon_orange_location.svg?raw';
import page from '../../views/mall.module.css';
import css from './groupbuy_pickup_map_view.module.css';

/** A pick-up point on the map. */
export function GroupbuyPickupMapView() {
  const site = useEntry<'/local-mall/groupbuy/pickup-map'>().args;
  return (
    <div className={`screen ${page.page}`}>
      <CommonAppBar title="自提点位置" />
      {site?.name ? (
        <Site site={site} />
      ) : (
        <EmptyState text="暂无自提点信息">
          <p>请返回团购首页重新选择自提点</p>
        </EmptyState>
      )}
    </div>
  );
}

const Site = observer(function Site({ site }: { site: GroupbuyLocationModel }) {
  const { name, address, distance, latitude, longitude } = site;
  const [navigate] = useState(() => once(() => openNavigation(site, '暂时无法打开地图导航')));
  const hasPlace = latitude !== 0 && longitude !== 0;
  return (
    <>
      <ScrollView className="grow">
        <div className={css.map}>
          {hasPlace ? (
            <StaticMap center={site}>
              <MapMarker at={site}>
                <MapPin color="var(--price)" />
              </MapMarker>
            </StaticMap>
          ) : (
            <p>地图暂时无法加载</p>
          )}
          <span className={css.badge}>
            <Icon svg={pin} size={17} color="var(--teal-mall)" />
            自提点位置
          </span>
        </div>
        <Block>
          <div className={css.title}>
            <h2 className="grow cut-2">{name}</h2>
            {distance > 0 && AppLocationService.to.knownLocation && (
              <span className="tag num">
                距您 {formatDistance(Math.round(distance)).replace('k', ' k').replace(/(\d)m/, '$1 m')}
              </span>
            )}
          </div>
          <p className={css.address}>
            <Icon svg={pin} size={20} color="var(--teal-mall)" />
            <span className="grow">{address || '暂无详细地址'}</span>
            {address && <FactButton text="复制地址" onTap={() => copyText(address, '地址已复制')} />}
          </p>
          <p className={css.note}>到达后请根据自提点名称取货，如有问题可联系团长确认。</p>
        </Block>
      </ScrollView>
      <BottomBtn
        text={navigate.isRunning ? '正在打开地图…' : '打开地图导航'}
        onTap={hasPlace ? navigate : undefined}
      />
    </>
  );
});
