/*
 * Draws what a walk through a math problem shows at its current place. `MathCards` picks by stage:
 * the overview alone, or the problem card, with the intro above it or the current solution's cards
 * below it. Within a solution, `solutionCards` picks by sub-stage; steps pile up, while the
 * answer, transition and closing each take their place. No state is kept here: the walk comes in
 * as a prop, and the keys decide which cards stay mounted.
 */
import { cn } from '@quendal/design-system/cn'
import { PartyPopperGlyph } from '@quendal/icons/glyphs'
import { KindScopeCard } from '@quendal/rich-content/contexts/kind-scope'
import type { ReactNode } from 'react'
import type { MathProblem, MathSolution, MathStep } from './math-problem-data'
import { FormulaBox, MathAnswer, MathBlock, MathText } from './math-text'
import type { Walk } from './walk'

/**
 * The `starting:` styles hold only at an element's first rendering, so a new card slides up and
 * fades in, while one that React keeps under the same key does not play this again.
 */
const APPEARS =
  'transition duration-300 ease-out motion-reduce:transition-none starting:translate-y-5 starting:opacity-0'

function Card({ label, className, children }: { label?: string; className?: string; children: ReactNode }) {
  return (
    <KindScopeCard className={cn('flex flex-col gap-2 p-4', APPEARS, className)}>
      {label && <p className="font-semibold text-footnote text-muted-foreground">{label}</p>}
      {children}
    </KindScopeCard>
  )
}

/**
 * Trims only for the test: a blank text yields the empty text, which React draws as nothing, and a
 * real formula is passed on untrimmed.
 */
const Formula = ({ tex }: { tex: string }) =>
  tex.trim() && (
    <FormulaBox className="bg-muted px-3 py-1">
      <MathBlock tex={tex} />
    </FormulaBox>
  )

/**
 * Draws nothing for an empty text, so callers pass optional fields without a check. The automatic
 * `dir` takes the direction from the text itself, and `text-start` aligns to that side.
 */
const Paragraph = ({ text, className }: { text: string; className?: string }) =>
  text && (
    <p dir="auto" className={cn('wrap-anywhere text-start', className)}>
      <MathText text={text} />
    </p>
  )

/**
 * Each `field` is also a key of `MathProblem`. `as const` keeps the names literal, so that
 * `problem[field]` is typed as text.
 */
const META = [
  { field: 'course', label: 'Course' },
  { field: 'topic', label: 'Topic' },
  { field: 'module', label: 'Module' },
  { field: 'difficulty', label: 'Difficulty' },
] as const

function MetaTiles({ problem }: { problem: MathProblem }) {
  // Blank fields get no tile, and the columns are counted from what is left: with only course and
  // difficulty filled, the row has two equal columns.
  const tiles = META.filter(({ field }) => problem[field].trim() !== '')
  if (tiles.length === 0) return null
  return (
    <dl className="grid gap-2" style={{ gridTemplateColumns: `repeat(${tiles.length}, minmax(0, 1fr))` }}>
      {tiles.map(({ field, label }) => (
        <div key={field} className="wrap-anywhere rounded-lg bg-muted px-3 py-2">
          <dt className="text-caption text-muted-foreground uppercase tracking-wider">{label}</dt>
          <dd dir="auto" className="text-start font-medium">
            <MathText text={problem[field]} />
          </dd>
        </div>
      ))}
    </dl>
  )
}

/**
 * Embedded, the title is left out, as the block's header row holds it, and the statement is drawn
 * at once. Standing alone, title and description share a box, and the statement first comes with
 * the problem card of the later stages.
 */
function Overview({ problem, embedded }: { problem: MathProblem; embedded: boolean }) {
  const { title, description, statement } = problem
  return (
    <div className={cn('flex flex-col gap-3', APPEARS)}>
      {embedded ? (
        <>
          <Paragraph text={description} className="text-footnote text-muted-foreground" />
          {statement.text && (
            <p data-math-statement="" dir="auto" className="wrap-anywhere text-start">
              <MathText text={statement.text} />
            </p>
          )}
          {statement.equation.trim() && (
            <FormulaBox className="">
              <MathBlock tex={statement.equation} />
            </FormulaBox>
          )}
        </>
      ) : (
        <div className="flex flex-col gap-2 rounded-lg border p-4">
          <h2 dir="auto" className="text-start font-semibold text-title">
            <MathText text={title} />
          </h2>
          <Paragraph text={description} />
        </div>
      )}
      <MetaTiles problem={problem} />
    </div>
  )
}

