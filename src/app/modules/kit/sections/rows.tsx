import { useState } from 'react';
import type { Int64 } from '@/app/core/utils/json_value';
import { AttrSection } from '@/app/core/widgets/element/attr_section';
import { ExpandablePanel } from '@/app/core/widgets/element/expandable_panel';
import { ArrowItem } from '@/app/core/widgets/list_row/arrow_item';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { RadioItem } from '@/app/core/widgets/list_row/radio_item';
import { Section } from '@/app/core/widgets/list_row/section';
import { toast } from '@/app/core/widgets/toast';
import { DictionaryModel } from '@/app/data/models/dictionary_model';
import css from '../kit_view.module.css';

export const title = '列表行与选项';

const conditions = ['全新', '几乎全新', '轻微使用痕迹', '明显使用痕迹'].map((dictLabel, dictCode) =>
  DictionaryModel.fromJson({ dictCode, dictLabel }),
);

export default function Rows() {
  const [scope, setScope] = useState<Int64>(1);
  const [condition, setCondition] = useState('全新');
  return (
    <div className={css.stack}>
      <Section title="商品信息">
        <ArrowItem label="价格" value="￥1,280.00" type="price" onTap={() => toast('价格')} />
        <ArrowItem label="所在位置" value="澄屿花园三期北门旁边的快递柜" onTap={() => toast('位置')} />
        <ArrowItem label="联系方式" onTap={() => toast('联系方式')} />
      </Section>
      <Section title="可见范围">
        <RadioItem label="公开" value={1} groupValue={scope} onChanged={setScope} />
        <RadioItem
          label="好友"
          description="互相关注的人"
          value={2}
          groupValue={scope}
          onChanged={setScope}
        />
      </Section>
      <div className={css.flow}>
        <RadioIcon selected />
        <RadioIcon selected type="buy" />
        <RadioIcon selected={false} showUnchecked />
      </div>
      <ExpandablePanel title="分类/品牌/成色/等">
        <AttrSection title="成色" options={conditions} value={condition} onSelect={setCondition} showOther />
      </ExpandablePanel>
      <output>成色：{condition}</output>
    </div>
  );
}
