import { Button } from '@quendal/design-system/button'
import { Component, type ReactNode } from 'react'
import { type AppletChannel, type AppletError, toAppletError } from '../../contract'

interface AppletPartBoundaryProps {
  readonly channel: AppletChannel
  /** Names the part in reports. */
  readonly where: string
  /** A new value draws the part again. */
  readonly resetKey?: unknown
  readonly children?: ReactNode
}

interface State {
  readonly error?: AppletError
  readonly resetKey: unknown
}

/** Keeps a part of an applet that throws while it draws from taking the others with it. */
export class AppletPartBoundary extends Component<AppletPartBoundaryProps, State> {
  override state: State = { resetKey: this.props.resetKey }

  static getDerivedStateFromError(thrown: unknown): Partial<State> {
    return { error: toAppletError(thrown, 'render_failed') }
  }

  static getDerivedStateFromProps({ resetKey }: AppletPartBoundaryProps, state: State): State | null {
    return Object.is(resetKey, state.resetKey) ? null : { error: undefined, resetKey }
  }

  override componentDidCatch(thrown: unknown): void {
    const { channel, where } = this.props
    channel.reportError({ ...toAppletError(thrown, 'render_failed'), where })
  }

  override render(): ReactNode {
    const { error } = this.state
    if (!error) return this.props.children
    return (
      <div
        role="alert"
        data-applet-stand-in="render-error"
        className="flex min-w-0 max-w-full items-center gap-2 p-2 text-muted-foreground text-sm"
      >
        <span className="truncate" title={error.message}>
          This part stopped: {error.message}
        </span>
        <Button
          type="button"
          size="sm"
          variant="outline"
          className="shrink-0"
          onClick={() => this.setState({ error: undefined })}
        >
          Try again
        </Button>
      </div>
    )
  }
}
