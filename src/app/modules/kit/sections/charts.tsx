import type { MouseEvent } from 'react';
import { askBelow } from '@/app/core/widgets/choice_menu';
import { LineChart } from '@/app/core/widgets/line_chart';
import { PlaceButton } from '@/app/core/widgets/place_button';
import { showPopupMenu } from '@/app/core/widgets/popup_menu';
import { toast } from '@/app/core/widgets/toast';
import scan from '@/assets/images/health_quick_menu_scan.svg?raw';
import css from '../kit_view.module.css';

export const title = '折线图与标签页顶栏';

const points = [
  [131, 84],
  [142, 91],
  [undefined, 88],
  [126, 79],
  [118, 76],
].map((values, i) => ({ label: `05/1${i}`, values }));

const menu = ['扫一扫', '添加'].map((label) => ({ icon: scan, label, open: () => toast(label) }));

const words = ['全部', '待处理', '已处理'].map((label) => ({ value: label, label }));
const choose = async ({ currentTarget }: MouseEvent) => {
  const chosen = await askBelow(currentTarget, { options: words, chosen: '全部' });
  if (chosen) toast(chosen);
};

export default () => (
  <div className={css.stack}>
    <div className="card" style={{ padding: 12 }}>
      <LineChart
        lines={['收缩压', '舒张压']}
        points={points}
        figure={String}
        words={(point) => `${points[point]?.label} ${points[point]?.values.join('/')}`}
        bubble={(point) => <b>{points[point]?.values.map((value) => value ?? '--').join('/')}</b>}
      />
    </div>
    <div style={{ display: 'flex', justifyContent: 'space-between' }}>
      <PlaceButton />
      <button type="button" className="btn mini soft" onClick={() => showPopupMenu(menu)}>
        右上角菜单
      </button>
      <button type="button" className="btn mini soft" onClick={choose}>
        按钮下选择
      </button>
    </div>
  </div>
);
