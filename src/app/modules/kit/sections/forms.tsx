import { useState } from 'react';
import { BuildInput } from '@/app/core/widgets/element/build_input';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { InputLine } from '@/app/core/widgets/element/input_line';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { askOption } from '@/app/core/widgets/option_sheet';
import { Stars } from '@/app/core/widgets/stars';
import { Switch } from '@/app/core/widgets/switch';
import css from '../kit_view.module.css';

export const title = '表单';

export default function Forms() {
  const [form] = useState(() => ({
    name: new TextController(),
    phone: new TextController('138001380'),
    price: new TextController('1280'),
    floors: new TextController('6'),
  }));
  const [condition, setCondition] = useState('');
  const [isOpen, setOpen] = useState(true);
  const [stars, setStars] = useState(4);
  const choose = async () => {
    const question = { title: '成色', options: 'secondhand_condition', chosen: condition };
    setCondition((await askOption(question)) ?? condition);
  };
  return (
    <div className={`card ${css.stack}`} style={{ padding: 12 }}>
      <InputLine controller={form.name} label="姓名" required maxLength={5} />
      <InputLine
        controller={form.phone}
        label="手机号"
        required
        keyboardType="tel"
        error="请输入正确的手机号"
      />
      <InputLine
        controller={form.price}
        label="价格"
        keyboardType="decimal"
        filledTextColor="var(--orange-ink)"
      />
      <FormRow label="成色" required value={condition} onTap={choose} error={condition ? '' : '请选择成色'} />
      <FormRow label="楼层">
        <BuildInput controller={form.floors} beforeUnit="共" unit="楼层" />
      </FormRow>
      <FormRow label="公开">
        <Switch label="公开" checked={isOpen} onChange={setOpen} />
      </FormRow>
      <FormRow label="满意度">
        <Stars value={stars} size={26} onChange={setStars} />
      </FormRow>
    </div>
  );
}
