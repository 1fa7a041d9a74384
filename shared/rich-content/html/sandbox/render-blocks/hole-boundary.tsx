import { Component, type ErrorInfo, type ReactNode } from 'react'
import { NotDrawn, type TellState } from './hole-outcome'

const BLOCK_FAILED_SENTENCE = 'This block hit an error and could not be shown.'

interface HoleBoundaryProps {
  onState: TellState
  onError(error: unknown, componentStack: string | undefined): void
  children: ReactNode
}

/** A block that throws costs its own hole, and neither the frame nor the holes beside it. */
export class HoleBoundary extends Component<HoleBoundaryProps, { readonly failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    this.props.onError(error, componentStack ?? undefined)
  }

  override render(): ReactNode {
    return this.state.failed ? (
      <NotDrawn kind="failed" onState={this.props.onState} sentence={BLOCK_FAILED_SENTENCE} />
    ) : (
      this.props.children
    )
  }
}
