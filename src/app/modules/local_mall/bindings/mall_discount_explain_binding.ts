import { MallDiscountExplainPage } from '../views/mall_discount_explain_page';
import { mallPage } from './mall_page';

export default mallPage(MallDiscountExplainPage);
