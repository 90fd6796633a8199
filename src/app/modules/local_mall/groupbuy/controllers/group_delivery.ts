import { compareStructural, makeAutoObservable, reaction } from 'mobx';
import { AmapLocationService, coordinateText } from '@/app/core/libs/amap_location';
import { fenOf, yuanText } from '@/app/core/payment/money';
import { calculateDistanceByLatLng } from '@/app/core/utils/common';
import { Loaded } from '@/app/core/utils/loaded';
import type { MapPoint } from '@/app/core/utils/map_projection';
import type { GroupbuyDetailModel } from '@/app/data/models/groupbuy/groupbuy_detail';
import { getCommunityGroupbuyDeliveryFee } from '@/app/data/providers/community_groupbuy';
import { AppLocationService } from '@/app/data/services/app_location_service';
import type { MallAddresses } from '../../controllers/mall_addresses';

const usualTypes = [
  { code: '0', name: '自提' },
  { code: '1', name: '团长配送' },
];
export const outOfRange = '超出配送范围';

/** How the resident gets a group-buying order: they pick it up, or the group leader delivers it for a fee. */
export class GroupDelivery {
  /** The code of one of the `types`. */
  type: string;
  /** In yuan; empty if the address is out of range. */
  readonly fee: Loaded<string>;
  /** From the resident to the pick-up point, in metres; 0 if unknown. */
  private readonly distance = new Loaded(() => this.measure());

  constructor(
    private readonly product: () => GroupbuyDetailModel,
    private readonly addresses: MallAddresses,
  ) {
    const { id } = product();
    this.type = (this.types.find(({ code }) => code === '0') ?? this.types[0])?.code ?? '0';
    this.fee = new Loaded(async () => {
      const { isDelivered, home } = this;
      return isDelivered && home ? getCommunityGroupbuyDeliveryFee(id, home.latitude, home.longitude) : '';
    });
    makeAutoObservable<this, 'product'>(this, { product: false }, { autoBind: true });
  }

  /** Loads the fee and the distance, now and for each other choice. Returns what stops that. */
  follow() {
    const where = () => [this.isDelivered, this.home?.latitude, this.home?.longitude];
    const ask = () => {
      this.fee.refresh();
      this.distance.reload();
    };
    return reaction(where, ask, { equals: compareStructural, fireImmediately: true });
  }

  get types() {
    const { deliveryTypeList } = this.product();
    return deliveryTypeList.length > 0 ? deliveryTypeList : usualTypes;
  }

  choose(code: string) {
    this.type = code;
  }

  get isDelivered() {
    return this.type === '1';
  }

  /** The chosen address, if it has coordinates. */
  private get home(): MapPoint | undefined {
    const { chosen } = this.addresses;
    return chosen?.latitude && chosen.longitude ? chosen : undefined;
  }

  get feeFen() {
    return this.isDelivered ? fenOf(this.fee.value) : 0;
  }

  get feeText(): string {
    const { value, isLoading, error } = this.fee;
    if (!this.home) return '--';
    if (isLoading) return '正在计算';
    if (error) return '获取失败，点击重试';
    return value ? `¥${yuanText(fenOf(value))}` : outOfRange;
  }

  /** Why the order can't be delivered; empty if it can, or is picked up. */
  get missing(): string {
    const { isDelivered, home, fee } = this;
    if (!isDelivered) return '';
    if (!home) return '该地址没有地图位置，请编辑后重新选择“联系地址”';
    if (fee.isLoading) return '正在计算配送费，请稍候';
    if (fee.error) return '配送费获取失败，请重试';
    return fee.value ? '' : outOfRange;
  }

  get distanceText(): string {
    if (this.distance.isLoading) return '';
    const told = AppLocationService.to.knownLocation ? this.product().kilometres * 1000 : 0;
    const metres = this.distance.value || told;
    if (metres <= 0) return '';
    return `距离您${metres < 1000 ? `${Math.round(metres)}米` : `${(metres / 1000).toFixed(2)}千米`}`;
  }

  /** By car for a delivery, on foot for a pick-up; in a straight line if the map service finds no route. */
  private async measure(): Promise<number> {
    const { isDelivered, home } = this;
    const product = this.product();
    const from =
      home ??
      (isDelivered ? undefined : await AppLocationService.to.locatePhone({ requestPermission: false }));
    if (!from || !product.latitude || !product.longitude) return 0;
    const route = await AmapLocationService.routeDistance({
      origin: coordinateText(from),
      destination: coordinateText(product),
      mode: isDelivered ? 'driving' : 'walking',
    });
    return (
      route ?? calculateDistanceByLatLng(from.latitude, from.longitude, product.latitude, product.longitude)
    );
  }
}
