import { repairFeedback } from '../maintenance_requests';
import { caseFormPage } from './case_form_page';

export default caseFormPage({ questions: repairFeedback });
