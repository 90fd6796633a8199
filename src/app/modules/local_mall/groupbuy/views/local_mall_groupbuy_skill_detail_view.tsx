import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { agoText } from '@/app/core/utils/days';
import { readDate } from '@/app/core/utils/readers';
import { Block } from '@/app/core/widgets/block';
import { Carousel } from '@/app/core/widgets/carousel';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { Facts } from '@/app/core/widgets/goods/facts';
import { Price } from '@/app/core/widgets/goods/price';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { LoadingState } from '@/app/core/widgets/states';
import type { GroupbuyDetailModel } from '@/app/data/models/groupbuy/groupbuy_detail';
import { formatSold } from '@/app/data/models/mall_product';
import grouper from '@/assets/images/community_groupbuy_grouper.webp';
import way from '@/assets/images/community_groupbuy_navigate.svg?raw';
import phone from '@/assets/images/phone_line.svg?raw';
import { clock } from '@/platform/clock';
import shop from '../../views/mall_group_detail_page.module.css';
import { LocalMallGroupbuySkillDetailController } from '../controllers/local_mall_groupbuy_detail_controller';
import { DetailBuyBottomBar } from '../widgets/detail_buy_bottom_bar';
import { Notices } from '../widgets/notices';
import { OutlineButton } from '../widgets/outline_button';
import css from './local_mall_groupbuy_skill_detail_view.module.css';

export const LocalMallGroupbuySkillDetailView = observer(function LocalMallGroupbuySkillDetailView() {
  const product = useController(LocalMallGroupbuySkillDetailController);
  const { detail } = product;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title="团购详情" />
      <ScrollView className="grow" onRefresh={detail.refresh}>
        <LoadedView
          of={detail}
          loading={<LoadingState shape="detail" />}
          errorTexts={{ title: '商品详情加载失败', retryText: '重新加载' }}
        >
          {(loaded) => <Product detail={loaded} />}
        </LoadedView>
      </ScrollView>
      {detail.value && <DetailBuyBottomBar product={product} price={detail.value.flashPriceText} />}
    </div>
  );
});

/** "5小时3分钟后结束" */
function endText(ends: string): string {
  const end = readDate(ends);
  if (!end) return '';
  const minutes = Math.floor((end.getTime() - clock.now()) / 60_000);
  return minutes < 0 ? '已结束' : `${Math.floor(minutes / 60)}小时${minutes % 60}分钟后结束`;
}

/** Also masks numbers with a country code, an area code or blanks, unlike `maskPhoneNumber`. */
const maskNumber = (phone: string) => phone.replace(/^(.{3}).*(.{4})$/, '$1****$2');

function Product({ detail }: { detail: GroupbuyDetailModel }) {
  const { onPhoneTap, onNavigateTap } = useController(LocalMallGroupbuySkillDetailController);
  const {
    title,
    flashPriceText,
    oldYuan,
    soldCount,
    bulkNum,
    images,
    createTime,
    endTime,
    groupCode,
    arrivalDateStr,
  } = detail;
  const {
    masterName,
    groupNum,
    siteName,
    phone: number,
    address,
    deliveryTypeDesc,
    intructions,
    buyIntructions,
  } = detail;
  const opened = readDate(createTime);
  return (
    <>
      {images.length > 0 && (
        <Carousel autoplay loop>
          {images.map((picture) => (
            <NetImage key={picture} url={picture} width="100%" height={150} isNeeded />
          ))}
        </Carousel>
      )}
      <section className={shop.band}>
        <h2>{title}</h2>
        <div>
          <Price
            text={`¥${flashPriceText}`}
            oldPrice={oldYuan > 0 && !flashPriceText.includes('-') ? oldYuan.toFixed(2) : ''}
            size={30}
          />
          <span className="num">
            {formatSold(soldCount)} · {bulkNum}人跟团
          </span>
        </div>
        <div className="num">
          <span>
            {opened && `${agoText(opened)}发布　`}
            <span className={css.ends}>{endText(endTime)}</span>
          </span>
          <span>团编号：{groupCode || '--'}</span>
        </div>
      </section>
      <Block>
        <div className={css.leader}>
          <img src={grouper} alt="" />
          <div className="grow">
            <b className="cut">{masterName || '团长'}</b>
            <small className="num">
              {groupNum > 0 && `发起团购次数${groupNum}次　`}
              {maskNumber(number)}
            </small>
          </div>
          <OutlineButton icon={phone} text="联系团长" onTap={() => onPhoneTap(detail)} />
        </div>
        <div className={css.leader}>
          <div className="grow">
            <b className="cut">{siteName || '自提点'}</b>
            <small className="cut-2">{address}</small>
          </div>
          <OutlineButton icon={way} text="导航" isQuiet onTap={() => onNavigateTap(detail)} />
        </div>
      </Block>
      <Block>
        <Facts
          lines={[
            ['提货方式', deliveryTypeDesc || '--'],
            ['预计到达', arrivalDateStr],
            ['结束时间', endTime.slice(0, 16)],
          ]}
        />
      </Block>
      <Notices intructions={intructions} buyIntructions={buyIntructions} />
      <div className={css.end} />
    </>
  );
}
