import { nav } from '@/app/core/navigation/navigator';

/** Leads on from lists that are empty for want of friends. */
export const FindFriends = () => (
  <button type="button" className="btn low" onClick={() => nav.push('/pet-manager/add-friend')}>
    添加好友
  </button>
);
