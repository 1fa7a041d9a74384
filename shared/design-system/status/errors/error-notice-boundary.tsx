import { isChunkLoadFailure } from '@quendal/kit/chunk-loading'
import { FALLBACK_ERROR_SENTENCE, peopleErrorSentence } from '@quendal/kit/error-sentences'
import { Component, type ErrorInfo, type ReactNode } from 'react'
import { ErrorNotice } from './error-notice'
import { RetryButton } from './retry-button'

export interface ErrorNoticeBoundaryProps {
  /** What the children are, as a person would call it: "chart", "table". */
  what: string
  /** A new value draws the children again. */
  resetKey?: unknown
  onError?: (error: unknown, details: ErrorInfo) => void
  children?: ReactNode
}

interface State {
  /** In a record of its own, since null can be thrown too. */
  readonly caught?: { readonly error: unknown }
  readonly resetKey: unknown
}

function messageFor(error: unknown): string | undefined {
  if (isChunkLoadFailure(error)) return "Part of the app didn't load. Check your connection, then try again."
  if (peopleErrorSentence(error) === FALLBACK_ERROR_SENTENCE)
    return 'A fault in our code stopped it drawing. Try again.'
  return undefined
}

/** Puts an error notice in the place of a view that throws while it draws. */
export class ErrorNoticeBoundary extends Component<ErrorNoticeBoundaryProps, State> {
  override state: State = { resetKey: this.props.resetKey }

  static getDerivedStateFromError(error: unknown): Partial<State> {
    return { caught: { error } }
  }

  static getDerivedStateFromProps({ resetKey }: ErrorNoticeBoundaryProps, state: State): State | null {
    return Object.is(resetKey, state.resetKey) ? null : { caught: undefined, resetKey }
  }

  override componentDidCatch(error: unknown, details: ErrorInfo): void {
    try {
      this.props.onError?.(error, details)
    } catch (listenerError) {
      console.error(`[design-system] the onError of the ${this.props.what} threw`, listenerError)
    }
  }

  override render(): ReactNode {
    const { what, children } = this.props
    const { caught } = this.state
    if (!caught) return children
    return (
      <div data-surface-error={what}>
        <ErrorNotice
          size="compact"
          title={`This ${what} could not be displayed`}
          message={messageFor(caught.error)}
          error={caught.error}
          operation={`Draw the ${what}`}
          actions={<RetryButton onRetry={() => this.setState({ caught: undefined })} />}
        />
      </div>
    )
  }
}
