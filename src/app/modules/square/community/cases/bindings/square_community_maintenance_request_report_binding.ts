import { repairQuestions, sendRepair } from '../maintenance_requests';
import { caseFormPage } from './case_form_page';

export default caseFormPage({ questions: repairQuestions, send: sendRepair });
