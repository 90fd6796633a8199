import { DiscountExplainPage } from '../views/discount_explain_page';
import { mallPage } from './mall_page';

export default mallPage(DiscountExplainPage);
