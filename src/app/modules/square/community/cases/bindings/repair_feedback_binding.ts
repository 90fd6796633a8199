import { notYetOnline } from '../controllers/case_form';
import { repairFeedback } from '../repairs';
import { caseFormPage } from './case_form_page';

export default caseFormPage({ questions: repairFeedback, send: notYetOnline });
