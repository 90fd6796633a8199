import { nav } from '@/app/core/navigation/navigator';
import close from '@/assets/images/close_white_circle.webp';
import palette from '@/assets/images/release_1.webp';
import film from '@/assets/images/release_2.webp';
import tools from '@/assets/images/release_3.webp';
import house from '@/assets/images/release_4.webp';
import parcel from '@/assets/images/release_5.webp';
import css from './release_home_view.module.css';

const entries = [
  { title: '创意图文', image: palette, open: () => nav.push('/release/imgt') },
  { title: '秀刻视频', image: film, open: () => nav.push('/square/camera/video') },
  { title: '灵活用工', image: tools, open: () => nav.push('/release/employment') },
  { title: '房屋租售', image: house, open: () => nav.push('/release/house') },
  { title: '二手闲置', image: parcel, open: () => nav.push('/release/secondh') },
];

/** Everything that residents can publish. */
export const ReleaseHomeView = () => {
  const leave = () => (nav.pages.length > 1 ? nav.back() : nav.reset('/main/tab'));
  return (
    <div className={`screen air ${css.page}`}>
      <h1 className="visually-hidden">发布</h1>
      <button type="button" className={`reach ${css.close}`} aria-label="关闭" onClick={leave}>
        <img src={close} alt="" />
      </button>
      {entries.map(({ title, image, open }) => (
        <button key={title} type="button" className={`press ${css.entry}`} onClick={open}>
          <img src={image} alt="" />
          {title}
        </button>
      ))}
    </div>
  );
};
