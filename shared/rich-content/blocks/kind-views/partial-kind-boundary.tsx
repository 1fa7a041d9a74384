import { type ContentIrRenderHost, useContentIrRender } from '@quendal/content-ir/components'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { Component, type ErrorInfo, type ReactNode } from 'react'
import { markKindPartialUnsafe } from '../../kinds/content-ir/routes/binding'

interface PartialKindBoundaryProps {
  kind: string
  /** The value is whole. What throws now is a failure of the block. */
  final?: boolean
  fallback: ReactNode
  children?: ReactNode
}

interface BoundaryProps extends PartialKindBoundaryProps {
  reportError: ContentIrRenderHost['reportError']
}

interface State {
  readonly caught?: { readonly error: unknown }
  readonly isFinal: boolean
}

class Boundary extends Component<BoundaryProps, State> {
  override state: State = { isFinal: this.props.final === true }

  static getDerivedStateFromError(error: unknown): Partial<State> {
    return { caught: { error } }
  }

  static getDerivedStateFromProps({ final = false }: BoundaryProps, { isFinal }: State): State | null {
    // A view that threw on a part of the value is drawn again with the whole one.
    return final === isFinal ? null : { caught: undefined, isFinal: final }
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    const { kind, final, reportError } = this.props
    if (final) return
    markKindPartialUnsafe(kind)
    reportError({
      source: 'content-ir',
      relation: 'partial-kind',
      message: `kind "${kind}": its component threw on a provisional value — provisional rendering disabled for this kind for the session (falling back to its loading skeleton). Make the component null-safe on every field — it is handed partial values as they stream.`,
      name: textFieldOf(error, 'name'),
      stack: textFieldOf(error, 'stack'),
      raw: { kind, componentStack },
    })
  }

  override render(): ReactNode {
    const { caught } = this.state
    const { final, fallback, children } = this.props
    if (!caught) return children
    if (final) throw caught.error
    return fallback
  }
}

/** Around a component that is given what has arrived of a value so far, which many components can't draw. */
export function PartialKindBoundary(props: PartialKindBoundaryProps) {
  const { reportError } = useContentIrRender()
  return <Boundary {...props} reportError={reportError} />
}
