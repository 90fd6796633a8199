import { useEntry } from '@/app/core/navigation/use_controller';
import { asMap, isMap } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import type { CharityActivityModel } from '@/app/data/models/community_activity';
import { NoActivity } from '../widgets/no_activity';
import css from './community_activity_click_signin_button_view.module.css';

const known = textRule({ pick: 'filled', trim: true, nullText: true });

/** "2026-05-01 09:00-11:30" */
function stayText(from: string, until: string): string {
  const isTime = (text: string) => /^\d{4}-\d\d-\d\d[ T]\d\d:\d\d/.test(text);
  if (!isTime(from) || !isTime(until)) return '暂无';
  return `${from.slice(0, 16).replace('T', ' ')}-${until.slice(11, 16)}`;
}

export const SignedOutSuccessfullyView = () => {
  const args = asMap(useEntry().args);
  if (!isMap(args.result)) return <NoActivity />;
  const stay = args.result;
  const activity = args.activity as CharityActivityModel | undefined;
  const name = known('activityName', 'title', 'eventName')(stay) || activity?.about.activityName;
  return (
    <div className="screen" style={{ background: 'var(--page-grey)' }}>
      <CommonAppBar title="信誉时长" closes />
      <div className={css.done}>
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d="m5 12.5 4.7 4.7L19.5 7" />
        </svg>
        退签成功，感谢您的贡献
      </div>
      <Block className={`num ${css.earned}`}>
        <dl>
          <dt>活动时间</dt>
          <dd>{stayText(known('signInTime')(stay), known('signOutTime')(stay))}</dd>
          <dt>参与活动</dt>
          <dd>{name || '公益活动'}</dd>
        </dl>
        <p>
          本次信誉时长
          <b>+{activity?.credit || 0}</b>
        </p>
      </Block>
    </div>
  );
};
