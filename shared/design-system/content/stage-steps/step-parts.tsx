/*
 * Gives the parts from which a caller builds its own list of steps. They hold no state: counts and
 * states come in as props, and the words and the percent from step-words. Most parts only join
 * their class with the caller's and pass the rest on; the count and the mark also become buttons
 * when they get a click handler.
 */
import { flag, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { CheckIcon15 } from '@quendal/icons/icons-15'
import type { ComponentProps, HTMLAttributes, Ref } from 'react'
import { type StageState, stepsBarPercent, stepsCountWords } from './step-words'

/** What can be pressed or not, by whether it has a handler. */
interface PressableProps extends HTMLAttributes<HTMLElement> {
  ref?: Ref<HTMLElement>
}

/**
 * Only onClick decides. Without it the span takes no focus from the keyboard; giving or removing
 * the handler later changes the element type, so React mounts it anew and the ref gets another
 * element.
 */
function Pressable({ ref, ...props }: PressableProps) {
  if (!props.onClick) return <span ref={ref} {...props} />
  // The ref is typed for either element, hence the cast. The caller's attributes come last and win
  // over data-pressable.
  return <button ref={ref as Ref<HTMLButtonElement>} type="button" data-pressable="" {...props} />
}

export interface StepsCountProps extends Omit<PressableProps, 'children'> {
  done: number
  total: number
  /**
   * Shows a check and "Done" in place of the words and the bar, without looking at done and total.
   */
  complete?: boolean
}

/** How many steps are done, in words and as a bar. */
export function StepsCount({ done, total, complete = false, className, ...props }: StepsCountProps) {
  // Serves as both the width of the bar and its spoken name, so the two agree: 1 of 3 gives 33. It
  // stays within 0 and 100.
  const percent = stepsBarPercent(done, total)
  return (
    <Pressable className={cn('orvek-steps-count', className)} {...props}>
      {complete && <CheckIcon15 aria-hidden />}
      <span className="orvek-steps-count-words">{complete ? 'Done' : stepsCountWords(done, total)}</span>
      {!complete && (
        <span role="img" aria-label={`${percent} percent`} className="orvek-steps-bar">
          <span style={{ width: `${percent}%` }} />
        </span>
      )}
    </Pressable>
  )
}

export interface StepsMarkProps extends PressableProps {
  state: Word<StageState>
  dashed?: boolean
}

/**
 * A done mark shows the check instead of its children, so a caller can pass the number of the step
 * in every state.
 */
export function StepsMark({ state, dashed = false, className, children, ...props }: StepsMarkProps) {
  return (
    <Pressable data-state={state} data-dashed={flag(dashed)} className={cn('orvek-steps-mark', className)} {...props}>
      {state === 'done' ? <CheckIcon15 aria-hidden /> : children}
    </Pressable>
  )
}

/** For a button or a link that is a whole step. */
export const STEPS_GO_CLASS = 'orvek-steps-go'
/** For the texts of a step beside its mark. */
export const STEPS_TEXT_CLASS = 'orvek-steps-text'

export const Steps = ({ className, ...props }: ComponentProps<'section'>) => (
  <section data-orvek-control="steps" className={cn('orvek-steps', className)} {...props} />
)

export const StepsHead = ({ className, ...props }: ComponentProps<'div'>) => (
  <div className={cn('orvek-steps-head', className)} {...props} />
)

/** Takes the room that its neighbours leave. */
export const StepsGrow = ({ className, ...props }: ComponentProps<'div'>) => (
  <div className={cn('orvek-steps-grow', className)} {...props} />
)

/**
 * An ordered list, so its children have to be list items such as StepsItem.
 */
export const StepsList = ({ className, ...props }: ComponentProps<'ol'>) => (
  <ol className={cn('orvek-steps-list', className)} {...props} />
)

export const StepsItem = ({ className, ...props }: ComponentProps<'li'>) => (
  <li className={cn('orvek-steps-item', className)} {...props} />
)

export const StepsName = ({ className, ...props }: ComponentProps<'span'>) => (
  <span className={cn('orvek-steps-name', className)} {...props} />
)

export const StepsStatus = ({ className, ...props }: ComponentProps<'span'>) => (
  <span className={cn('orvek-steps-status', className)} {...props} />
)
