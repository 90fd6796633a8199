import { page } from '@/app/core/navigation/entry';

function AuthGateView() {
  return <p>正在加载中...</p>;
}

export default page(AuthGateView);
