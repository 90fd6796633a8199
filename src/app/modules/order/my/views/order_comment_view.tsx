import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextField } from '@/app/core/widgets/element/text_field';
import { PictureField } from '@/app/core/widgets/picture/picture_field';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { Stars } from '@/app/core/widgets/stars';
import { Switch } from '@/app/core/widgets/switch';
import css from '../../order.module.css';
import { OrderCommentController } from '../controllers/order_comment_controller';

const mallHint = '大家都在问：菜品口味如何？服务态度还好吗？环境空间布置如何？(不要超过80个字哟)';

export const OrderCommentView = observer(function OrderCommentView() {
  const comment = useController(OrderCommentController);
  const { order, aspects, ratings, labels, chosenLabels, isHomeService, isAnonymous } = comment;
  const { isRunning } = comment.submit;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title={isHomeService ? '提交评论' : '商品评价'}
        actions={
          <button type="button" disabled={isRunning} onClick={comment.submit}>
            {isRunning ? '提交中' : isHomeService ? '提交' : '发布'}
          </button>
        }
      />
      <ScrollView className="grow">
        <Block title={order.displayProductName}>
          {aspects.map((aspect, i) => (
            <div key={aspect} className={css.rating}>
              <span>{aspect}</span>
              <Stars
                label={aspect}
                value={ratings[i] ?? 5}
                size={24}
                onChange={(value) => comment.setRating(i, value)}
              />
              <small>{comment.ratingText(i)}</small>
            </div>
          ))}
          {!isHomeService && (
            <div className={css.labels}>
              {labels.map((label, i) => (
                <button
                  key={label}
                  type="button"
                  className="press reach"
                  aria-pressed={chosenLabels.includes(i)}
                  onClick={() => comment.toggleLabel(i)}
                >
                  {label}
                </button>
              ))}
            </div>
          )}
        </Block>
        <Block>
          <TextField
            controller={comment.text}
            hintText={isHomeService ? '请您填写服务评价～' : mallHint}
            label="评价"
            className={css.text}
            lines={4}
            maxLength={80}
          />
          <PictureField pictures={comment.pictures} addText={isHomeService ? '上传照片' : undefined} />
        </Block>
        <Block>
          <BlockRow label="匿名评价">
            <Switch label="匿名评价" checked={isAnonymous} onChange={comment.setIsAnonymous} />
          </BlockRow>
        </Block>
      </ScrollView>
    </div>
  );
});
