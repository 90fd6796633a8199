import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { MyPublishJobPriceController } from '../controllers/my_publish_job_price_controller';
import css from './sales.module.css';

export const MyPublishJobPriceView = observer(function MyPublishJobPriceView() {
  const { price, expressPrice, choose, confirm } = useController(MyPublishJobPriceController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="修改价格" />
      <ScrollView className="grow">
        <Block>
          <BlockRow label="商品价格" value={`¥ ${price.toFixed(2)}`} isPrice onTap={choose} />
          <BlockRow label="运费" value={expressPrice ? `¥ ${expressPrice.toFixed(2)}` : '包邮'} />
        </Block>
      </ScrollView>
      <BottomBtn text="确定修改" onTap={confirm} />
    </div>
  );
});
