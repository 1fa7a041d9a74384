/*
 * Writes the headline over an answer: a title, one large total and a line of facts. Totals are
 * looked up in the ungrouped row of the answers and formatted by their measure. The facts begin
 * with the window, followed by those of the host and then by further totals. What can't be looked
 * up is left out of the facts, while the large total falls back to an ellipsis.
 */
import { measureValue } from '@quendal/data-table/rules/drill/answer-tree'
import { fullMeasureText, measureText } from '@quendal/data-table/rules/drill/answer-words'
import type { DrillAnswers, DrillHeadlineFact, DrillHeadlineSpec } from '@quendal/data-table/rules/drill/drill-state'
import type { DrillMeasure, DrillQuestion } from '@quendal/data-table/rules/drill/question'
import { shortWindowLabel, windowTitle } from '@quendal/data-table/rules/drill/windows'
import { totalRowOf } from './drill-trail'

interface DrillHeadlineProps {
  title: string
  total: string
  totalTitle?: string
  facts?: readonly DrillHeadlineFact[]
}

function DrillHeadline({ title, total, totalTitle, facts = [] }: DrillHeadlineProps) {
  return (
    <div data-orvek-drill-headline="" className="flex min-w-0 flex-wrap items-baseline gap-x-3 gap-y-1">
      <h2 dir="auto" className="min-w-0 truncate font-semibold text-title-3">
        {title}
      </h2>
      <span data-orvek-drill-headline-total="" title={totalTitle} className="font-semibold text-title-3 tabular-nums">
        {total}
      </span>
      {facts.length > 0 && (
        <ul data-orvek-drill-headline-facts="" className="flex min-w-0 flex-wrap gap-x-1 text-muted-foreground">
          {facts.map(({ key, title: factTitle, attrs, content }, at) => (
            <li key={key} title={factTitle} {...attrs}>
              {at > 0 && <span aria-hidden>· </span>}
              {content}
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}

interface DrillHeadlineRowProps {
  headline: DrillHeadlineSpec
  measures: readonly DrillMeasure[]
  question: DrillQuestion
  answers: DrillAnswers
}

/** States the total above an answer, with its window and a few facts. */
export function DrillHeadlineRow({ headline, measures, question, answers }: DrillHeadlineRowProps) {
  const { title, windowTitle: ownWindowTitle, windowAttrs, facts = [], also = [], actions } = headline
  const row = totalRowOf(answers)
  // Gives undefined in three cases: the key names no known measure, the total row is not there, or
  // its value is null. `full` is set just for measures with a formatFull, so other totals get no
  // tooltip.
  const totalOf = (key: string | undefined) => {
    const measure = measures.find((one) => one.key === key)
    const value = measure && row ? measureValue(row, measure.key) : null
    if (!measure || value === null) return undefined
    return { measure, text: measureText(measure, value), full: measure.formatFull && fullMeasureText(measure, value) }
  }
  // The headline may name its measure; otherwise the first one that the question shows is used.
  const total = totalOf(headline.measure ?? question.show[0])
  // A total of '1.2k' for a measure labelled 'Orders' becomes '1.2k orders'. The 'also:' prefix
  // keeps the React key apart from 'window' and from a host fact that uses the bare measure key.
  const alsoFacts = also.flatMap((key): readonly DrillHeadlineFact[] => {
    const found = totalOf(key)
    if (!found) return []
    const label = found.measure.label.toLowerCase()
    return [{ key: `also:${key}`, content: `${found.text} ${label}`, title: found.full && `${found.full} ${label}` }]
  })
  const ofWindow: DrillHeadlineFact = {
    key: 'window',
    content: shortWindowLabel(question.window),
    title: ownWindowTitle ?? windowTitle(question.window),
    attrs: windowAttrs,
  }
  return (
    <div
      data-orvek-drill-headline-row=""
      className="flex min-w-0 flex-wrap items-baseline justify-between gap-x-4 gap-y-1"
    >
      <DrillHeadline
        title={title}
        total={total?.text ?? '…'}
        totalTitle={total?.full}
        facts={[ofWindow, ...facts, ...alsoFacts]}
      />
      {actions}
    </div>
  )
}
