import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { openChat } from '@/app/core/navigation/open_chat';
import { tellFailure, tellWhy } from '@/app/core/utils/once';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import { followMyFriend } from '@/app/data/providers/follow';
import { reactions } from '@/app/data/services/reactions';
import { TokenService } from '@/app/data/services/token_service';
import { PrimaryBtn } from '../button/primary_btn';
import { type Length, length } from '../length';
import { toast } from '../toast';

interface Props {
  publisherUser?: UserInfoModel;
  /** After the resident has followed the publisher. */
  onFollowed?: () => void;
  width?: Length;
}

/**
 * Follows a publisher. Whom the resident follows already can be greeted in a chat instead. It isn't there for what has no
 * publisher any more, nor for the resident's own.
 */
export const FollowBtn = ({ publisherUser, ...props }: Props) =>
  publisherUser?.userId && publisherUser.userId !== TokenService.userId ? (
    // Another publisher gets another button, and answers about the previous one go with the old.
    <PublisherBtn key={String(publisherUser.userId)} publisherUser={publisherUser} {...props} />
  ) : null;

const PublisherBtn = observer(function PublisherBtn(props: Props & { publisherUser: UserInfoModel }) {
  const { publisherUser, onFollowed, width = 65 } = props;
  const [state] = useState(() => new FollowState(publisherUser));
  useEffect(() => state.open(), [state]);
  return (
    <div style={{ width: length(width) }}>
      <PrimaryBtn
        text={state.isFollowing ? 'Hi' : '+ 关注'}
        look={state.isFollowing ? 'soft' : 'line'}
        onTap={() => state.onTap(onFollowed)}
      />
    </div>
  );
});

class FollowState {
  #isShown = false;
  #isSending = false;

  constructor(private readonly publisher: UserInfoModel) {}

  get isFollowing() {
    return reactions.isFollowing(this.publisher.userId);
  }

  open() {
    this.#isShown = true;
    this.getFollowStatus();
    return () => {
      this.#isShown = false;
    };
  }

  async getFollowStatus() {
    if (!TokenService.isSignedIn) return;
    try {
      await reactions.askFollowing(this.publisher.userId);
    } catch {
      if (this.#isShown) toast('关注状态获取失败');
    }
  }

  async onTap(onFollowed?: () => void) {
    const { userId } = this.publisher;
    if (!TokenService.isSignedIn) return toast('请先登录');
    if (this.#isSending) return;
    if (this.isFollowing) return openChat(this.publisher);
    this.#isSending = true;
    try {
      const reply = await reactions.changeFollowing(userId, true, () => followMyFriend(userId));
      await this.getFollowStatus();
      if (!this.#isShown) return;
      onFollowed?.();
      toast(reply?.msg || '已关注');
    } catch (error) {
      tellFailure(error, tellWhy('操作失败'));
    } finally {
      this.#isSending = false;
    }
  }
}
