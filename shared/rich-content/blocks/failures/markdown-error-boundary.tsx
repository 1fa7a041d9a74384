import { isChunkLoadError, reportChunkLoadError } from '@quendal/kit/chunk-loading'
import { summarizeError } from '@quendal/kit/net-errors'
import { fieldOf } from '@quendal/kit/unknown-value'
import { captureRichContentError } from '@quendal/rich-content/diagnostics/report'
import { Component, type ErrorInfo, type ReactNode } from 'react'

interface MarkdownErrorBoundaryProps {
  fallback: ReactNode | ((error: unknown, retry: () => void) => ReactNode)
  /** A new value draws the children again. */
  resetKey?: unknown
  /** What reports call this place. */
  boundary?: string
  onError?(error: unknown, details: ErrorInfo): void
  children?: ReactNode
}

interface State {
  /** In a record of its own, since null can be thrown too. */
  readonly caught?: { readonly error: unknown }
  readonly resetKey: unknown
}

function report(error: unknown, boundary: string, { componentStack }: ErrorInfo): void {
  if (isChunkLoadError(error)) {
    reportChunkLoadError(error)
    return
  }
  const message = summarizeError(error, 'A part of the content could not be drawn')
  const [name, stack] = [fieldOf(error, 'name'), fieldOf(error, 'stack')]
  captureRichContentError({
    source: 'react-render',
    relation: boundary,
    message,
    name,
    stack,
    callSite: componentStack,
    raw: { boundary, componentStack, name, message, stack },
  })
}

/** Keeps a piece of content that throws from taking the content around it along. */
export class MarkdownErrorBoundary extends Component<MarkdownErrorBoundaryProps, State> {
  override state: State = { resetKey: this.props.resetKey }
  #isReported = false

  static getDerivedStateFromError(error: unknown): Partial<State> {
    return { caught: { error } }
  }

  static getDerivedStateFromProps({ resetKey }: MarkdownErrorBoundaryProps, state: State): State | null {
    return Object.is(resetKey, state.resetKey) ? null : { caught: undefined, resetKey }
  }

  override componentDidCatch(error: unknown, details: ErrorInfo): void {
    const { boundary = 'MarkdownErrorBoundary', onError } = this.props
    if (!this.#isReported) {
      this.#isReported = true
      console.error('[MarkdownStream] Error caught by boundary:', error, details)
      try {
        report(error, boundary, details)
      } catch {
        // The console has the error already, and what stands in its place is drawn in any case.
      }
    }
    onError?.(error, details)
  }

  readonly #retry = (): void => this.setState({ caught: undefined })

  override render(): ReactNode {
    const { caught } = this.state
    const { fallback, children } = this.props
    if (!caught) return children
    return typeof fallback === 'function' ? fallback(caught.error, this.#retry) : fallback
  }
}
