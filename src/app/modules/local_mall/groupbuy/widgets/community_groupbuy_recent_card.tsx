import { Price } from '@/app/core/widgets/goods/price';
import { NetImage } from '@/app/core/widgets/net_image';
import type { CommunityGroupbuyRecentModel } from '@/app/data/models/groupbuy/groupbuy_portal';
import { openGroupProduct } from '../open_group_product';
import css from './community_groupbuy_recent_card.module.css';

interface Props {
  group: CommunityGroupbuyRecentModel;
  /** The name of a tap in the usage statistics. */
  action: string;
  /** Opens the leader's page. Missing on that page itself. */
  onLeader?: () => void;
}

/** A group that a leader has opened. */
export function CommunityGroupbuyRecentCard({ group, action, onLeader }: Props) {
  const {
    name,
    groupCode,
    maskedPhone,
    startTimeDesc,
    displayProductPrice,
    displayImages,
    bulkNum,
    stateText,
  } = group;
  const leader = (
    <>
      <span className="cut">
        <b>
          <i className="tag warm">团长</i>
          {maskedPhone}
        </b>
        {startTimeDesc && `${startTimeDesc}发布`}
      </span>
      <span className="num">团编号:{groupCode}</span>
    </>
  );
  return (
    <article className={`tile ${css.card}`}>
      <button
        type="button"
        className={`press ${css.whole}`}
        aria-label={`查看${name}`}
        onClick={() => openGroupProduct(group, action)}
      />
      {onLeader ? (
        <button type="button" className={css.leader} onClick={onLeader}>
          {leader}
        </button>
      ) : (
        <div className={css.leader}>{leader}</div>
      )}
      <h3 className="cut-2">{name}</h3>
      <Price text={`¥${displayProductPrice}`} />
      {displayImages.length > 0 && (
        <div className={css.pictures}>
          {displayImages.slice(0, 3).map((picture) => (
            <NetImage key={picture} url={picture} width="100%" height={104} />
          ))}
        </div>
      )}
      <footer className={`num ${css.foot}`}>
        <span className="tag">{bulkNum}人正在跟团中</span>
        {stateText}
      </footer>
    </article>
  );
}
