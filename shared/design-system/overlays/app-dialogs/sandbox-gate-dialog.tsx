import { Button } from '@quendal/design-system/button'
import { isGiven } from '@quendal/design-system/children'
import { DialogFooter } from '@quendal/design-system/dialog'
import { TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useEffect } from 'react'
import { STAND_IN_UNCONFIGURED, warnStandInOnce } from '../../base/host-fallback'
import { DialogFrame, LONG_ANSWERS_CLASS } from './dialog-frame'

export interface SandboxGateDialogProps {
  open: boolean
  onChoose(choice: 'cancel' | 'detach' | 'attach'): void
  /** The host's panel for managing sandboxes. */
  children?: ReactNode
}

/** Asks what to do with a message whose conversation cannot reach its sandbox. */
export function SandboxGateDialog({ open, onChoose, children }: SandboxGateDialogProps) {
  const hasPanel = isGiven(children)
  useEffect(() => {
    if (!open || hasPanel) return
    warnStandInOnce(
      'sandbox-gate-panel',
      "SandboxGateDialog opened without its sandbox management panel (children): people can only retry, send without a sandbox, or cancel. Pass the host's panel as children.",
    )
  }, [open, hasPanel])

  return (
    <DialogFrame
      size="md"
      open={open}
      onCloseRequest={() => onChoose('cancel')}
      title="Sandbox unavailable"
      icon={<TriangleAlertGlyph className="text-warning" />}
      description="This conversation is bound to a sandbox, but it can't be reached right now (it may be stopped, expired, or still starting). Nothing was sent. Attach or start a sandbox and retry, or send this message without a sandbox."
      data-sandbox-gate-panel={hasPanel ? undefined : STAND_IN_UNCONFIGURED}
    >
      {hasPanel && <div className="max-h-[50dvh] shrink-0 overflow-y-auto rounded-lg border">{children}</div>}
      <DialogFooter className={LONG_ANSWERS_CLASS}>
        <Button type="button" variant="ghost" className="sm:me-auto" onClick={() => onChoose('cancel')}>
          Cancel
        </Button>
        <Button type="button" variant="outline" onClick={() => onChoose('detach')}>
          Send without sandbox
        </Button>
        <Button type="button" variant="primary" onClick={() => onChoose('attach')}>
          Retry with sandbox
        </Button>
      </DialogFooter>
    </DialogFrame>
  )
}
