import { useController } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { Facts } from '@/app/core/widgets/goods/facts';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { AroundHelpApplyController } from '../controllers/around_help_apply_controller';
import css from './around_help_apply_view.module.css';

export const AroundHelpApplyView = () => {
  const { help, text, submit } = useController(AroundHelpApplyController);
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="申请帮助" />
      <ScrollView className="grow">
        <Block>
          <ProductSummary image={help.memberHeading} title={help.title} price={`￥${help.share}`} />
          <Facts lines={[['联系人:', help.memberName]]} />
        </Block>
        <Block title="留言消息:">
          <TextField
            className={css.text}
            controller={text}
            hintText="填写双方达成一致的留言"
            maxLength={60}
            lines={4}
          />
        </Block>
      </ScrollView>
      <BottomBtn text="申请" onTap={submit} />
    </div>
  );
};
