import { Chip, ChipSet } from '@quendal/design-system/chip'
import { Tile } from '@quendal/design-system/tile'
import {
  ArrowRightGlyph,
  BugGlyph,
  ChevronDownGlyph,
  ChevronRightGlyph,
  CircleAlertGlyph,
  CircleCheckGlyph,
  CircleQuestionMarkGlyph,
  type Glyph,
  InfoGlyph,
  LightbulbGlyph,
  MessageSquareGlyph,
  TriangleAlertGlyph,
  WrenchGlyph,
} from '@quendal/icons/glyphs'
import { countedNoun } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { useFirstOfMany } from '../guide/first-of-many'
import { GuideHeading } from '../guide/frame'
import { Step } from './step'
import type { Issue, Solution, TroubleshootingState } from './troubleshooting-data'

const SEVERITY_GLYPHS: Readonly<Record<string, Glyph>> = {
  critical: TriangleAlertGlyph,
  high: CircleAlertGlyph,
  medium: InfoGlyph,
  low: CircleCheckGlyph,
}

/** Adds an id to one of the lists in the state, or removes it. */
export type OnTick = (list: keyof TroubleshootingState, id: string, isTicked: boolean) => void

interface Ticks {
  state: TroubleshootingState
  onTick: OnTick
}

const lineOf = (...facts: readonly string[]) => (
  <RichContentInline source={facts.filter(Boolean).join(' · ')} links="text" />
)

const chevron = (isOpen: boolean) => (isOpen ? <ChevronDownGlyph /> : <ChevronRightGlyph />)

export function IssueFace({ issue, state, onTick }: { issue: Issue } & Ticks) {
  const { id, symptom, description, severity, causes, solutions, relatedIssues } = issue
  const isOpen = state.expandedIssues.includes(id)
  const [firstCauses, moreCauses] = useFirstOfMany(causes)
  const [firstSolutions, moreSolutions] = useFirstOfMany(solutions)
  const Icon = ownValue(SEVERITY_GLYPHS, severity) ?? CircleQuestionMarkGlyph
  return (
    <li className="flex min-w-0 flex-col gap-3">
      <Tile
        variant="quiet"
        wrapTitle
        aria-expanded={isOpen}
        icon={<Icon />}
        title={<RichContentInline source={symptom} links="text" />}
        line={lineOf(description, severity, countedNoun(solutions.length, 'solution'))}
        end={chevron(isOpen)}
        onClick={() => onTick('expandedIssues', id, !isOpen)}
      />
      {isOpen && (
        <div className="flex min-w-0 flex-col gap-4 ps-4 pb-2 @lg:ps-8">
          {causes.length > 0 && (
            <div className="flex flex-col gap-2">
              <GuideHeading icon={<BugGlyph />}>Possible Causes</GuideHeading>
              <ul className="flex flex-col gap-1 text-callout">
                {firstCauses.map((cause, place) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: one cause may come twice.
                  <li key={place} className="flex items-start gap-2">
                    <ArrowRightGlyph className="mt-0.5 size-4 shrink-0 text-muted-foreground rtl:-scale-x-100" />
                    <span className="min-w-0">
                      <RichContentInline source={cause} />
                    </span>
                  </li>
                ))}
              </ul>
              {moreCauses}
            </div>
          )}
          <div className="flex min-w-0 flex-col gap-2">
            <GuideHeading icon={<WrenchGlyph />}>Solutions</GuideHeading>
            <ul className="flex min-w-0 flex-col gap-1">
              {firstSolutions.map((solution) => (
                <SolutionFace key={solution.id} {...{ solution, state, onTick }} />
              ))}
            </ul>
            {moreSolutions}
          </div>
          {relatedIssues.length > 0 && (
            <div className="flex flex-col gap-2">
              <GuideHeading icon={<MessageSquareGlyph />}>Related Issues</GuideHeading>
              <ChipSet>
                {relatedIssues.map((related, place) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: one issue may come twice.
                  <Chip key={place} tone="blue" label={related} />
                ))}
              </ChipSet>
            </div>
          )}
        </div>
      )}
    </li>
  )
}

function SolutionFace({ solution, state, onTick }: { solution: Solution } & Ticks) {
  const { id, title, description, priority, steps } = solution
  const isOpen = state.expandedSolutions.includes(id)
  const [firstSteps, moreSteps] = useFirstOfMany(steps)
  return (
    <li className="flex min-w-0 flex-col gap-1">
      <Tile
        variant="quiet"
        wrapTitle
        aria-expanded={isOpen}
        icon={<LightbulbGlyph />}
        title={<RichContentInline source={title} links="text" />}
        line={lineOf(description, priority && `${priority} priority`, countedNoun(steps.length, 'step'))}
        end={chevron(isOpen)}
        onClick={() => onTick('expandedSolutions', id, !isOpen)}
      />
      {isOpen && (
        <>
          <ol className="flex min-w-0 flex-col gap-1 @lg:ps-4">
            {firstSteps.map((step, place) => (
              <Step
                key={step.id}
                step={step}
                number={place + 1}
                isDone={state.completedSteps.includes(step.id)}
                onTick={(isDone) => onTick('completedSteps', step.id, isDone)}
              />
            ))}
          </ol>
          {moreSteps}
        </>
      )}
    </li>
  )
}
