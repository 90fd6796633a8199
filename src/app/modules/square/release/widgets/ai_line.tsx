import { observer } from 'mobx-react-lite';
import ai from '@/assets/images/ai.webp';
import type { Wording } from '../controllers/wording';
import css from './ai_line.module.css';

/** Offers to improve the wording of the text, and to restore the original. */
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
