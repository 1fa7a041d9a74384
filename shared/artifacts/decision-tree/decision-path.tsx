import { ControlBadge } from '@quendal/design-system/badge'
import { ArrowRightGlyph } from '@quendal/icons/glyphs'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { GuideHeading } from '../guide/frame'
import type { DecisionStep } from './walk'

/** The questions that were answered, and how. */
export const DecisionPath = ({ steps }: { steps: readonly DecisionStep[] }) => (
  <div className="flex flex-col gap-2">
    <GuideHeading icon={<ArrowRightGlyph />}>Decision Path</GuideHeading>
    <ol className="flex flex-wrap items-center gap-2 text-footnote">
      <li>
        <ControlBadge tone="primary">Start</ControlBadge>
      </li>
      {steps.map(({ nodeId, question = '', choice, answer }, step) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a step is known by its place alone.
        <li key={`${step} ${nodeId}`} className="flex min-w-0 items-center gap-2">
          <ArrowRightGlyph className="size-3.5 shrink-0 text-muted-foreground rtl:-scale-x-100" />
          <span className="min-w-0">
            <RichContentInline source={question} />
          </span>
          <ControlBadge tone={answer ? 'primary' : choice === 'yes' ? 'success' : 'destructive'}>
            {answer ?? choice.toUpperCase()}
          </ControlBadge>
        </li>
      ))}
    </ol>
  </div>
)
