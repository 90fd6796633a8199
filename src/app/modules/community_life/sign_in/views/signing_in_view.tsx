import { useState } from 'react';
import { useEntry } from '@/app/core/navigation/use_controller';
import { digitsIn } from '@/app/core/utils/typed_text';
import { BottomBtn } from '@/app/core/widgets/button/bottom_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { toast } from '@/app/core/widgets/toast';
import css from './signing_in_view.module.css';

const length = 6;
const tips = [
  '1.签到码由6位数字组成，由活动管理员告知',
  '2.请务必在活动范围内进行签到，否则无法签到',
  '3.签到码请勿在公共场所，或其他网络聊天室公开传播',
];

export const SigningInView = () => {
  const entry = useEntry();
  const [code, setCode] = useState('');
  const type = (field: HTMLInputElement) => {
    const digits = digitsIn(field.value).slice(0, length);
    setCode(digits);
    if (digits.length === length) field.blur();
  };
  return (
    <div className="screen" style={{ background: 'var(--card)' }}>
      <CommonAppBar title="签到" />
      <div className={`grow ${css.page}`}>
        <h2>请输入签到编码</h2>
        <label className={`num ${css.cells}`}>
          <input
            inputMode="numeric"
            autoComplete="off"
            // biome-ignore lint/a11y/noAutofocus: the page asks for nothing else
            autoFocus
            aria-label="签到编码"
            value={code}
            onChange={({ currentTarget }) => type(currentTarget)}
            // The digits are invisible in the field, so a tap must not put the cursor between them.
            onClick={({ currentTarget }) => currentTarget.setSelectionRange(length, length)}
          />
          {Array.from({ length }, (_, i) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the cells are all alike
            <i key={i} data-next={i === code.length || undefined}>
              {code[i]}
            </i>
          ))}
        </label>
        <h3>温馨提示</h3>
        {tips.map((tip) => (
          <p key={tip}>{tip}</p>
        ))}
      </div>
      <BottomBtn
        text="活动已结束或暂未开始"
        onTap={() => (code.length === length ? entry.close() : toast('请输入正确的签到编码'))}
      />
    </div>
  );
};
