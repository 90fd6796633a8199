import { complaintFeedback } from '../property_complaints';
import { caseFormPage } from './case_form_page';

export default caseFormPage({ questions: complaintFeedback });
