import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { PayWays } from '@/app/core/payment/pay_ways';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { errorTexts } from '../../error_texts';
import { HelpManagePayController } from '../controllers/help_manage_pay_controller';
import css from './around_help_apply_view.module.css';

export const HelpManagePayView = observer(function HelpManagePayView() {
  const { detail, money, payMethod, choose, payPublish } = useController(HelpManagePayController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="发布支付" />
      <ScrollView className="grow" onRefresh={detail.refresh}>
        <LoadedView of={detail} errorTexts={errorTexts}>
          {({ displayImages: [picture = ''], title, needPeople }) => (
            <>
              <Block>
                <ProductSummary
                  image={picture}
                  title={title}
                  notes={[`需求帮助:${needPeople}人`]}
                  price={`应付金额:${money || 0}￥`}
                />
              </Block>
              <Block>
                <PayWays
                  names={{ balance: '账户支付' }}
                  chosen={payMethod}
                  onChoose={choose}
                  disabled={payPublish.isRunning}
                />
              </Block>
            </>
          )}
        </LoadedView>
      </ScrollView>
      {detail.value && <BottomBtn text={`${money || 0}￥确认支付`} onTap={payPublish} />}
    </div>
  );
});
