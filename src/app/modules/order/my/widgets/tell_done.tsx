import { nav } from '@/app/core/navigation/navigator';
import dialog from '@/app/core/widgets/confirm_dialog.module.css';

/** Tells the resident that something succeeded, and what happens next. Resolves when they close the dialog. */
export const tellDone = (title: string, message: string) =>
  nav.dialog((close) => (
    <div className={dialog.dialog}>
      <h2>{title}</h2>
      <p>{message}</p>
      <button type="button" className="btn wide" onClick={() => close()}>
        确定
      </button>
    </div>
  ));
