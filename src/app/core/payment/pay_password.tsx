import { useState } from 'react';
import { createPortal } from 'react-dom';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { bySameResident } from '@/app/core/utils/same_resident';
import { Icon } from '@/app/core/widgets/icon';
import { toast } from '@/app/core/widgets/toast';
import backspace from '@/assets/images/backspace.svg?raw';
import { systemName } from '@/platform/native';
import css from './pay_password.module.css';

const length = 6;
const keys = [...'123456789', '', '0'];

/** Asks for the pay password. Resolves to its six digits, or to undefined when the resident cancels. */
export const askPayPassword = () =>
  bySameResident(nav.dialog<string>((close) => <PayPassword close={close} />, { className: css.abovePad }));

function PayPassword({ close }: { close: Close<string> }) {
  const [typed, setTyped] = useState('');
  const [box, setBox] = useState<HTMLElement | null>(null);
  const type = (text: string) => setTyped(text.replace(/\D/g, '').slice(0, length));
  const confirm = () => (typed.length === length ? close(typed) : toast('请输入6位支付密码'));
  const frame = box?.closest('[data-item]');
  return (
    <form
      ref={setBox}
      className={css.dialog}
      aria-owns="pay-password-pad"
      // The field keeps the focus, whatever is tapped here or on the pad.
      onMouseDown={(event) => event.preventDefault()}
      onSubmit={(event) => {
        event.preventDefault();
        confirm();
      }}
    >
      <h2>请输入支付密码</h2>
      <label className={css.cells}>
        {/* `inputMode="none"` keeps the phone's own keyboard closed, which may learn what is typed. */}
        <input
          type="password"
          inputMode="none"
          // For a field with the focus, iPhones lay a bar of their own over the pad's last row.
          disabled={systemName() === 'iOS'}
          autoComplete="off"
          // biome-ignore lint/a11y/noAutofocus: the dialog asks for nothing else
          autoFocus
          aria-label="请输入6位支付密码"
          value={typed}
          onChange={(event) => type(event.target.value)}
        />
        {Array.from({ length }, (_, i) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the cells are all alike
          <i key={i} data-is={i < typed.length ? 'filled' : i === typed.length ? 'next' : undefined} />
        ))}
      </label>
      <footer>
        <button type="button" className="btn quiet" onClick={() => close()}>
          取消
        </button>
        <button type="submit" className="btn">
          确定
        </button>
      </footer>
      {frame &&
        createPortal(
          <div id="pay-password-pad" className={css.pad}>
            {keys.map((key) =>
              key ? (
                // Looks the same while it is pressed: fraudsters have residents share their screen, and would read along.
                <button key={key} type="button" className="num" onClick={() => type(typed + key)}>
                  {key}
                </button>
              ) : (
                <i key="gap" />
              ),
            )}
            <button
              type="button"
              className={css.delete}
              aria-label="删除"
              onClick={() => type(typed.slice(0, -1))}
            >
              <Icon svg={backspace} size={24} />
            </button>
          </div>,
          frame,
        )}
    </form>
  );
}
