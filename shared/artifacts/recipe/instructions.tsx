/*
 * Draws the steps of a recipe as a numbered list with a meter, where a press on a row marks it
 * done or open again. `Instructions` knows the places and hands each `StepRow` a callback already
 * bound to its own, so a row reports only the wanted state. What is done belongs to the parent,
 * which must pass new props before a press shows.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { FreeTile } from '@quendal/design-system/tile'
import { CheckGlyph, ClockGlyph, TimerGlyph } from '@quendal/icons/glyphs'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { useFirstOfMany } from '../guide/first-of-many'
import { GuideHeading } from '../guide/frame'
import { Meter } from '../guide/meter'
import { percentOf } from '../guide/ticks'
import { type RecipeStep, stepTexts } from './recipe-data'

interface InstructionsProps {
  steps: readonly RecipeStep[]
  /** The places of the steps that are done. */
  done: readonly number[]
  /**
   * Comes from the caller, apart from `done`. It drives the meter and also decides whether "Reset"
   * is offered: at 0 the button is absent.
   */
  completed: number
  onTick(place: number, isDone: boolean): void
  onReset(): void
}

export function Instructions({ steps, done, completed, onTick, onReset }: InstructionsProps) {
  // As `first` is numbered and ticked by its own places, it has to begin with the first step and
  // leave no gaps.
  const [first, more] = useFirstOfMany(steps)
  return (
    <div className="flex min-w-0 flex-col gap-2">
      <GuideHeading
        icon={<TimerGlyph />}
        end={
          completed > 0 && (
            <Button variant="quiet" onClick={onReset}>
              Reset
            </Button>
          )
        }
      >
        Instructions
      </GuideHeading>
      <Meter label="Completed" value={percentOf(completed, steps.length)}>
        {`${completed}/${steps.length}`}
      </Meter>
      <ol className="flex flex-col">
        {first.map((step, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a step is known by its place alone.
          <li key={place}>
            <StepRow
              step={step}
              number={place + 1}
              isDone={done.includes(place)}
              onTick={(isDone) => onTick(place, isDone)}
            />
          </li>
        ))}
      </ol>
      {more}
    </div>
  )
}

interface StepRowProps {
  step: RecipeStep
  /**
   * Counted from 1 for the reader, while places count from 0: the step at place 0 shows "1". A
   * check mark replaces it once the step is done.
   */
  number: number
  isDone: boolean
  onTick(isDone: boolean): void
}

/**
 * The whole row is one thing to press, so links in its texts are asked for as plain text. A step
 * that is done shrinks to its struck-out heading: detail and time are left out, and come back when
 * it is opened again.
 */
function StepRow({ step, number, isDone, onTick }: StepRowProps) {
  const { heading, detail } = stepTexts(step)
  return (
    <FreeTile variant="quiet" selected={isDone} selectedStyle="none" className="w-full" onClick={() => onTick(!isDone)}>
      <span className="flex items-start gap-3 text-start text-callout">
        <span
          className={cn(
            'grid size-6 shrink-0 place-items-center rounded-full font-semibold text-footnote tabular-nums',
            isDone ? 'bg-success/15 text-success-ink' : 'bg-muted',
          )}
        >
          {isDone ? <CheckGlyph className="size-3.5" /> : number}
        </span>
        <span className="flex min-w-0 flex-col gap-1">
          <span className={cn('font-medium', isDone && 'text-muted-foreground line-through')}>
            <RichContentInline source={heading} links="text" />
          </span>
          {!isDone && detail && (
            <span className="text-muted-foreground">
              <RichContentInline source={detail} links="text" />
            </span>
          )}
          {!isDone && step.time && (
            <span className="flex items-center gap-1 text-footnote text-muted-foreground">
              <ClockGlyph className="size-3.5" />
              {step.time}
            </span>
          )}
        </span>
      </span>
    </FreeTile>
  )
}
