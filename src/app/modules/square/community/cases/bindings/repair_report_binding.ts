import { repairQuestions, sendRepair } from '../repairs';
import { caseFormPage } from './case_form_page';

export default caseFormPage({ questions: repairQuestions, send: sendRepair });
