/*
 * Catches what a view throws while it is drawn and shows a short message in its place, so that the
 * rest of the viewer goes on working.
 */
import { toPlainJobError } from '@quendal/kit/job-errors'
import { summarizeError } from '@quendal/kit/net-errors'
import { Component, type ReactNode } from 'react'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { JsonErrorMenuSlot } from '../viewer/slots'

/** A view that fails costs its own place alone. */
export class ViewFailureBoundary extends Component<{ children: ReactNode }, { message?: string }> {
  override state: { message?: string } = {}

  static getDerivedStateFromError = (error: unknown) => ({ message: summarizeError(error) })

  override render(): ReactNode {
    const { message } = this.state
    // Undefined means that nothing has failed, so even an empty message counts as a failure.
    // Nothing here clears it: the children return when the boundary is mounted anew.
    if (message === undefined) return this.props.children
    return (
      <div className={`flex items-center gap-2 px-3 py-2 text-destructive-ink ${JSON_MONO_CLASS}`}>
        {`This view failed: ${toPlainJobError(message).text}`}
        <JsonErrorMenuSlot error={message} />
      </div>
    )
  }
}