const ProblemCard = ({ problem: { statement } }: { problem: MathProblem }) => (
  <Card label="Problem">
    <Paragraph text={statement.text} />
    <Formula tex={statement.equation} />
    <Paragraph text={statement.instruction} className="font-medium" />
  </Card>
)

/**
 * The top border parts a step from the one before it, so the first step goes without.
 */
const StepCard = ({ step: { title, equation, explanation }, isFirst }: { step: MathStep; isFirst: boolean }) => (
  <div className={cn('flex flex-col gap-2 py-3', !isFirst && 'border-t', APPEARS)}>
    {title && (
      <h3 dir="auto" className="text-start font-semibold">
        <MathText text={title} />
      </h3>
    )}
    <Formula tex={equation} />
    <Paragraph text={explanation} className="text-footnote text-muted-foreground" />
  </div>
)

/**
 * Each case leads with the approach card under the same key, so it stays mounted while the
 * sub-stage changes below it. A solution without a task has no such card.
 */
function solutionCards(solution: MathSolution, problem: MathProblem, walk: Walk): ReactNode[] {
  const { subStage, solutionIndex, stepIndex } = walk
  // Holds the solution's index, so that cards of one solution are not reused for the next: the
  // first step is `0 0` in the first solution and `1 0` in the second, and therefore mounts
  // afresh.
  const key = (name: string | number) => `${solutionIndex} ${name}`
  const approach = solution.task && (
    <Card key={key('approach')} label="Approach">
      <Paragraph text={solution.task} />
    </Card>
  )
  switch (subStage) {
    // Shows the steps up to and including the current one: at `stepIndex` 2 the slice holds steps
    // 0, 1 and 2. Moving on from 1 to 2 mounts only the last of them.
    case 'steps':
      return [
        approach,
        ...solution.steps
          .slice(0, stepIndex + 1)
          .map((step, index) => <StepCard key={key(index)} step={step} isFirst={index === 0} />),
      ]
    case 'solutionAnswer':
      return [
        approach,
        <Card key={key('answer')} label="Final Answer">
          <FormulaBox className="border px-3 py-2">
            <MathAnswer answer={solution.answer} />
          </FormulaBox>
        </Card>,
      ]
    case 'transition':
      return [
        approach,
        solution.transition && (
          <Card key={key('transition')} className="text-muted-foreground italic">
            <Paragraph text={solution.transition} />
          </Card>
        ),
      ]
    // The praise stands even when the problem has no closing words, since only the paragraph
    // depends on them.
    case 'finalStatement':
      return [
        approach,
        <Card key={key('closing')}>
          <p className="flex items-center gap-2 font-semibold">
            <PartyPopperGlyph className="orvek-line-icon" />
            Great Job!
          </p>
          <Paragraph text={problem.closing} />
        </Card>,
      ]
  }
}

/** What is shown at this place of the walk. Cards that stay keep their place, and new ones come in below. */
export function MathCards({ problem, walk, embedded }: { problem: MathProblem; walk: Walk; embedded: boolean }) {
  if (walk.stage === 'overview') return <Overview problem={problem} embedded={embedded} />
  // Undefined when the problem has no solution at this index; the check below then leaves the
  // problem card alone.
  const solution = problem.solutions[walk.solutionIndex]
  return (
    <>
      {walk.stage === 'intro' && problem.intro && (
        <Card key="intro">
          <Paragraph text={problem.intro} />
        </Card>
      )}
      <ProblemCard key="problem" problem={problem} />
      {walk.stage === 'solution' && solution && solutionCards(solution, problem, walk)}
    </>
  )
}
