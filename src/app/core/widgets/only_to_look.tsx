import css from './only_to_look.module.css';

/** On pages of examples: nobody may take one for their own. */
export const OnlyToLook = ({ what = '订单' }) => <p className={css.note}>示例{what}，仅供查看</p>;
