import { useState } from 'react';
import { SmsCode } from '@/app/core/utils/sms_code';
import { SmsCodeButton } from '@/app/core/widgets/button/sms_code_button';
import { BuildInput } from '@/app/core/widgets/element/build_input';
import { Counter } from '@/app/core/widgets/element/counter';
import { InputItem } from '@/app/core/widgets/element/input_item';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { SimpleText } from '@/app/core/widgets/element/simple_text';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { SearchBar } from '@/app/core/widgets/search/search_bar';
import { SearchedWords } from '@/app/core/widgets/search/searched_words';
import { toast } from '@/app/core/widgets/toast';
import phone from '@/assets/images/phone_icon.svg?raw';
import css from '../kit_view.module.css';

export const title = '输入';

export default function Inputs() {
  const [form] = useState(() => ({
    phone: new TextController(),
    floors: new TextController('6'),
    search: new TextController(),
    remark: new TextController(),
    code: new SmsCode(new TextController(), async () => toast('发送成功')),
  }));
  return (
    <div className={css.stack}>
      <SearchLine
        controller={form.search}
        hintText="请搜索关键字"
        look="gray"
        onSearch={() => toast(`搜索：${form.search.text}`)}
      />
      <SearchLine controller={form.search} hintText="请搜索商品" onSearch={() => toast('搜索')} />
      <InputItem controller={form.phone} maxLength={11} size="big" hasRoundEnds iconFront={phone} />
      <InputItem controller={form.phone} maxLength={11} />
      <SmsCodeButton code={form.code} />
      <div className={css.flow}>
        <BuildInput controller={form.floors} beforeUnit="共" unit="楼层" />
        <Counter onChanged={(count) => toast(`${count} 件`)} />
      </div>
      <div className="card" style={{ padding: 12 }}>
        <SimpleText controller={form.remark} hintText="请备注特殊需求，给商家捎句话～" />
      </div>
      <SearchBar controller={form.search} hint="请搜索关键词" onSearch={(text) => toast(`搜索：${text}`)} />
      <SearchedWords
        title="搜索记录"
        words={['枇杷', '修空调']}
        onTap={toast}
        onForget={() => toast('清除记录')}
      />
    </div>
  );
}
