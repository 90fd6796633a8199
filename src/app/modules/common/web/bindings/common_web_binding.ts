import { page } from '@/app/core/navigation/entry';
import { CommonWebController } from '../controllers/common_web_controller';
import { CommonWebView } from '../views/common_web_view';

interface WebPageArguments {
  title?: string;
  url: string;
  /** Where there is no title: the page's own, or else its host. Other sites than the product's never name themselves. */
  usePageTitle?: boolean;
  /** The rest is for the merchants' shop only. */
  headers?: Record<string, string>;
  initialStorage?: Record<string, string>;
  enableMediaPermissionBridge?: boolean;
  hideNavigationBar?: boolean;
  reloadAfterInitialStorageInjection?: boolean;
}

declare global {
  interface PageTypes {
    '/common/web': { args: WebPageArguments };
  }
}

export default page(CommonWebView, (entry) => entry.put(CommonWebController));
