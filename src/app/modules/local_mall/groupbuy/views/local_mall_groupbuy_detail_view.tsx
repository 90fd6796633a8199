import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { Carousel } from '@/app/core/widgets/carousel';
import { AskButton } from '@/app/core/widgets/goods/ask_button';
import { Facts } from '@/app/core/widgets/goods/facts';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { readAsPrice } from '@/app/core/widgets/read_aloud';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import type { GroupbuyDetailModel } from '@/app/data/models/groupbuy/groupbuy_detail';
import back from '@/assets/images/back.svg?raw';
import way from '@/assets/images/community_groupbuy_navigate.svg?raw';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import { LocalMallGroupbuyDetailController } from '../controllers/local_mall_groupbuy_detail_controller';
import { DetailBuyBottomBar } from '../widgets/detail_buy_bottom_bar';
import css from './local_mall_groupbuy_detail_view.module.css';

/** A group-buying product and its pick-up point. */
export const LocalMallGroupbuyDetailView = () => {
  const product = useController(LocalMallGroupbuyDetailController);
  const { detail } = product;
  return (
    <div className={`screen ${css.page}`}>
      <button type="button" className={`press ${css.back}`} aria-label="返回" onClick={() => nav.back()}>
        <Icon svg={back} size={22} color="currentColor" />
      </button>
      <ScrollView className="grow" onRefresh={detail.refresh}>
        <LoadedView
          of={detail}
          loading={<LoadingState shape="detail" />}
          errorTexts={{ title: '商品详情加载失败', retryText: '重新加载' }}
        >
          {(loaded) => (
            <>
              <DetailHeroSection images={loaded.images} />
              <DetailPriceCard detail={loaded} />
              <div className={css.cards}>
                <DetailStoreCard detail={loaded} />
                <DetailPackageCard detail={loaded} />
                <DetailPurchaseNoticeCard detail={loaded} />
              </div>
            </>
          )}
        </LoadedView>
      </ScrollView>
      <DetailBuyBottomBar product={product} />
    </div>
  );
};

function DetailHeroSection({ images }: { images: readonly string[] }) {
  const [index, setIndex] = useState(0);
  const pages = images.length > 0 ? images : [''];
  return (
    <header className={css.hero}>
      <Carousel loop autoplay dots="none" onChange={setIndex}>
        {pages.map((image) => (
          <NetImage key={image} url={image} width="100%" height={400} />
        ))}
      </Carousel>
      {images.length > 0 && (
        <span className="num">
          {index + 1}/{images.length}
        </span>
      )}
    </header>
  );
}

interface Props {
  detail: GroupbuyDetailModel;
}

const DetailPriceCard = ({ detail: { price, strikePrice, soldCount } }: Props) => (
  <section className={`num ${css.price}`}>
    <p {...readAsPrice(`¥${price}`, `¥${strikePrice}`)}>
      ¥<b>{price}</b> 原价<s>¥{strikePrice}</s>
    </p>
    <p>全年底价　已售{soldCount}</p>
  </section>
);

const DetailStoreCard = observer(function DetailStoreCard({ detail }: Props) {
  const { onNavigateTap } = useController(LocalMallGroupbuyDetailController);
  const { title, buyIntructions, deliveryTypeDesc, arrivalDateStr, siteName, masterName, address } = detail;
  return (
    <Block>
      <h1 className={css.title}>{title}</h1>
      <Facts
        lines={[
          ['消费须知', buyIntructions],
          ['服务保障', deliveryTypeDesc],
          ['有效期限', arrivalDateStr],
          ['适用门店', '1家门店通用'],
        ]}
      />
      <div className={css.store}>
        <div className="grow">
          <b className="cut">{siteName || masterName}</b>
          {detail.goodsLabelDesc && <small>{detail.goodsLabelDesc}</small>}
          <p>
            <Icon svg={pin} size={14} />
            <span className="cut-2">{address}</span>
          </p>
        </div>
        <AskButton icon={way} text="导航" onTap={() => onNavigateTap(detail)} />
      </div>
    </Block>
  );
});

const DetailPackageCard = ({ detail: { goodsName, title, price } }: Props) => (
  <Block title="团购详情">
    <p className={`num ${css.item}`}>
      <span className="grow">{goodsName || title}</span>
      <span>1份</span>
      <b>¥{price}</b>
    </p>
  </Block>
);

const DetailPurchaseNoticeCard = ({ detail }: Props) => {
  const { endTime, deliveryTypeDesc, buyIntructions, intructions } = detail;
  const notes = intructions.split(/[\n。]/).map((note) => note.trim());
  return (
    <Block title="购买须知">
      <dl className={css.rules}>
        <dt>结束时间</dt>
        <dd className="num">{endTime}</dd>
        <dt>提货方式</dt>
        <dd>{deliveryTypeDesc}</dd>
        <dt>购买须知</dt>
        <dd>{buyIntructions}</dd>
      </dl>
      <ul className={css.notes}>
        {notes.filter(Boolean).map((note) => (
          <li key={note}>{note}</li>
        ))}
      </ul>
    </Block>
  );
};
