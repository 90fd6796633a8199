import { Component, type ReactNode } from 'react';
import { ErrorState } from '@/app/core/widgets/states';

interface Props {
  children: ReactNode;
  /** Closes what can't be drawn: its own way back is gone as well. */
  onLeave?: () => void;
}

/** A view that can't be drawn leaves a way on in its place; without this, React would take down the whole app. */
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
