import { Component, type ReactNode } from 'react'

interface HostBoundaryProps {
  /** The host's part, as the console should name it. */
  what: string
  fallback?: ReactNode
  /** The host's component. When the host hands in another one, it is tried afresh. */
  part?: unknown
  children: ReactNode
}

interface HostBoundaryState {
  failed: boolean
  part: unknown
}

/** Around a component that the host handed in: when it throws, it harms only itself. */
export class HostBoundary extends Component<HostBoundaryProps, HostBoundaryState> {
  override state: HostBoundaryState = { failed: false, part: this.props.part }

  static getDerivedStateFromProps({ part }: HostBoundaryProps, state: HostBoundaryState) {
    return part === state.part ? null : { failed: false, part }
  }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown): void {
    console.error(`[design-system] the host's ${this.props.what} threw and is left out`, error)
  }

  override render(): ReactNode {
    return this.state.failed ? this.props.fallback : this.props.children
  }
}
