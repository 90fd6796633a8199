import { page } from '@/app/core/navigation/entry';
import { CaseForm, type CaseFormParts } from '../controllers/case_form';
import { CaseFormView } from '../views/case_form_view';

export const caseFormPage = (parts: Omit<CaseFormParts, 'entry'>) =>
  page(CaseFormView, (entry) => entry.put(CaseForm, () => new CaseForm({ entry, ...parts })));
