/*
 * Draws stages as an ordered list with marks, labels and separators. The states are worked out for
 * the whole list first; then stepsWindow decides which places appear as a stage and which fold
 * into a run, so numbers and states stay right in a folded row. The stacked layout wraps the same
 * list and adds a caption below it.
 */
import { flag, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { CheckIcon15 } from '@quendal/icons/icons-15'
import { type ComponentProps, Fragment, type ReactNode } from 'react'
import { stageCaption, stageStates } from './step-words'
import { stepsWindow } from './steps-window'

export interface Stage {
  /**
   * Also the React key, so it must differ between the stages of a list.
   */
  readonly id: string
  readonly label: string
  /** Says more than the label, as the tip and to a screen reader. */
  readonly detail?: string
}

export interface StageStepsProps extends Omit<ComponentProps<'ol'>, 'children'> {
  steps: readonly Stage[]
  /** The place of the current stage, from 0. */
  current: number
  /** "current" names that stage alone, "none" none. */
  labels?: Word<'all' | 'current' | 'none'>
  /** A longer row folds into runs around the current stage. */
  maxVisible?: number
  /** Makes buttons of the stages. */
  onStepSelect?(index: number): unknown
  /**
   * When stacked, the list is marked as showing all labels, whatever labels says.
   */
  layout?: Word<'row' | 'stacked'>
  /**
   * Makes every stage done, whatever current says, and centres a folded row on the last one.
   */
  complete?: boolean
  /** Shows the number of each stage that is not done. */
  numbers?: boolean
}

const Separator = () => <li aria-hidden className="orvek-stage-steps-sep" />

/** The stages of something that moves through them, such as an order. */
export function StageSteps({
  steps,
  current,
  labels = 'all',
  maxVisible,
  onStepSelect,
  layout = 'row',
  complete = false,
  numbers = true,
  className,
  ...props
}: StageStepsProps) {
  const last = steps.length - 1
  const states = stageStates(steps.length, current, complete)
  const isStacked = layout === 'stacked'

  // Both ends belong to the run: from 1 to 4 it reads "+4" and names four labels in its tip. The
  // window always shows the current stage, so a run lies wholly before or after it and the state
  // of its first stage holds for all.
  function drawRun(from: number, to: number): ReactNode {
    const hidden = steps.slice(from, to + 1).map(({ label }) => label)
    const names = hidden.join(', ')
    return (
      <li
        className="orvek-stage-steps-item"
        data-stage="more"
        data-state={states[from]}
        title={names}
        aria-label={`${hidden.length} more steps: ${names}`}
      >
        <span aria-hidden className="orvek-stage-steps-more">{`+${hidden.length}`}</span>
      </li>
    )
  }

  // Places count from 0 and marks from 1. A detail is read out in place of the label, which is
  // then hidden from screen readers but still seen.
  function drawStage({ id, label, detail }: Stage, index: number): ReactNode {
    const state = states[index]
    const face = (
      <>
        <span aria-hidden className="orvek-stage-steps-mark">
          {state === 'done' ? <CheckIcon15 /> : numbers && index + 1}
        </span>
        <span className="orvek-stage-steps-label">
          <span aria-hidden={detail ? true : undefined}>{label}</span>
          {detail && <span className="sr-only select-none">{detail}</span>}
          {state === 'done' && <span className="sr-only select-none"> (done)</span>}
        </span>
      </>
    )
    // In a complete row no stage has the state "current", so the last one takes over aria-current.
    const isFinal = complete && index === last
    return (
      <li
        className="orvek-stage-steps-item"
        data-stage={id}
        data-state={state}
        data-final={flag(isFinal)}
        aria-current={state === 'current' || isFinal ? 'step' : undefined}
        title={detail ?? label}
      >
        {onStepSelect ? (
          <button type="button" className="orvek-stage-steps-go" data-clickable="" onClick={() => onStepSelect(index)}>
            {face}
          </button>
        ) : (
          face
        )}
      </li>
    )
  }

  // When stacked, className goes to the wrapper instead, while the other attributes still go to
  // the list. They are spread last, so a caller can replace the data attributes above them.
  const list = (
    <ol
      data-orvek-control="stage-steps"
      data-labels={isStacked ? 'all' : labels}
      data-layout={layout}
      data-complete={flag(complete)}
      className={cn('orvek-stage-steps', !isStacked && className)}
      {...props}
    >
      {stepsWindow(steps.length, complete ? last : current, maxVisible).map((entry, place) => {
        // A stage is keyed by its id and so keeps its element when the window moves; a run has no
        // id and goes by its place in the row.
        const step = typeof entry === 'number' ? steps[entry] : undefined
        return (
          <Fragment key={step?.id ?? `run-${place}`}>
            {place > 0 && <Separator />}
            {typeof entry === 'number' ? step && drawStage(step, entry) : drawRun(entry.from, entry.to)}
          </Fragment>
        )
      })}
    </ol>
  )
  if (!isStacked) return list
  // The caption takes the labels of all stages, folded ones included. It is hidden from screen
  // readers, which have the list.
  const names = steps.map(({ label }) => label)
  return (
    <div data-orvek-control="stage-steps-stack" className={cn('orvek-stage-steps-stack', className)}>
      {list}
      <p aria-hidden className="orvek-stage-steps-caption">
        {stageCaption(names, current, complete)}
      </p>
    </div>
  )
}
