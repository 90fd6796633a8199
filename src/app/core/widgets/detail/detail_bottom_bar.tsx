import save from '@/assets/images/favorite.svg?raw';
import saved from '@/assets/images/favorite_fill.svg?raw';
import like from '@/assets/images/like.svg?raw';
import liked from '@/assets/images/like_fill.svg?raw';
import { PrimaryBtn } from '../button/primary_btn';
import { Icon } from '../icon';
import css from './detail_bars.module.css';

interface Props {
  likeCount: number;
  collectCount: number;
  isLike: boolean;
  isCollect: boolean;
  onLike: () => void;
  onCollect: () => void;
  onChat: () => void;
  /** False for listings that can't be bought in the app, such as houses: they only have the chat button. */
  showBuy: boolean;
  onBuy?: () => void;
}

/** The bar at the end of a listing's page. */
export const DetailBottomBar = (props: Props) => (
  <footer className={css.bottom}>
    <IconItem label="点赞" icon={props.isLike ? liked : like} isOn={props.isLike} onTap={props.onLike}>
      {props.likeCount}
    </IconItem>
    <IconItem
      label="收藏"
      icon={props.isCollect ? saved : save}
      isOn={props.isCollect}
      onTap={props.onCollect}
    >
      {props.collectCount}
    </IconItem>
    <div className={css.buttons}>
      {props.showBuy && <PrimaryBtn text="立即购买" size="middle" look="buy soft" onTap={props.onBuy} />}
      <PrimaryBtn text="聊一聊" size="middle" look="buy" onTap={props.onChat} />
    </div>
  </footer>
);

interface ItemProps {
  label: string;
  icon: string;
  isOn: boolean;
  onTap: () => void;
  children: number;
}

const IconItem = ({ label, icon, isOn, onTap, children: count }: ItemProps) => (
  <button type="button" className="num" aria-label={`${label} ${count}`} aria-pressed={isOn} onClick={onTap}>
    <Icon key={String(isOn)} svg={icon} />
    {String(count)}
  </button>
);
