import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { once } from '@/app/core/utils/once';
import { cardToPng } from '@/app/core/widgets/share/share_card_actions';
import { toast } from '@/app/core/widgets/toast';
import type { LocalMallShopDetailModel } from '@/app/data/models/mall_shop_models';
import save from '@/assets/images/share_save_1.webp';
import wechat from '@/assets/images/share_wechat_1.webp';
import moments from '@/assets/images/wechat_moments.webp';
import { clock } from '@/platform/clock';
import { photoAlbum } from '@/platform/photo_album';
import { settings } from '@/settings';
import { dataAddress, shareMallPage } from '../share_mall';
import { ShopShareCard } from './shop_share_card';
import css from './shop_share_sheet.module.css';

/** Shows the shop as a card with its link, to keep or to send through WeChat. */
export const shareShop = (shop: LocalMallShopDetailModel) =>
  nav.sheet((close) => <ShopShareSheet shop={shop} close={close} />);

interface Props {
  shop: LocalMallShopDetailModel;
  close: Close;
}

const ShopShareSheet = observer(function ShopShareSheet({ shop, close }: Props) {
  const path = `tenant.html?tenantId=${shop.id}`;
  const card = useRef<SVGSVGElement>(null);
  // As a data URL, because an SVG can't load pictures while it is turned into a PNG.
  const [fetched] = useState(() => dataAddress(shop.logo));
  const [logo, setLogo] = useState<string>();
  useEffect(() => void fetched.then(setLogo), [fetched]);
  const [keep] = useState(() =>
    once(
      async () => {
        const whole = await fetched;
        flushSync(() => setLogo(whole));
        if (!card.current) return;
        const png = await cardToPng(card.current);
        const isSaved = await photoAlbum.save(png, `mall_shop_${clock.now()}.png`);
        toast(isSaved ? '保存图片成功' : '未获得相册访问权限，图片未保存');
        if (isSaved) close();
      },
      () => toast('保存图片失败'),
    ),
  );
  const share = (scene: 'chat' | 'moments') => {
    close();
    shareMallPage({ title: '店家详情', description: shop.name, path, image: shop.logo }, scene);
  };
  return (
    <div className={css.sheet}>
      <ShopShareCard ref={card} shop={shop} logo={logo} link={new URL(path, settings.webHost).href} />
      <h2>分享到</h2>
      <footer>
        <button type="button" onClick={() => share('chat')}>
          <img src={wechat} alt="" />
          微信好友
        </button>
        <button type="button" onClick={() => share('moments')}>
          <img src={moments} alt="" />
          朋友圈
        </button>
        <button type="button" aria-busy={keep.isRunning} onClick={() => keep()}>
          <img src={save} alt="" />
          {keep.isRunning ? '保存中' : '保存到相册'}
        </button>
      </footer>
      <button type="button" className="btn quiet wide" onClick={() => close()}>
        取消
      </button>
    </div>
  );
});
