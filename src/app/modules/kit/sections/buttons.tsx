import { useState } from 'react';
import { BottomBtn, BottomBtns } from '@/app/core/widgets/button/bottom_btn';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { ReleaseWidget } from '@/app/core/widgets/button/release_widget';
import { PrimaryTag } from '@/app/core/widgets/element/primary_tag';
import { toast } from '@/app/core/widgets/toast';
import { wait } from '@/platform/clock';
import css from '../kit_view.module.css';

export const title = '按钮与标签';

const tap = () => toast('点到了');

export default function Buttons() {
  const [tags, setTags] = useState(['园艺', '太极', '做饭']);
  const [loading, setLoading] = useState(false);
  const submit = async () => {
    setLoading(true);
    await wait(2000);
    setLoading(false);
  };
  return (
    <div className={css.stack}>
      <PrimaryBtn size="big" text="确认" onTap={tap} />
      <div style={{ display: 'flex', gap: 10 }}>
        <PrimaryBtn size="middle" text="去检测" onTap={tap} />
        <PrimaryBtn size="middle" text="+ 关注" look="line" onTap={tap} />
        <PrimaryBtn size="middle" text="Hi" look="soft" onTap={tap} />
        <PrimaryBtn size="middle" text="取消" look="quiet" onTap={tap} />
      </div>
      <div style={{ display: 'flex', gap: 10 }}>
        <PrimaryBtn size="low" text="立即购买" look="buy" onTap={tap} />
        <PrimaryBtn size="low" text="立即购买" look="buy soft" onTap={tap} />
        <PrimaryBtn size="low" text="立即购买" look="buy line" onTap={tap} />
      </div>
      <div style={{ display: 'flex', gap: 10 }}>
        <PrimaryBtn text="登录" />
        <PrimaryBtn text="删除" look="quiet line" onTap={tap} />
        <PrimaryBtn text="提交中" loading onTap={tap} />
      </div>
      <BottomBtn text="提交" loading={loading} onTap={submit} />
      <BottomBtns>
        <PrimaryBtn size="big" text="再想想" look="quiet" onTap={tap} />
        <PrimaryBtn size="big" text="去下单" onTap={tap} />
      </BottomBtns>
      <div className={css.flow}>
        {tags.map((tag) => (
          <PrimaryTag key={tag} text={tag} onDelete={() => setTags(tags.filter((other) => other !== tag))} />
        ))}
        <span className="tag">进行中</span>
        <span className="tag warm">团购</span>
        <span className="tag grey">已结束</span>
        <span className="badge">3</span>
        <span className="badge">99+</span>
        <ReleaseWidget />
      </div>
    </div>
  );
}
