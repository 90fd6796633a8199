import { page } from '@/app/core/navigation/entry';
import { AidProjectPage } from '../controllers/aid_project_page';
import { AidProjectView } from '../views/aid_project_view';

declare global {
  interface PageTypes {
    /** The `detailId` of a project, alone or in a map under "id" or "autoId". */
    '/social/assist/detail': { args?: unknown; result: undefined };
  }
}

export default page(AidProjectView, (entry) => entry.put(AidProjectPage));
