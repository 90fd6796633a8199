import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthCodeController } from '../controllers/health_code_controller';
import { HealthCodeView } from '../views/health_code_view';

declare global {
  interface PageTypes {
    /** The resident's own health code. Data from the health page takes precedence over these arguments. */
    '/health/code': {
      args?: { fileId?: Int64 | string; name?: string; userName?: string; phone?: string };
      result: undefined;
    };
  }
}

export default page(HealthCodeView, (entry) => {
  entry.put(HealthCodeController);
});
