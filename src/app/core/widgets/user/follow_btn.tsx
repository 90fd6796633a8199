import { makeObservable, observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { openChat } from '@/app/core/navigation/open_chat';
import { services } from '@/app/core/services';
import { SignedOut } from '@/app/core/utils/failure';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import { followMyFriend } from '@/app/data/providers/follow';
import { reactions } from '@/app/data/services/reactions';
import { TokenService } from '@/app/data/services/token_service';
import { PrimaryBtn } from '../button/primary_btn';
import { type Length, length } from '../length';
import { toast } from '../toast';
import { useAutoRetry } from '../use_auto_retry';

interface Props {
  publisherUser?: UserInfoModel;
  onFollowed?: () => void;
  width?: Length;
}

/** Follows a publisher. If the resident already does, the button opens a chat instead. */
export const FollowBtn = (props: Props) => (
  // The key resets the state for another publisher, so that late responses about the previous one are ignored.
  <PublisherBtn key={String(props.publisherUser?.userId)} {...props} />
);

const PublisherBtn = observer(function PublisherBtn({ publisherUser, onFollowed, width = 65 }: Props) {
  const [state] = useState(() => new FollowState(publisherUser));
  useEffect(() => state.open(), [state]);
  useAutoRetry(state.isUnknown, () => state.getFollowStatus());
  return (
    <div style={{ width: 'max-content', minWidth: length(width) }}>
      <PrimaryBtn
        text={state.isFollowing ? 'Hi' : '+ 关注'}
        look={state.isFollowing ? 'soft' : 'line'}
        onTap={() => state.onTap(onFollowed)}
      />
    </div>
  );
});

/** Whether the last question about a follow failed. Lists ask one for each row, so only the first failure is shown. */
let hasFailed = false;

class FollowState {
  /** The server couldn't be asked whether the resident follows them. */
  isUnknown = false;
  #isShown = false;
  #isSending = false;

  constructor(private readonly publisher: UserInfoModel | undefined) {
    makeObservable(this, { isUnknown: observable });
  }

  get isFollowing() {
    return reactions.isFollowing(this.publisher?.userId ?? 0);
  }

  open() {
    this.#isShown = true;
    this.getFollowStatus();
    return () => {
      this.#isShown = false;
    };
  }

  async getFollowStatus() {
    const { publisher } = this;
    if (!publisher?.userId || !signedInUser()) return;
    try {
      await reactions.askFollowing(publisher.userId);
      this.isUnknown = hasFailed = false;
    } catch (error) {
      this.isUnknown = true;
      if (!this.#isShown || error instanceof SignedOut) return;
      if (!hasFailed) toast('关注状态获取失败');
      hasFailed = true;
    }
  }

  async onTap(onFollowed?: () => void) {
    const { publisher } = this;
    const me = signedInUser();
    if (!me) return toast('请先登录');
    if (!publisher?.userId) return toast('用户信息异常');
    if (publisher.userId === me.userId) return toast('不能关注自己');
    if (this.#isSending) return;
    const { userId } = publisher;
    if (this.isFollowing) return openChat(publisher);
    this.#isSending = true;
    try {
      const reply = await reactions.changeFollowing(userId, true, () => followMyFriend(userId));
      await this.getFollowStatus();
      if (!this.#isShown) return;
      onFollowed?.();
      toast(reply?.msg || '已关注');
    } catch (error) {
      if (!(error instanceof SignedOut)) toast('操作失败，请稍后重试');
    } finally {
      this.#isSending = false;
    }
  }
}

const signedInUser = () => services.maybe(TokenService)?.userInfo;
