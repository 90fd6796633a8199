import { readAsPrice } from './read_aloud';

/** An amount in yuan. The stylesheet around it makes the ¥ smaller. */
export const Yuan = ({ amount }: { amount: string }) => (
  <b {...readAsPrice(`¥${amount}`)} className="num">
    <small>¥</small>
    {amount}
  </b>
);
