/*
 * Lists candidates with a button to pick each, and ends with "None of these" and a way to see
 * more. The answer belongs to the caller: pickedId and `none` come in, while onPick and onNone
 * only report presses. The one thing remembered here is whether the list has been unfolded. With
 * onMore the caller is asked for further candidates; without it, a list cut at its limit can be
 * unfolded in place.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { EmptyState } from '@quendal/design-system/empty-state'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import type { PeekRecord } from '@quendal/design-system/peek/record/record'
import { RowGroup } from '@quendal/design-system/settings'
import { CheckGlyph, EllipsisGlyph, SearchGlyph, XGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { type Candidate, candidateLabel } from './candidate'
import { CandidateIdentity } from './candidate-identity'
import { CandidateLink } from './candidate-link'

export interface CandidatePickListProps {
  title: string
  status?: string
  candidates: readonly Candidate[]
  pickedId: string | null
  /** "None of these" is the answer. */
  none?: boolean
  onPick(candidate: Candidate): unknown
  onNone(): unknown
  /** Looks for more candidates. */
  onMore?(): unknown
  /**
   * Disables the More button only; rows can still be picked.
   */
  busy?: boolean
  peekFor?(candidate: Candidate): PeekRecord | null
  /** How many show until the person asks for all. */
  limit?: number
  /** Stands in for an empty list. */
  empty?: ReactNode
  className?: string
}

/** Asks which of several findings is the one meant. */
export function CandidatePickList(props: CandidatePickListProps) {
  const { title, status, candidates, pickedId, none = false, onPick, onNone, onMore, busy, peekFor, limit = 12 } = props
  const [showsAll, setShowsAll] = useState(false)
  const list = useRef<HTMLDivElement>(null)
  // Cut anew on each render. Nothing sets showsAll back to false, so candidates that arrive after
  // unfolding show in full too.
  const shown = showsAll ? candidates : candidates.slice(0, limit)

  // Puts focus on the first row that was hidden: with a limit of 12, indexes 0 to 11 were visible
  // and 12 is the thirteenth row. This counts elements with `data-candidate`, so nothing else
  // inside the list may carry that exact attribute.
  function showAll() {
    // flushSync gets the remaining rows into the DOM before the query below runs. After a plain
    // state update it would still find the short list, and no row at that index.
    flushSync(() => setShowsAll(true))
    // The button has gone with the keyboard on it.
    focusInPlace(list.current?.querySelectorAll<HTMLElement>('[data-candidate]')[limit] ?? null)
  }
  // The status joins the visible title, as in "Who is it? · 20 found", but the accessible name
  // stays the bare title and doesn't change with it.
  return (
    <div ref={list} data-candidate-pick-list="" className={props.className}>
      <RowGroup title={status ? `${title} · ${status}` : title} aria-label={title}>
        {shown.length === 0 && (props.empty ?? <EmptyState icon={<SearchGlyph />} title="Nothing found yet" />)}
        {shown.map((candidate) => {
          const label = candidateLabel(candidate)
          const picked = candidate.id === pickedId
          // Before an answer no row is dimmed. A pick dims the others, and `none` dims every row,
          // even a picked one.
          const dimmed = none || (pickedId !== null && !picked)
          // The tabIndex of -1 lets showAll focus a row while keeping it out of the tab order.
          return (
            // biome-ignore lint/a11y/useSemanticElements: a fieldset is laid out in its own way.
            <div
              key={candidate.id}
              role="group"
              aria-label={label}
              tabIndex={-1}
              data-candidate={candidate.id}
              data-answer={picked ? 'yes' : 'open'}
              data-dimmed={flag(dimmed)}
              className={cn(
                'flex flex-wrap items-center gap-x-2 gap-y-1 rounded-lg p-2 outline-none data-dimmed:opacity-60',
                picked && 'bg-accent',
              )}
            >
              <div className="min-w-0 flex-[1_1_10rem]">
                <CandidateIdentity candidate={candidate} peek={peekFor?.(candidate)} />
              </div>
              <CandidateLink candidate={candidate} />
              <Button
                variant={picked ? 'primary' : 'outline'}
                pressed={picked}
                icon={<CheckGlyph />}
                aria-label={`This one: ${label}`}
                onClick={() => onPick(candidate)}
              >
                This one
              </Button>
            </div>
          )
        })}
        <div data-candidate-way-out="" className="flex flex-wrap gap-2 p-2">
          <Button wrap variant={none ? 'primary' : 'quiet'} pressed={none} icon={<XGlyph />} onClick={() => onNone()}>
            None of these
          </Button>
          {onMore ? (
            <Button variant="quiet" icon={<EllipsisGlyph />} disabled={busy} onClick={() => onMore()}>
              More
            </Button>
          ) : (
            shown.length < candidates.length && (
              <Button variant="quiet" icon={<EllipsisGlyph />} data-candidate-show-all="" onClick={showAll}>
                Show all {candidates.length}
              </Button>
            )
          )}
        </div>
      </RowGroup>
    </div>
  )
}
