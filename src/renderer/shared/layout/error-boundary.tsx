import { Component, type ReactNode } from 'react'

type Props = {
  readonly children: ReactNode
  readonly fallback: (retry: () => void) => ReactNode
  /** Replaces the default log entry. */
  readonly onError?: (error: unknown) => void
}

/** Keeps a render error in one part of the page from unmounting the whole window. React requires a class for this. */
export class ErrorBoundary extends Component<Props, { readonly failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown) {
    if (this.props.onError) this.props.onError(error)
    else console.error('page.part_failed', error)
  }

  override render() {
    return this.state.failed ? this.props.fallback(() => this.setState({ failed: false })) : this.props.children
  }
}
