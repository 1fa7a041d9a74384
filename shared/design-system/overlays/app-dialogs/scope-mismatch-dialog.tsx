import { Button } from '@quendal/design-system/button'
import { DialogFooter } from '@quendal/design-system/dialog'
import { type ReactNode, useEffect } from 'react'
import { STAND_IN_UNCONFIGURED, warnStandInOnce } from '../../base/host-fallback'
import { DialogFrame, LONG_ANSWERS_CLASS } from './dialog-frame'

export interface ScopeItem {
  readonly id: string
  readonly typeLabel: string
  readonly name: string
}

export interface ScopeMismatchDialogProps {
  open: boolean
  /** The records selected on the page. */
  current: readonly ScopeItem[]
  /** The records that the chat runs under. */
  chat: readonly ScopeItem[]
  onChoose(choice: 'cancel' | 'keep' | 'combine' | 'update'): void
  renderScope?(item: ScopeItem): ReactNode
}

const plainName = ({ name }: ScopeItem) => (
  <span data-scope-mismatch-host={STAND_IN_UNCONFIGURED} title={name} className="truncate">
    {name}
  </span>
)

function ScopeList({
  heading,
  items,
  render,
}: {
  heading: string
  items: readonly ScopeItem[]
  render(item: ScopeItem): ReactNode
}) {
  return (
    <div className="min-w-0 rounded-lg bg-fill-secondary p-3">
      <h3 className="mb-1.5 font-semibold text-caption text-muted-foreground uppercase tracking-wider">{heading}</h3>
      {items.length === 0 ? (
        <p className="text-muted-foreground">None</p>
      ) : (
        <ul aria-label={heading} className="space-y-1">
          {items.map((item) => (
            <li key={item.id} className="flex min-w-0 items-center gap-1.5">
              <span className="max-w-1/2 shrink-0 truncate text-muted-foreground">{item.typeLabel}:</span>
              {render(item)}
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}

/** Asks which records a chat should run under, when the page's selection is not the chat's. */
export function ScopeMismatchDialog({
  open,
  current,
  chat,
  onChoose,
  renderScope = plainName,
}: ScopeMismatchDialogProps) {
  const drawsPlain = open && renderScope === plainName
  useEffect(() => {
    if (!drawsPlain) return
    warnStandInOnce(
      'scope-mismatch-render',
      'ScopeMismatchDialog drew each record as its plain name (no icon, no link, no type color): the host did not pass renderScope.',
    )
  }, [drawsPlain])

  return (
    <DialogFrame
      size="md"
      open={open}
      onCloseRequest={() => onChoose('cancel')}
      title="Context mismatch"
      description="Choose which context this chat should run under. Dismissing cancels the send — your message stays in the composer."
    >
      <div className="grid gap-2 sm:grid-cols-2">
        <ScopeList heading="Current selection" items={current} render={renderScope} />
        <ScopeList heading="This chat's context" items={chat} render={renderScope} />
      </div>
      <DialogFooter className={LONG_ANSWERS_CLASS}>
        <Button type="button" variant="outline" onClick={() => onChoose('keep')}>
          Keep chat's context
        </Button>
        <Button type="button" variant="outline" onClick={() => onChoose('combine')}>
          Combine both
        </Button>
        <Button type="button" variant="primary" onClick={() => onChoose('update')}>
          Use current selection
        </Button>
      </DialogFooter>
    </DialogFrame>
  )
}
