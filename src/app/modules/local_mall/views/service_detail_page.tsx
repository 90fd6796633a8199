import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { readHtml } from '@/app/core/utils/html_content';
import { BackBarWidget } from '@/app/core/widgets/back_bar';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { AskButton } from '@/app/core/widgets/goods/ask_button';
import { Price } from '@/app/core/widgets/goods/price';
import { ReviewFilter, ReviewItem } from '@/app/core/widgets/goods/review_item';
import { Icon } from '@/app/core/widgets/icon';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { askOption } from '@/app/core/widgets/option_sheet';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { FootBar } from '@/app/core/widgets/sum_bar';
import { toast } from '@/app/core/widgets/toast';
import type { HomeServiceDetailModel } from '@/app/data/models/home_service_models';
import arrow from '@/assets/images/arrow_right.svg?raw';
import shop from '@/assets/images/health_tab_mall_d.svg?raw';
import { ServiceDetailController } from '../controllers/service_detail_controller';
import { timeText } from '../controllers/service_times';
import { Provider } from '../widgets/provider';
import { reviewKinds } from '../widgets/review_kinds';
import css from './service_detail_page.module.css';

const headset =
  '<svg viewBox="0 0 24 24"><path fill="none" stroke="currentColor" stroke-width="2" d="M4.125 16.414C3.631 15.432 3 14.494 3 11.942C3 7.005 7.03 3 12 3s9 4.004 9 8.943c0 2.552-.631 3.49-1.125 4.47m-15.75 0l1.444-1.354a1.5 1.5 0 0 1 2.084.03l.92.914a2 2 0 0 1 0 2.837l-.236.235c-.533.53-1.377.584-1.926.07c-.903-.843-1.883-1.93-2.286-2.731Zm15.75 0l-1.444-1.354a1.5 1.5 0 0 0-2.084.03l-.92.914a2 2 0 0 0 0 2.837l.236.235c.533.53 1.377.584 1.926.07c.903-.843 1.883-1.93 2.286-2.731Z"/></svg>';

export const ServiceDetailPage = observer(function ServiceDetailPage() {
  const service = useController(ServiceDetailController);
  const { product, detail, reviews, reviewType } = service;
  return (
    <div className={`screen ${css.page}`}>
      <div className={css.cover}>
        <NetImage url={product.image || detail.value?.firstImg || ''} width="100%" height="100%" />
      </div>
      <BackBarWidget title="服务详情" titleColor="#fff" />
      <ScrollView className="grow" onRefresh={() => Promise.all([detail.refresh(), reviews.refresh()])}>
        <div className={css.content}>
          <Provider product={product} detail={detail.value} onShop={service.goStoreDetail} />
          <LoadedView of={detail} loading={<LoadingState shape="cards" />}>
            {(value) => <Offer detail={value} />}
          </LoadedView>
          {detail.value && (
            <Block title="服务评价">
              <ReviewFilter
                kinds={reviewKinds(detail.value.reviewCounts)}
                chosen={reviewType}
                onChoose={service.selectHomeServiceCommentType}
              />
              <InfiniteList
                list={reviews}
                columns={1}
                gap={0}
                endText=""
                empty={<EmptyState text="暂无评价" />}
                itemBuilder={(review) => <ReviewItem {...review} note={review.booked} />}
              />
              <button type="button" className={css.more} onClick={service.goStoreReviews}>
                全部评价
                <Icon svg={arrow} size={14} color="currentColor" />
              </button>
            </Block>
          )}
        </div>
      </ScrollView>
      <FootBar>
        <AskButton icon={shop} text="店铺" onTap={service.goStoreDetail} />
        <AskButton icon={headset} text="联系商家" onTap={service.callHomeServiceMerchant} />
        <div className="grow">
          <PrimaryBtn text="立即预约" size="big" onTap={service.goConfirmOrder} />
        </div>
      </FootBar>
    </div>
  );
});

const Offer = observer(function Offer({ detail }: { detail: HomeServiceDetailModel }) {
  const service = useController(ServiceDetailController);
  const { introduction, specList, serProductName, serviceDes } = detail;
  const { title, price, content } = service.product;
  const name = serProductName || title;
  const choices = specList.length > 0 ? specList : [{ id: 0, specTitle: name, price }];
  const { text, pictures } = readHtml(serviceDes);
  const about = readHtml(introduction.trim() || content).text;
  const chooseSpec = async () => {
    if (specList.length === 0) return toast('暂无可选规格');
    const options = specList.map((spec, value) => ({ value, label: `${spec.specTitle}  ${spec.price}` }));
    const index = await askOption({ title: name, options, chosen: service.specIndex });
    if (index !== undefined) service.chooseSpec(index);
  };
  return (
    <>
      {about && (
        <Block title="自我介绍">
          <p className={css.story}>{about}</p>
        </Block>
      )}
      {name && (
        <Block title={name}>
          <div className={css.choices} role="radiogroup" aria-label="规格">
            {choices.map((choice, i) => (
              // biome-ignore lint/a11y/useSemanticElements: a whole card is tapped
              <button
                key={String(choice.id)}
                type="button"
                role="radio"
                aria-checked={i === service.specIndex}
                onClick={() => service.chooseSpec(i)}
              >
                <span className="cut">{choice.specTitle || name}</span>
                <Price text={choice.price || price} size={16} />
              </button>
            ))}
          </div>
        </Block>
      )}
      <Block>
        <BlockRow
          label="已选"
          value={service.spec?.specTitle || detail.specName || title}
          onTap={chooseSpec}
        />
        <BlockRow
          label="服务时间"
          value={service.visit.time ? timeText(service.visit.time) : '最近可约 服务时间'}
          onTap={service.chooseTime}
        />
      </Block>
      {(text || pictures.length > 0) && (
        <Block title="服务介绍">
          {pictures.length === 0 && <p className={css.story}>{text}</p>}
          {pictures.map((picture) => (
            <NetImage key={picture} url={picture} width="100%" height={220} fit="fitWidth" />
          ))}
        </Block>
      )}
    </>
  );
});
