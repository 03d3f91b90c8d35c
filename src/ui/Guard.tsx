import { Component, type ReactNode } from 'react';
import { UNEXPECTED } from '../core/failure';
import { EmptyState } from './EmptyState';

interface Props {
  children: ReactNode;
  /** What is drawn around the message, a header with its way back for example. */
  frame?: (message: ReactNode) => ReactNode;
}

/** Where its children can't be drawn, it says so and offers another try; everything around it lives on. */
export class Guard extends Component<Props, { broken: boolean }> {
  override state = { broken: false };

  static getDerivedStateFromError() {
    return { broken: true };
  }

  override render() {
    if (!this.state.broken) return this.props.children;
    const message = (
      <EmptyState
        icon="alert-circle-outline"
        text={UNEXPECTED.join('\n')}
        onRetry={() => this.setState({ broken: false })}
      />
    );
    return this.props.frame?.(message) ?? message;
  }
}
