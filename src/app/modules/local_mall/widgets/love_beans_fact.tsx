import { observer } from 'mobx-react-lite';
import { yuanText } from '@/app/core/payment/money';
import { Fact } from '@/app/core/widgets/goods/block';
import { Switch } from '@/app/core/widgets/switch';
import type { LoveBeans } from '../controllers/love_beans';

/** Whether the resident's points pay a part. */
export const LoveBeansFact = observer(function LoveBeansFact({ beans }: { beans: LoveBeans }) {
  const { note, used, most, isChecked, turn } = beans;
  return (
    <Fact label="原晶抵扣" note={note} value={used > 0 ? `-¥${yuanText(used)}` : ''} isOff>
      <Switch label="原晶抵扣" checked={isChecked} onChange={most > 0 ? turn : undefined} />
    </Fact>
  );
});
