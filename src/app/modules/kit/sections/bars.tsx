import { useState } from 'react';
import { BackBarWidget } from '@/app/core/widgets/back_bar';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { HeaderBg } from '@/app/core/widgets/header_bg';
import { Icon } from '@/app/core/widgets/icon';
import { ImgBgBackBar } from '@/app/core/widgets/img_bg_back_bar';
import { toast } from '@/app/core/widgets/toast';
import background from '@/assets/images/bg_secondh.webp';
import more from '@/assets/images/pet/ic_more_dots.svg?raw';
import css from '../kit_view.module.css';

export const title = '标题栏';

export default function Bars() {
  const [search, setSearch] = useState<TextController>();
  return (
    <div className={css.stack}>
      <CommonAppBar
        title="一个很长很长的标题放不下就省略"
        onBack={() => toast('返回')}
        actions={
          <button type="button" aria-label="更多" onClick={() => toast('更多')}>
            <Icon svg={more} size={22} />
          </button>
        }
      />
      <ImgBgBackBar
        title="二手闲置"
        backgroundImage={background}
        searchController={search}
        onSearchTap={() => setSearch(new TextController())}
        onSubmit={(text) => toast(text ? `搜索：${text}` : '显示全部')}
        onCancel={() => setSearch(undefined)}
      />
      <div style={{ position: 'relative', height: 160, overflow: 'hidden' }}>
        <HeaderBg />
        <BackBarWidget title="排行榜" />
      </div>
    </div>
  );
}
