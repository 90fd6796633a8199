import { page } from '@/app/core/navigation/entry';
import { CommonWebController } from '../controllers/common_web_controller';
import { CommonWebView } from '../views/common_web_view';

export default page(CommonWebView, (entry) => entry.put(CommonWebController));
