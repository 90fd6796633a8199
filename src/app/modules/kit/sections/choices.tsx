import { useState } from 'react';
import { Failure } from '@/app/core/utils/failure';
import { Chips } from '@/app/core/widgets/chips';
import { askOption, askOptions } from '@/app/core/widgets/option_sheet';
import { askPrice } from '@/app/core/widgets/price_sheet';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { Slider } from '@/app/core/widgets/slider';
import { SwipedPages } from '@/app/core/widgets/swiped_pages';
import { Switch } from '@/app/core/widgets/switch';
import { Tabs } from '@/app/core/widgets/tabs';
import { askText } from '@/app/core/widgets/text_dialog';
import { wait } from '@/platform/clock';
import css from '../kit_view.module.css';

export const title = '词签、开关与提问';

const states = ['全部', '待付款', '待使用', '待评价', '退款/售后', '已完成', '已取消'];
const halves = ['待处理', '已处理'];
const orders = [
  { value: 0, label: '综合排序' },
  { value: 2, label: '距离优先', note: '离您最近的在最前面' },
  { value: 1, label: '销量优先' },
];

async function save(text: string) {
  await wait(800);
  if (text.includes('广告')) throw new Failure('温馨提示:昵称含有不当内容');
}

export default function Choices() {
  const [tab, setTab] = useState(0);
  const [half, setHalf] = useState(0);
  const [span, setSpan] = useState(1);
  const [day, setDay] = useState(0);
  const [isShown, setShown] = useState(true);
  const [sex, setSex] = useState('0');
  const [order, setOrder] = useState(0);
  const [conditions, setConditions] = useState<string[]>([]);
  const [name, setName] = useState('林小满');
  const [volume, setVolume] = useState(60);
  const ask = {
    性别: async () =>
      setSex((await askOption({ title: '性别', options: 'sys_user_sex', chosen: sex })) ?? sex),
    排序: async () =>
      setOrder((await askOption({ title: '请选择排序类型', options: orders, chosen: order })) ?? order),
    成色: async () => {
      const question = { title: '成色', options: 'secondhand_condition', chosen: conditions };
      setConditions((await askOptions(question)) ?? conditions);
    },
    昵称: async () =>
      setName((await askText({ title: '修改昵称', text: name, maxLength: 12, save })) ?? name),
    定价: () => askPrice({ title: '定价', before: 25 }),
    理由: () =>
      askText({ title: '拒绝理由', hint: '告诉对方为什么', maxLength: 100, lines: 4, optional: true }),
  };
  return (
    <div className={css.stack}>
      <div className="card" style={{ display: 'flex', flexDirection: 'column', height: 220 }}>
        <Tabs words={states} badges={[0, 3]} chosen={tab} onChoose={setTab}>
          {(shown) => (
            <ScrollView className="grow">
              {Array.from({ length: 20 }, (_, i) => `${states[shown]} ${i + 1}`).map((text) => (
                <p key={text} className="row">
                  {text}
                </p>
              ))}
            </ScrollView>
          )}
        </Tabs>
      </div>
      <Tabs look="segments" words={['日', '周', '月', '年']} chosen={span} onChoose={setSpan} />
      <div
        className="card"
        style={{ display: 'flex', flexDirection: 'column', height: 110, overflow: 'hidden' }}
      >
        <Tabs look="halves" words={halves} chosen={half} onChoose={setHalf} pages={SwipedPages}>
          {(shown) => <p className="row">{halves[shown]}，也可以左右滑动</p>}
        </Tabs>
      </div>
      <Chips
        words={['周一', '周二', '周三', '周四', '周五', '周六', '周日']}
        chosen={day}
        onChoose={setDay}
      />
      <Slider name="音量" value={volume} onChange={setVolume} />
      <div className={css.flow}>
        <Switch label="展示位置" checked={isShown} onChange={setShown} />
        <Switch label="允许下载" checked={!isShown} />
        {Object.entries(ask).map(([what, run]) => (
          <button key={what} type="button" className="btn low" onClick={run}>
            {what}
          </button>
        ))}
      </div>
      <output aria-label="回答">
        {name} {sex} {order} {conditions.join()}
      </output>
    </div>
  );
}
