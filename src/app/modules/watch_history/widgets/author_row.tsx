import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import type { CommunityWatchHistoryItemModel } from '@/app/data/models/community_watch_history_item_model';
import { reactions } from '@/app/data/services/reactions';
import { WatchHistoryController } from '../controllers/watch_history_controller';

interface Props {
  author: CommunityWatchHistoryItemModel;
}

/** The author of a video that the resident has watched: can be followed or, while editing, selected. */
export const AuthorRow = observer(function AuthorRow({ author }: Props) {
  const { isEditing, selected, toggleSelected } = useController(WatchHistoryController);
  const who = (
    <>
      <FallbackPicture className="face" src={author.authorAvatar} />
      <span className="grow">
        <b className="t cut">{author.authorName}</b>
        <span className="s num cut">{author.time}</span>
      </span>
    </>
  );
  if (!isEditing) {
    return (
      <div className="row">
        {who}
        <Follow author={author} />
      </div>
    );
  }
  const isSelected = selected.has(author.id);
  return (
    <button
      type="button"
      className="row press"
      aria-pressed={isSelected}
      onClick={() => toggleSelected(author.id)}
    >
      {who}
      <RadioIcon selected={isSelected} showUnchecked />
    </button>
  );
});

const Follow = observer(function Follow({ author }: Props) {
  const { followUser: follow } = useController(WatchHistoryController);
  const isFollowing = reactions.isFollowing(author.authorId);
  return (
    <button
      type="button"
      className={`btn mini ${isFollowing ? 'quiet' : 'line'}`}
      onClick={() => follow(author)}
    >
      {isFollowing ? '已关注' : '+ 关注'}
    </button>
  );
});
