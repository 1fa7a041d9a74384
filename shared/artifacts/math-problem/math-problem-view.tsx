/*
 * Draws a worked problem as cards with a row of buttons, and keeps the reader's place in it. Each
 * button works out a new `Walk` with the functions of `./walk` and stores it through `move`; the
 * cards, the labels and the set of buttons all follow from that value. When the walk is completed,
 * a closing screen takes the place of cards and buttons. Focus is moved by hand wherever a press
 * removes the button that was pressed.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { HostLink } from '@quendal/design-system/links'
import { KindScopeCard } from '@quendal/rich-content/contexts/kind-scope'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { MathCards } from './math-cards'
import type { MathProblem } from './math-problem-data'
import { useScrollToLast } from './use-scroll-to-last'
import { backOf, canGoOn, nextOf, START, type Walk } from './walk'

interface MathProblemViewProps {
  problem: MathProblem
  /** In the body of a block, which has the title. */
  embedded?: boolean
  /** The address of the list of lessons. */
  lessonsHref?: string
  onProgress?(walk: Walk): void
}

/** A worked problem, step by step. */
export function MathProblemView({ problem, embedded = false, lessonsHref, onProgress }: MathProblemViewProps) {
  // The place and the count of presses change in one update, so an effect never sees one without
  // the other. The count is needed because a press may only clear `hasJustOpened`, and that too
  // must scroll.
  const [{ walk, moves }, setPlace] = useState({ walk: START, moves: 0 })
  const list = useRef<HTMLDivElement>(null)
  const primary = useRef<HTMLButtonElement>(null)
  useScrollToLast(list, moves)
  // Runs after the first draw as well, so the listener hears of `START`. It runs again when
  // `onProgress` is a new function, even if the walk is the same.
  useEffect(() => onProgress?.(walk), [walk, onProgress])

  const { solutions } = problem
  const move = (next: Walk) => setPlace({ walk: next, moves: moves + 1 })
  // True after Reset, Review Again, or Back from the intro. At the first draw `moves` is 0, so
  // opening the view takes no focus.
  const isBack = moves > 0 && walk.stage === 'overview'
  useEffect(() => {
    // The button that was pressed is gone, and the keyboard's focus would be lost with it.
    if (isBack) focusInPlace(primary.current)
  }, [isBack])
  const lessons = embedded ? undefined : lessonsHref
  // Stands below all hooks, since React needs the same hooks on every draw. `list` is empty then,
  // and the pending scroll does nothing.
  if (walk.completed) return <Congratulation lessonsHref={lessons} onReview={() => move(START)} />

  const isStarted = walk.stage !== 'overview'
  const controls = (
    <div className={cn('flex flex-wrap items-center gap-2', embedded ? 'border-t pt-3' : 'p-3')}>
      {lessons && <LessonsLink href={lessons}>All Lessons</LessonsLink>}
      {isStarted && (
        <Button variant="outline" onClick={() => move(START)}>
          Reset
        </Button>
      )}
      <span className="grow" />
      {isStarted && (
        <Button variant="outline" onClick={() => move(backOf(walk, solutions))}>
          Back
        </Button>
      )}
      <Button
        ref={primary}
        variant="primary"
        disabled={!canGoOn(walk, solutions)}
        onClick={() => move(nextOf(walk, solutions))}
      >
        {isStarted ? 'Next' : 'Start Interactive'}
      </Button>
    </div>
  )
  // `useScrollToLast` takes the last child of this element as the newest card.
  const cards = (
    <div ref={list} className="flex flex-col gap-3">
      <MathCards {...{ problem, walk, embedded }} />
    </div>
  )
  if (embedded) {
    return (
      <div className="flex flex-col gap-3">
        {cards}
        {controls}
      </div>
    )
  }
  return (
    <div className="flex h-full min-h-0 flex-col gap-3">
      {/* The room at its foot lets the last card scroll up to where it is read. */}
      <KindScopeCard className="min-h-0 flex-1 overflow-y-auto p-4 pb-24">{cards}</KindScopeCard>
      <KindScopeCard className="shrink-0 p-0">{controls}</KindScopeCard>
    </div>
  )
}

const LessonsLink = ({
  href,
  isPrimary = false,
  children,
}: {
  href: string
  isPrimary?: boolean
  children: string
}) => (
  <Button asChild variant={isPrimary ? 'primary' : 'outline'}>
    <HostLink href={href}>{children}</HostLink>
  </Button>
)

function Congratulation({ lessonsHref, onReview }: { lessonsHref: string | undefined; onReview(): void }): ReactNode {
  const review = useRef<HTMLButtonElement>(null)
  // The Next button went away with the last press, so focus goes to Review Again once, on mount.
  useEffect(() => focusInPlace(review.current), [])
  return (
    <div className="flex h-full flex-col items-center justify-center gap-4 py-8 text-center">
      <h2 className="font-semibold text-title">Congratulations!</h2>
      <div className="flex flex-wrap justify-center gap-2">
        <Button ref={review} variant="primary" onClick={onReview}>
          Review Again
        </Button>
        {lessonsHref && (
          <LessonsLink href={lessonsHref} isPrimary>
            Choose Another Lesson
          </LessonsLink>
        )}
      </div>
    </div>
  )
}
