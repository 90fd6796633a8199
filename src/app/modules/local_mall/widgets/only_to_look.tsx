import css from './only_to_look.module.css';

/** On pages of examples: nobody may take one for an order of their own. */
export const OnlyToLook = () => <p className={css.note}>示例订单，仅供查看</p>;
