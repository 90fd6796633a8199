import { useState } from 'react';
import { BuildInput } from '@/app/core/widgets/element/build_input';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { InputLine } from '@/app/core/widgets/element/input_line';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { askOption } from '@/app/core/widgets/option_sheet';
import { Stars } from '@/app/core/widgets/stars';
import { Switch } from '@/app/core/widgets/switch';
import { toast } from '@/app/core/widgets/toast';
import css from '../kit_view.module.css';

export const title = '表单';

export default function Forms() {
  const [form] = useState(() => ({
    name: new TextController(),
    phone: new TextController('138001380'),
    code: new TextController(),
    price: new TextController('1280'),
    floors: new TextController('6'),
    remark: new TextController(),
  }));
  const [condition, setCondition] = useState('');
  const [isOpen, setOpen] = useState(true);
  const [stars, setStars] = useState(4);
  const choose = async () => {
    const question = { title: '成色', options: 'secondhand_condition', chosen: condition };
    setCondition((await askOption(question)) ?? condition);
  };
  const missing = condition ? '' : '请选择成色';
  const wrong = '请输入正确的手机号';
  return (
    <div className={css.stack}>
      <div className="card" style={{ padding: '0 14px' }}>
        <FormRow label="姓名" required controller={form.name} maxLength={5} />
        <FormRow label="手机号" required controller={form.phone} keyboardType="tel" error={wrong} />
        <FormRow label="验证码" controller={form.code} keyboardType="numeric" maxLength={6}>
          <button type="button" className="btn mini soft" onClick={() => toast('已发送')}>
            获取验证码
          </button>
        </FormRow>
        <FormRow label="成色" required value={condition} onTap={choose} error={missing} />
        <FormRow
          label="所在位置"
          value="杭州市拱墅区运河东路88号北岸购物中心写字楼B座17层前台"
          onTap={() => toast('位置')}
        />
        <FormRow label="公开">
          <Switch label="公开" checked={isOpen} onChange={setOpen} />
        </FormRow>
        <FormRow label="满意度">
          <Stars value={stars} size={26} onChange={setStars} />
        </FormRow>
        <FormRow label="备注" controller={form.remark} lines={3} maxLength={200} />
      </div>
      <div className={`card ${css.stack}`} style={{ padding: 12 }}>
        <InputLine controller={form.name} label="联系人" required />
        <InputLine controller={form.phone} label="电话" keyboardType="tel" error={wrong} />
        <InputLine
          controller={form.price}
          label="价格"
          keyboardType="decimal"
          filledTextColor="var(--orange-ink)"
        />
        <FormRow boxed label="成色" required value={condition} onTap={choose} error={missing} />
        <FormRow boxed label="楼层">
          <BuildInput controller={form.floors} beforeUnit="共" unit="楼层" />
        </FormRow>
      </div>
    </div>
  );
}
