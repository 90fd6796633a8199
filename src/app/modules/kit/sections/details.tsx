import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { AttrBlock } from '@/app/core/widgets/detail/attr_block';
import { DetailBackBar } from '@/app/core/widgets/detail/detail_back_bar';
import { DetailBottomBar } from '@/app/core/widgets/detail/detail_bottom_bar';
import { FeedbackBlock } from '@/app/core/widgets/detail/feedback_block';
import { ImgList } from '@/app/core/widgets/detail/img_list';
import { PlatformRules } from '@/app/core/widgets/detail/platform_rules';
import { PriceTag } from '@/app/core/widgets/detail/price_tag';
import { UserInfoLine } from '@/app/core/widgets/detail/user_info_line';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { shareLink } from '@/app/core/widgets/share/share_link';
import { toast } from '@/app/core/widgets/toast';
import { CommentModel } from '@/app/data/models/comment_model';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { contentKind } from '@/app/data/providers/like';
import { reactions } from '@/app/data/services/reactions';
import { wait } from '@/platform/clock';
import css from '../kit_view.module.css';

export const title = '详情页';

const publisher = UserInfoModel.fromJson({
  ownerId: 1003,
  nickName: '老陈修修补补',
  avatar: '/files/avatars/repairman.webp',
});
const first = CommentModel.fromJson({
  commentsId: 1,
  commenter: { ownerId: 2005, nickName: '热心周阿姨', avatar: '/files/avatars/grandma-white.webp' },
  time: '3小时前',
  poiName: '浙江省杭州市',
  content: '请问车架是多大的？我孙子一米六，骑得了吗？周末可以带他来试一试。',
});

export default observer(function Details() {
  const [listing] = useState(() => {
    const shown = reactions.of(contentKind.usedItem, 42);
    shown.fill({ isFavorite: true, favoriteCount: 1, likeCount: 12345, commentCount: 12 });
    return shown;
  });
  const [comments, setComments] = useState([first]);
  const [message] = useState(() => new TextController());
  const [link, setLink] = useState<string>();
  // Set after the first render, as on a real page, whose listing has to load first.
  useEffect(() => setLink(shareLink('/square/secondh/detail', 42)), []);
  const send = async (content: string) => {
    await wait(800);
    if (content.includes('广告')) return toast('留言含有不当内容');
    const mine = { commentsId: comments.length + 1, commenter: publisher, time: '刚刚', content };
    setComments([...comments, CommentModel.fromJson(mine)]);
    message.clear();
  };
  return (
    <div style={{ display: 'grid', gridTemplateRows: '1fr auto', height: 640 }}>
      <div className={css.stack} style={{ alignContent: 'start', overflow: 'auto', background: '#f7f7f7' }}>
        <DetailBackBar link={link} />
        <ImgList images={['/files/goods/bicycle.webp', '/files/banners/second-hand.webp', '']} />
        <div className="card" style={{ padding: '0 10px 15px' }}>
          <UserInfoLine user={publisher} />
          <div className={css.flow}>
            <PriceTag price={12_000} />
            <PriceTag price={35.5} type={3} />
            <PriceTag price={680} size="small" />
          </div>
          <PlatformRules title="小贴士" content="如服务包含额外费用，请与卖家沟通后再交易" />
          <AttrBlock
            columnCount={2}
            attrs={[
              { label: '品牌', value: '凤凰' },
              { label: '成色', value: '几乎全新' },
              { label: '交易方式', value: '自提，或同城送货上门（需另付运费）' },
              { label: '颜色' },
            ]}
          />
        </div>
        <FeedbackBlock about={listing} comments={comments} controller={message} onSend={send} />
      </div>
      <DetailBottomBar
        likeCount={listing.likeCount}
        collectCount={listing.favoriteCount}
        isLike={listing.isLiked}
        isCollect={listing.isFavorite}
        onLike={listing.toggleLike}
        onCollect={listing.toggleFavorite}
        showBuy
        onBuy={() => toast('立即购买')}
        onChat={() => toast('聊一聊')}
      />
    </div>
  );
});
