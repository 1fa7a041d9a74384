/*
 * Draws the button that carries out a directive and, beside it, a line that tells how far it has
 * come or how it came out. The caller hands in the state and a press goes to `apply.run`, so
 * whether a run takes place is not decided here. What the host offers decides what can be drawn:
 * without `confirm` there is no button, and without `renderRecord` the touched records are left
 * out. A press yields no result of its own; the outcome arrives as the next `state`.
 */
import type { DecodedDirective } from '@quendal/content-ir/directives'
import { Button } from '@quendal/design-system/control-button'
import { Spinner } from '@quendal/design-system/spinner'
import { CircleCheckGlyph, PlayGlyph, RotateCcwGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { type DirectiveApply, targetIdsOf } from './apply'
import type { AppliedState, ApplyState } from './apply-state'
import { FailureWords } from './failure-words'
import { useDirectives } from './host'
import { HostPart } from './host-calls'
import { warmRecord } from './record-values'
import { useElapsedSeconds } from './use-directive-apply'

interface DirectiveApplyControlProps {
  directive: DecodedDirective
  nounLabel: string
  apply: DirectiveApply
  state: ApplyState
  /**
   * Sets `aria-disabled` on the button of an applied directive. The state stays `applied` while
   * the question before another run is open, so the state alone can't tell.
   */
  isAskedAgain: boolean
  /** The records hold what the directive would set. */
  changesNothing: boolean
  /** Whether the card still shows this directive. */
  isCurrent(): boolean
  /** The ids of the elements that say what the directive does, for whoever comes to the button by Tab. */
  describedBy: string
}

/**
 * Says nothing after a single run. With three runs, a create reads "3 copies" and any other
 * directive "Ran 3 times".
 */
function Copies({ directive, state }: { directive: DecodedDirective; state: AppliedState }) {
  const { renderRecord } = useDirectives()
  if (state.copies <= 1) return null
  const isCreate = directive.directiveClass === 'create'
  const tip = isCreate ? 'Links to the latest copy.' : 'Links to the latest run.'
  // The tip speaks of links, so it needs both a host that draws records and at least one record to
  // draw.
  const linksToRecords = renderRecord !== undefined && state.records.length > 0
  return (
    <span className="text-muted-foreground" data-apply-copies={state.copies} title={linksToRecords ? tip : undefined}>
      {isCreate ? `${state.copies} copies` : `Ran ${state.copies} times`}
    </span>
  )
}

type OutcomeProps = Pick<DirectiveApplyControlProps, 'directive' | 'nounLabel'> & { state: AppliedState }

/**
 * One failed item is enough to show the whole outcome as a failure: 2 applied and 1 failed gives a
 * total of 3 and, without a message, the raw text "1 failed". The records are drawn in either
 * case, since part of the directive may have gone through.
 */
function Outcome({ directive, nounLabel, state }: OutcomeProps) {
  const { renderRecord } = useDirectives()
  const { applied, failed, message, records } = state
  const { directiveClass, noun } = directive
  return (
    <>
      {failed > 0 ? (
        <span className="flex min-w-0 items-start gap-1.5 text-destructive-ink">
          <TriangleAlertGlyph className="mt-0.5 size-3.5 shrink-0" />
          <FailureWords
            raw={message ?? `${failed} failed`}
            said={message}
            failed={failed}
            total={applied + failed}
            {...{ directiveClass, noun, nounLabel }}
          />
        </span>
      ) : (
        <span className="flex min-w-0 items-start gap-1.5 text-primary-ink">
          <CircleCheckGlyph className="mt-0.5 size-3.5 shrink-0" />
          <span className="wrap-anywhere min-w-0">{message ?? `Applied ${applied}`}</span>
        </span>
      )}
      <Copies directive={directive} state={state} />
      {renderRecord &&
        records.map((record) => (
          <HostPart
            key={`${record.noun} ${record.id}`}
            name="renderRecord"
            draw={renderRecord}
            props={{
              ...record,
              fallback: nounLabel || 'Record',
              context: 'applied' as const,
              ...(directiveClass === 'delete' && { trashed: true }),
            }}
          />
        ))}
    </>
  )
}

/**
 * Leaves out what is zero: 1 item at 0 seconds reads "Applying 1 item…", 3 items at 12 seconds
 * "Applying 3 items… 12s", and no items at 0 seconds just "Applying…".
 */
function applyingLabel(count: number, seconds: number): string {
  const items = count > 0 ? ` ${count} ${count === 1 ? 'item' : 'items'}` : ''
  return `Applying${items}…${seconds > 0 ? ` ${seconds}s` : ''}`
}

/** Carries the directive out at a press, and tells how it came out. */
export function DirectiveApplyControl(props: DirectiveApplyControlProps) {
  const { directive, nounLabel, apply, state, isAskedAgain, changesNothing, isCurrent, describedBy } = props
  const host = useDirectives()
  const { status } = state
  // The hook has to be called ahead of the early return below, so that the order of hooks stays
  // the same in every render. The start time comes with the state, so cards that share a run count
  // from the same moment.
  const seconds = useElapsedSeconds(status === 'applying' ? state.startedAt : undefined)
  const isWaiting = status === 'checking' || status === 'finishing'
  // Without `confirm` nothing can be applied, yet a check under way and an applied outcome are
  // still worth telling. The other states would leave a host without `confirm` with an empty row.
  if (!directive.parsed.executes || (!host.confirm && !isWaiting && status !== 'applied')) return null

  const { directiveClass, noun, items } = directive
  const isIdle = changesNothing && status === 'idle'
  const isDelete = directiveClass === 'delete'
  // Muted wins over destructive: a delete that would change nothing doesn't warn.
  const tone = isIdle ? 'muted' : isDelete ? 'destructive' : 'default'
  // `again` is true just for a directive that applied without failures. Retry passes false, so it
  // is neither forced nor counted as a further copy. `apply.run` itself drops a press while the
  // directive runs or a question is open.
  const run = (again: boolean) => void apply.run({ nounLabel, again, isCurrent })

  // Hands the target records to `warmRecord` when the pointer or the focus reaches the button,
  // ahead of the press. For a create `targetIdsOf` is empty, so nothing is read.
  function warm(): void {
    const { readRecord } = host
    if (readRecord) for (const id of targetIdsOf(directive)) warmRecord(readRecord, { noun, id })
  }

  // One button throughout, so that the keyboard stays on it while the directive runs.
  const button =
    status === 'applied' ? (
      <Button
        key="act"
        icon={<RotateCcwGlyph />}
        aria-describedby={describedBy}
        data-apply-action={state.failed > 0 ? 'retry' : 'run-again'}
        aria-disabled={isAskedAgain || undefined}
        onClick={() => run(state.failed === 0)}
      >
        {state.failed > 0 ? 'Retry' : 'Run again'}
      </Button>
    ) : (
      <Button
        key="act"
        icon={<PlayGlyph />}
        aria-describedby={describedBy}
        tone={isDelete && !isIdle ? 'destructive' : undefined}
        ink={isIdle ? 'muted' : undefined}
        title={isIdle ? 'Applying it changes nothing.' : undefined}
        data-apply-tone={tone}
        busy={status === 'applying'}
        disabled={items.length === 0}
        aria-disabled={status === 'applying' || status === 'asking' || undefined}
        onPointerEnter={warm}
        onFocus={warm}
        onClick={() => run(false)}
      >
        {status === 'applying' ? applyingLabel(items.length, seconds) : 'Apply'}
      </Button>
    )

  // The status element stays in place while its content changes, because screen readers announce
  // changes inside a live region that already exists. The error stands outside it, as an alert of
  // its own.
  return (
    <div
      className="flex min-w-0 max-w-full flex-wrap items-center gap-x-2 gap-y-1.5 text-callout"
      data-apply-state={['applied', 'checking', 'finishing', 'error'].includes(status) ? status : undefined}
    >
      <div role="status" className="contents">
        {status === 'checking' && <Spinner size="compact" tone="muted" label="Checking whether this already ran" />}
        {status === 'finishing' && (
          <span className="flex items-center gap-1.5 text-muted-foreground">
            <Spinner size="compact" />
            Finishing…
          </span>
        )}
        {status === 'applied' && <Outcome {...{ directive, nounLabel, state }} />}
        {isIdle && (
          <span className="text-muted-foreground" data-apply-nothing="">
            Nothing to change
          </span>
        )}
      </div>
      {host.confirm && !isWaiting && button}
      {status === 'error' && (
        <span role="alert" className="flex min-w-0 items-start gap-1.5 text-destructive-ink">
          <TriangleAlertGlyph className="mt-0.5 size-3.5 shrink-0" />
          <FailureWords raw={state.message} said={state.message} {...{ directiveClass, noun, nounLabel }} />
        </span>
      )}
    </div>
  )
}
