import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import share from '@/assets/images/share.svg?raw';
import { BackButton } from '../back_button';
import { SearchLine } from '../element/search_line';
import { TextController } from '../element/text_controller';
import { Icon } from '../icon';
import { showWechatShareSheet } from '../share/wechat_share_sheet';
import css from './detail_bars.module.css';

interface Props {
  /** The link to share. Without it, while the listing is loading, there is no share button. */
  link?: string;
}

/** The top bar of a listing's page. It is sticky, so it has to be inside the scrolling box. */
export function DetailBackBar({ link = '' }: Props) {
  const [keyword] = useState(() => new TextController());

  const onSearch = () => {
    const searchKeyword = keyword.text.trim();
    BehaviorReporter.instance.reportCurrentAction('详情页搜索', 'search', { searchKeyword });
    nav.push('/search/list', keyword.text);
  };
  const onShare = () => {
    const targetId = link.trim().split('/').findLast(Boolean);
    BehaviorReporter.instance.reportCurrentAction('分享内容', 'share', { targetId });
    showWechatShareSheet(link);
  };
  return (
    <header className={css.top}>
      <BackButton />
      <SearchLine controller={keyword} hintText="请搜索关键字" onSearch={onSearch} look="white" />
      {link && (
        <button type="button" aria-label="分享" onClick={onShare}>
          <Icon svg={share} size={22} />
        </button>
      )}
    </header>
  );
}
