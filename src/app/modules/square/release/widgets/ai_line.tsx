import { observer } from 'mobx-react-lite';
import ai from '@/assets/images/ai.webp';
import type { Wording } from '../controllers/wording';
import css from './ai_line.module.css';

/** Offers better words for what was written, and the way back. */
export const AiLine = observer(function AiLine({ wording }: { wording: Wording }) {
  return (
    <div className={css.line}>
      <img src={ai} alt="" />
      <span className="grow cut">试试AI帮你写文案</span>
      {wording.canRestore && (
        <button type="button" className="btn mini quiet" onClick={wording.restore}>
          恢复原文
        </button>
      )}
      <button type="button" className="btn mini soft" onClick={wording.onAiOptimize}>
        AI优化
      </button>
    </div>
  );
});
