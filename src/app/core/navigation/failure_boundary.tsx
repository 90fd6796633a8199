import { Component, type ReactNode } from 'react';
import { ErrorState } from '@/app/core/widgets/states';

interface Props {
  children: ReactNode;
  /** Closes the view that failed, whose own back button is gone as well. */
  onLeave?: () => void;
}

/** Shows an error with a retry button when a view fails to render. Without it, React would unmount the whole app. */
export class FailureBoundary extends Component<Props> {
  static getDerivedStateFromError = () => ({ failed: true });

  override state = { failed: false };

  override render() {
    if (!this.state.failed) return this.props.children;
    return (
      <ErrorState
        title="页面出错了"
        reason="请重试，或稍后再来看看"
        onRetry={() => this.setState({ failed: false })}
        onLeave={this.props.onLeave}
      />
    );
  }
}
