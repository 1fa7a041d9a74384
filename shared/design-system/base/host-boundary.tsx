import { Component, type ReactNode } from 'react'

interface HostBoundaryProps {
  /** The host's part, as the console should name it. */
  what: string
  fallback?: ReactNode
  children: ReactNode
}

/** Around a component that the host handed in: when it throws, it harms only itself. */
export class HostBoundary extends Component<HostBoundaryProps, { failed: boolean }> {
  override state = { failed: false }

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
