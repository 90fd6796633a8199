import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { CouponCard } from '@/app/core/widgets/goods/coupon_card';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { MallCouponSelectController } from '../controllers/mall_coupon_select_controller';
import css from './mall.module.css';

export const MallCouponSelectPage = observer(function MallCouponSelectPage() {
  const { coupons, chosen, selectConfirmCoupon, useNone } = useController(MallCouponSelectController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="选择优惠券" />
      <ScrollView className="grow" onRefresh={coupons.refresh}>
        <LoadedView
          of={coupons}
          loading={<LoadingState shape="cards" rows={3} />}
          errorTexts={{ title: '获取优惠券失败' }}
        >
          {(all) =>
            all.length === 0 ? (
              <EmptyState text="暂无优惠券" />
            ) : (
              all.map((coupon) => (
                <CouponCard
                  key={String(coupon.id)}
                  coupon={coupon}
                  isChosen={coupon.id === chosen}
                  onTap={() => selectConfirmCoupon(coupon)}
                />
              ))
            )
          }
        </LoadedView>
      </ScrollView>
      {chosen !== undefined && <BottomBtn text="不使用优惠券" look="quiet line" onTap={useNone} />}
    </div>
  );
});
