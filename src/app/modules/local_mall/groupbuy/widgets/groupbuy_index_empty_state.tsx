import { EmptyState } from '@/app/core/widgets/states';

interface Props {
  message: string;
  onRetry: () => void;
}

/** For an empty list, with a button to reload it. */
export const GroupbuyIndexEmptyState = ({ message, onRetry }: Props) => (
  <EmptyState text={message}>
    <button type="button" className="btn low quiet" onClick={onRetry}>
      重新加载
    </button>
  </EmptyState>
);
