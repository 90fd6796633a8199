import { readAsPrice } from './read_aloud';

/** A sum whose sign the stylesheet around it makes smaller. */
export const Yuan = ({ amount }: { amount: string }) => (
  <b {...readAsPrice(`¥${amount}`)} className="num">
    <small>¥</small>
    {amount}
  </b>
);
