import type { Int64 } from '@/app/core/utils/json_value';
import { CommonSecondTypeController } from '../controllers/common_second_type_controller';
import { CommonSecondTypePage } from '../views/common_second_type_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/common-second-type': {
      args?: { firstTypeId?: Int64; secondTypeId?: Int64; mallType?: string; title?: string };
    };
  }
}

export default mallPage(CommonSecondTypePage, CommonSecondTypeController);
