import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { readYuan } from '@/app/core/payment/money';
import { PayWays } from '@/app/core/payment/pay_ways';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Block } from '@/app/core/widgets/goods/block';
import { Bought } from '@/app/core/widgets/goods/bought';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { SumBar } from '@/app/core/widgets/sum_bar';
import { HelpManagePayController } from '../controllers/help_manage_pay_controller';

export const HelpManagePayView = observer(function PayHelpView() {
  const { detail: help, payMethod: way, choose, payPublish: submit } = useController(HelpManagePayController);
  return (
    <div className="screen" style={{ background: 'var(--page-grey)' }}>
      <CommonAppBar title="发布支付" />
      <ScrollView className="grow" onRefresh={help.refresh}>
        <LoadedView of={help}>
          {({ displayImages: [picture = ''], title, singleAwardMoney, needPeople }) => (
            <>
              <Block>
                <Bought
                  image={picture}
                  title={title}
                  notes={['每位邻居得到']}
                  price={`¥${singleAwardMoney || 0}`}
                  count={`需求帮助：${needPeople}人`}
                />
              </Block>
              <Block>
                <PayWays
                  names={{ balance: '账户支付' }}
                  chosen={way}
                  onChoose={choose}
                  disabled={submit.isRunning}
                />
              </Block>
            </>
          )}
        </LoadedView>
      </ScrollView>
      {help.value && (
        <SumBar label="应付" sum={readYuan(help.value.sumMoney)} text="确认支付" onTap={submit} />
      )}
    </div>
  );
});
