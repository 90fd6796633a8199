import { nav } from '@/app/core/navigation/navigator';

/** A button for lists that are empty because the resident has no friends yet. */
export const FindFriends = () => (
  <button type="button" className="btn low" onClick={() => nav.push('/pet-manager/add-friend')}>
    添加好友
  </button>
);
