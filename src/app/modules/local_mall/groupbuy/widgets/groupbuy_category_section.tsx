import { Carousel } from '@/app/core/widgets/carousel';
import { NetImage } from '@/app/core/widgets/net_image';
import type { LocalMallChannelModel } from '@/app/data/models/local_mall_api';
import allCategories from '@/assets/images/community_allcate.webp';
import css from './groupbuy_category_section.module.css';

interface Props {
  categories: readonly LocalMallChannelModel[];
  /** Without a category, all of them. */
  onTap: (category?: LocalMallChannelModel) => void;
  /** By itself, and after the last page comes the first. */
  turns?: boolean;
}

const pageSize = 10;

/** Kinds of goods, ten to a page; the first leads to all of them. */
export function GroupbuyCategorySection({ categories, onTap, turns }: Props) {
  const entries = [undefined, ...categories];
  const pages = Array.from({ length: Math.ceil(entries.length / pageSize) }, (_, page) =>
    entries.slice(page * pageSize, (page + 1) * pageSize),
  );
  return (
    <nav className={css.categories}>
      <Carousel dots="below" loop={turns} autoplay={turns}>
        {pages.map((page) => (
          <div key={String(page[0]?.id)} className={css.grid}>
            {page.map((category) => (
              <button key={String(category?.id)} type="button" onClick={() => onTap(category)}>
                {category ? (
                  <NetImage url={category.image} width={36} height={36} />
                ) : (
                  <img src={allCategories} alt="" />
                )}
                <span className="cut">{category ? category.name || '分类' : '全部分类'}</span>
              </button>
            ))}
          </div>
        ))}
      </Carousel>
    </nav>
  );
}
