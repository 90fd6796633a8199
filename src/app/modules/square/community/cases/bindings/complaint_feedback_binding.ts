import { complaintFeedback } from '../complaints';
import { notYetOnline } from '../controllers/case_form';
import { caseFormPage } from './case_form_page';

export default caseFormPage({ questions: complaintFeedback, send: notYetOnline });
