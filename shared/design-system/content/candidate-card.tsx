/*
 * Draws one candidate as an article: identity and link on top, the decision control below, then a
 * badge if skipped. The answer is held by the caller, so `value` and `skipped` come in and changes
 * go out through the props handed to the control. Props that aren't the card's own are split by
 * name, data attributes going to the article and the others to the control.
 */
import type { DataAttributes, Word } from '@quendal/design-system/attributes'
import { Badge } from '@quendal/design-system/badge'
import { type Candidate, CandidateIdentity, CandidateLink, candidateLabel } from '@quendal/design-system/candidates'
import { cn } from '@quendal/design-system/cn'
import {
  type DecisionAnswer,
  DecisionControl,
  type DecisionControlProps,
} from '@quendal/design-system/decision-control'
import type { PeekRecord } from '@quendal/design-system/peek/record/record'
import type { ReactNode, Ref } from 'react'

export interface CandidateCardProps extends Omit<DecisionControlProps, 'size' | 'ref'>, DataAttributes {
  candidate: Candidate
  peek?: PeekRecord | null
  size?: Word<'card' | 'stage'>
  value: DecisionAnswer
  children?: ReactNode
  ref?: Ref<HTMLElement>
}

/** Asks whether this candidate is the one meant. */
export function CandidateCard(props: CandidateCardProps) {
  const { candidate, peek, size, value, className, id, children, ref, ...rest } = props
  // The `aria-label` is taken as the question, not as the article's name: for Ada the control is
  // called "Is this the one? Ada" and the article just "Ada".
  const { skipped, skippedLabel = 'Skipped for now', 'aria-label': question = 'Is this the one?', ...others } = rest
  const label = candidateLabel(candidate)
  // A yes or no outweighs `skipped`. Any other answer gives way to it: 'other' with a skip is told
  // as 'skipped', and the control gets null.
  const isSkipped = Boolean(skipped) && value !== 'yes' && value !== 'no'
  const isStage = size === 'stage'
  const isData = ([name]: [string, unknown]) => name.startsWith('data-')
  // The article spreads the data entries ahead of its own, so a caller's `data-answer` can't
  // replace the one worked out here.
  const entries = Object.entries(others)
  const control = Object.fromEntries(entries.filter((entry) => !isData(entry)))
  return (
    <article
      ref={ref}
      id={id}
      {...Object.fromEntries(entries.filter(isData))}
      data-candidate-card=""
      data-candidate={candidate.id}
      data-answer={isSkipped ? 'skipped' : (value ?? 'open')}
      aria-label={label}
      className={cn(
        'flex min-w-0 flex-col rounded-group border bg-card p-3',
        isStage ? 'gap-4' : 'gap-2.5',
        value === 'yes' && 'border-primary ring-1 ring-primary',
        value === 'no' && 'border-dashed bg-muted',
        className,
      )}
    >
      <div className="flex min-w-0 flex-wrap items-start gap-2">
        <div className="min-w-0 flex-[1_1_10rem]">
          <CandidateIdentity
            candidate={candidate}
            peek={peek}
            size={isStage ? 'stage' : 'row'}
            struck={value === 'no'}
          />
        </div>
        <CandidateLink candidate={candidate} />
      </div>
      <DecisionControl
        {...control}
        skipped={skipped}
        skippedLabel={skippedLabel}
        value={isSkipped ? null : value}
        size={isStage ? 'stage' : 'row'}
        aria-label={`${question} ${label}`}
      />
      {isSkipped && (
        <Badge variant="neutral" data-candidate-skipped="" className="self-start">
          {skippedLabel}
        </Badge>
      )}
      {children}
    </article>
  )
}
