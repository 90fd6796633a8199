import { useState } from 'react';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { EmptyState, ErrorState, LoadingState } from '@/app/core/widgets/states';
import { toast } from '@/app/core/widgets/toast';
import css from '../kit_view.module.css';

export const title = '消息与状态';

export default function Messages() {
  const [count, setCount] = useState(1);
  const tell = () => {
    msgSnackbar(`第 ${count} 条：您已在新的会话中`);
    setCount(count + 1);
  };
  const ask = async () => {
    const sure = await askConfirm({
      message: '删除后无法恢复，确定删除这条发布吗？',
      confirmText: '删除',
      danger: true,
    });
    toast(sure ? '已删除' : '没有删除');
  };
  return (
    <div className={css.stack}>
      <div className={css.flow}>
        <button type="button" className="btn low" onClick={tell}>
          顶部提示
        </button>
        <button type="button" className="btn low quiet" onClick={() => toast('已复制')}>
          轻提示
        </button>
        <button type="button" className="btn low line" onClick={ask}>
          确认框
        </button>
      </div>
      <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 12 }}>
        <div className="panel">
          <EmptyState text="暂无消息" />
        </div>
        <div className="panel">
          <ErrorState title="健康数据加载失败" onRetry={() => toast('重试')} />
        </div>
      </div>
      <div className="panel">
        <LoadingState rows={1} />
      </div>
      <LoadingState shape="cards" rows={1} />
    </div>
  );
}
