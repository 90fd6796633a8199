import { Block } from '@/app/core/widgets/block';
import css from './notices.module.css';

/** What a leader tells of a group, and what to know before joining it. */
export const Notices = ({
  intructions,
  buyIntructions,
}: Record<'intructions' | 'buyIntructions', string>) => (
  <Block>
    <dl className={css.notices}>
      <div>
        <dt>团购说明</dt>
        <dd>{intructions || '--'}</dd>
      </div>
      <div>
        <dt>购买须知</dt>
        <dd>{buyIntructions || '--'}</dd>
      </div>
    </dl>
  </Block>
);
