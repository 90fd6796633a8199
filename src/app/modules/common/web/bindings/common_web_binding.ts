import { page } from '@/app/core/navigation/entry';
import { CommonWebController } from '../controllers/common_web_controller';
import { CommonWebView } from '../views/common_web_view';

interface WebPageArguments {
  title?: string;
  url: string;
  /** Uses the web page's own title once it has loaded. Sites other than the product's always show their host. */
  usePageTitle?: boolean;
  /** The remaining fields are only for the merchants' shop. */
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
