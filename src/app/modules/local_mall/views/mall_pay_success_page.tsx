import { useEffect, useEffectEvent } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { DoneMark } from '../widgets/done_mark';
import { DueAmount } from '../widgets/due_amount';
import css from './mall_pay_success_page.module.css';

/** Pages to which a resident comes back from a payment. */
const returnPages = ['/order/my', '/mall/my-order', '/mall/home-service', '/main/tab'];

export const MallPaySuccessPage = () => {
  const entry = useEntry<'/mall/pay-success'>();
  const { homeServices } = useController(LocalMallLogic);
  const { amount, orderNo, createTime, payMethod } = entry.args;
  const finishPaySuccess = () => {
    if (homeServices.products.isLoaded) homeServices.refreshHomeServiceData();
    nav.popUntil(returnPages, { orFirst: true });
  };
  // Going back skips the order form, so that the resident can't submit it again.
  const back = useEffectEvent(() => {
    finishPaySuccess();
    return false;
  });
  useEffect(() => {
    entry.onBack = () => back();
  }, [entry]);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="确认订单" />
      <ScrollView className="grow">
        <header className={css.header}>
          <DoneMark />
          <h2>支付成功</h2>
          <p>感谢您的支持</p>
        </header>
        <DueAmount amount={amount} />
        <Block>
          <BlockRow label="订单编号" value={orderNo} />
          <BlockRow label="下单时间" value={createTime} />
          <BlockRow label="支付方式" value={payMethod} />
        </Block>
      </ScrollView>
      <BottomBtn text="确定" onTap={finishPaySuccess} />
    </div>
  );
};
