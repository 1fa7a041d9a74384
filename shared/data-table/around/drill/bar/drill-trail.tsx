/*
 * Shows where a drill stands and offers the ways on from there. Base facts and crumbs form the
 * path; the last group in `question.where` is the focus, on which the facts, the doors and the
 * breakout chips depend. Crumbs and chips do not keep state of their own: they build a new
 * question and pass it to onQuestionChange, or open another source through `cross`. With no focus,
 * no custom window and no base facts, nothing is drawn.
 */
import { measureValue } from '@quendal/data-table/rules/drill/answer-tree'
import { fullMeasureText, measureText } from '@quendal/data-table/rules/drill/answer-words'
import { breakOut, isCrossRef, offeredBreakouts } from '@quendal/data-table/rules/drill/change-question'
import { backToCrumb, backToRoot, crumbs, type DrillCrumb } from '@quendal/data-table/rules/drill/crumbs'
import { findDimension, splitSource } from '@quendal/data-table/rules/drill/dimensions'
import type { DrillAnswerRow, DrillAnswers, DrillState } from '@quendal/data-table/rules/drill/drill-state'
import { groupTitle } from '@quendal/data-table/rules/drill/group-labels'
import { groupingSetKey } from '@quendal/data-table/rules/drill/groups'
import type { DimensionRef } from '@quendal/data-table/rules/drill/question'
import { isCustomWindow, shortWindowLabel, windowTitle } from '@quendal/data-table/rules/drill/windows'
import { Chip } from '@quendal/design-system/chip'
import { Button } from '@quendal/design-system/control-button'
import { ErrorBox } from '@quendal/design-system/errors'
import { ChevronRightGlyph, XGlyph } from '@quendal/icons/glyphs'
import { capitalize } from '@quendal/kit/capitalize'
import { formatCount, pluralNoun } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { Fragment, type ReactNode } from 'react'
import { breakoutLabel } from '../menus/drill-options-menu'
import { FocusDoorsMenu } from '../menus/focus-doors-menu'
import { useDrillDoors } from '../menus/use-drill-doors'

interface DrillTrailProps
  extends Pick<DrillState, 'dimensions' | 'measures' | 'question' | 'onQuestionChange'>,
    Partial<Pick<DrillState, 'rootLabel' | 'emptyLabel' | 'focusAttributes' | 'recordsNoun' | 'cross' | 'base'>> {
  /**
   * Looked up by grouping set. The trail itself reads just the set without groups, for the totals
   * of the focus.
   */
  answers: DrillAnswers
  rowNoun?: string
  /** False: the records of a group can't be shown. */
  records?: boolean
  /**
   * False: no chips for further dimensions, though the one for records may remain.
   */
  breakouts?: boolean
}

/**
 * The answer to the question without groups is stored under the key of the empty grouping set, and
 * its first row holds the totals. Undefined while that answer is not there, so callers have to
 * cope with a missing row.
 */
export const totalRowOf = (answers: DrillAnswers): DrillAnswerRow | undefined =>
  ownValue(answers, groupingSetKey([]))?.[0]

const Between = () => (
  <ChevronRightGlyph aria-hidden className="size-3 shrink-0 text-muted-foreground rtl:-scale-x-100" />
)

/** The way from all records into the group that is shown, what is known of it, and by what else it can be parted. */
export function OrvekDrillTrail(props: DrillTrailProps) {
  const { dimensions, question, onQuestionChange, emptyLabel, base = [], cross } = props
  // The order matters: recordsNoun falls back to rowNoun, which must have its own default by then.
  // With neither given, both are 'record'.
  const { rowNoun = 'record', recordsNoun = rowNoun, records = true, breakouts = true } = props
  // Called before the early return below, because hooks must run in the same order on each render.
  const doors = useDrillDoors()
  const isCustom = isCustomWindow(question.window)
  // The path narrows from left to right, so its last entry is the innermost group.
  const focused = question.where.at(-1)
  // A custom window counts as a filter too: it brings up the trail and the clear button even when
  // no group was entered.
  const isActive = focused !== undefined || isCustom
  if (!isActive && base.length === 0) return null

  const offered = breakouts && focused ? offeredBreakouts(dimensions, question, focused.dim, cross) : []
  // Pressing the chip empties `by` and clears `across`, so this condition then fails and the chip
  // goes away.
  const offersRecords = records && focused !== undefined && question.by.length > 0
  // The noun follows the spread so that the resolved default wins over an undefined prop.
  const facts = focused && <FocusFacts {...props} rowNoun={rowNoun} />
  const focusDoors = focused ? doors.valueDoors(findDimension(dimensions, focused.dim), focused.value) : []
  // A ref from another source can't be grouped by here. It is opened there instead, without its
  // source prefix and along with the current question; without a `cross` the press does nothing.
  const press = (ref: DimensionRef) => {
    const { source = '', ref: inSource } = splitSource(ref)
    if (isCrossRef(dimensions, ref)) cross?.open(source, inSource, question)
    else onQuestionChange(breakOut(question, dimensions, ref))
  }
  const trail = (
    <nav
      aria-label="Drill trail"
      data-orvek-drill-trail=""
      className="flex min-w-0 flex-wrap items-center gap-1 text-callout"
    >
      <BaseFacts base={base} />
      <Crumbs {...props} hasWindowCrumb={isCustom && !focused} />
      {focused && focusDoors.length > 0 && (
        <FocusDoorsMenu label={groupTitle(dimensions, focused, emptyLabel)} doors={focusDoors} />
      )}
      {isActive && (
        <Button
          variant="quiet"
          size="sm"
          icon={<XGlyph />}
          data-orvek-drill-clear=""
          aria-label="Clear the drill filters"
          title="Clear the drill filters"
          onClick={() => onQuestionChange(backToRoot(question))}
        />
      )}
    </nav>
  )
  // Without a focus all three are empty, and the trail stands alone without the surrounding row.
  // The peek of the doors has to be rendered in both branches, or a door could not show it.
  if (!facts && offered.length === 0 && !offersRecords) {
    return (
      <>
        {trail}
        {doors.peek}
      </>
    )
  }
  return (
    <div data-orvek-drill-trail-row="" className="flex min-w-0 flex-wrap items-center gap-x-3 gap-y-1.5">
      {trail}
      {facts}
      {doors.peek}
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for a form. */}
      <div
        role="group"
        aria-label="Break out by"
        data-orvek-drill-breakouts=""
        className="flex min-w-0 flex-wrap items-center gap-1"
      >
        {offered.map((ref) => {
          // Undefined for a dimension of this drill, which makes React leave the attribute out.
          const source = isCrossRef(dimensions, ref) ? splitSource(ref).source : undefined
          return (
            <Chip
              key={ref}
              asChild
              label={breakoutLabel(dimensions, ref, cross)}
              pressed={question.by.length === 1 && question.by[0] === ref}
              data-orvek-drill-breakout={ref}
              data-orvek-drill-breakout-source={source}
              onClick={() => press(ref)}
            >
              <button type="button" />
            </Chip>
          )
        })}
        {offersRecords && (
          <Chip
            asChild
            label={`See ${pluralNoun(recordsNoun)}`}
            data-orvek-drill-see-records=""
            onClick={() => onQuestionChange({ ...question, by: [], across: null })}
          >
            <button type="button" />
          </Chip>
        )}
      </div>
    </div>
  )
}

/**
 * A separator follows the last fact too, since the crumbs come right after it.
 */
function BaseFacts({ base }: { base: NonNullable<DrillTrailProps['base']> }) {
  return base.map(({ label, value }, at) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: two facts may read the same.
    <Fragment key={at}>
      <span data-orvek-drill-base={at} title={`${label}: ${value}`} className="min-w-0 truncate text-muted-foreground">
        {label} <span className="text-foreground">{value}</span>
      </span>
      <Between />
    </Fragment>
  ))
}

/**
 * Adds a tooltip for a crumb that has no dimension and value to build one from.
 */
interface Crumb extends DrillCrumb {
  readonly title?: string
}

/**
 * Draws the path as buttons that lead back, up to the last crumb, which is plain text because it
 * is the current place.
 */
function Crumbs(props: DrillTrailProps & { hasWindowCrumb: boolean }) {
  const { question, dimensions, rootLabel, emptyLabel, onQuestionChange, hasWindowCrumb } = props
  // The index is just a key and a marker here. This crumb is appended last, so it is drawn as the
  // current place and its 0 never reaches backToCrumb.
  const ofWindow: Crumb = { index: 0, label: shortWindowLabel(question.window), title: windowTitle(question.window) }
  const all: readonly Crumb[] = [
    ...crumbs(question, dimensions, rootLabel, emptyLabel),
    ...(hasWindowCrumb ? [ofWindow] : []),
  ]
  return all.map((crumb, at) => {
    const { index, label, dimLabel, valueLabel } = crumb
    // A group reads as 'Region: North' in the tooltip, even where its visible label is shorter or
    // cut off. Others use their own title, then their label.
    const title = dimLabel ? `${dimLabel}: ${valueLabel}` : (crumb.title ?? label)
    // Judged by the place in the combined list and not by `index`, so an appended window crumb
    // takes over as the current place and the root becomes a button.
    const isHere = at === all.length - 1
    return (
      <Fragment key={index}>
        {at > 0 && <Between />}
        {isHere ? (
          <span
            aria-current="page"
            data-orvek-drill-crumb={index}
            title={title}
            dir="auto"
            className="min-w-0 max-w-64 truncate font-medium"
          >
            {label}
          </span>
        ) : (
          <Button
            variant="quiet"
            placement="crumb"
            data-orvek-drill-crumb={index}
            title={`Back to ${title}`}
            className="min-w-0 max-w-64"
            onClick={() => onQuestionChange(index < 0 ? backToRoot(question) : backToCrumb(question, index))}
          >
            <span className="min-w-0 truncate">{label}</span>
          </Button>
        )}
      </Fragment>
    )
  })
}

interface FactProps {
  label: string
  title: string
  /**
   * Data attributes that are spread onto the outer element, so that a fact can be found by its
   * kind.
   */
  marks: Readonly<Record<`data-${string}`, string>>
  children: ReactNode
}

const Fact = ({ label, title, marks, children }: FactProps) => (
  <span {...marks} title={title} className="inline-flex min-w-0 items-baseline gap-1">
    <span className="text-footnote text-muted-foreground">{label}</span>
    <span dir="auto" className="min-w-0 max-w-48 truncate tabular-nums">
      {children}
    </span>
  </span>
)

/**
 * Limits the measures alone; attributes and the record count come on top of it.
 */
const MOST_FACTS = 3

/** What is known of the group: what all its records share, and its totals. */
function FocusFacts({ measures, question, answers, focusAttributes = [], rowNoun = 'record' }: DrillTrailProps) {
  const total = totalRowOf(answers)
  // An attribute that failed is kept so that its error can be shown. One with neither error nor
  // value is dropped without a word.
  const attributes = focusAttributes.filter(({ error, value }) => error || value)
  if (attributes.length === 0 && !total) return null
  // Keys without a known measure vanish through the empty array. The count is removed before the
  // cut, so it takes no place: count, a, b, c, d leaves a, b, c.
  const shown = question.show
    .flatMap((key) => measures.find((measure) => measure.key === key) ?? [])
    .filter(({ key }) => key !== 'count')
    .slice(0, MOST_FACTS)
  // The record count is left out when a shown measure already has the same number. With 120 rows
  // and a shown measure of 120, the figure appears once; with 118 there, both are told.
  const tellsCount = total && !shown.some(({ key }) => measureValue(total, key) === total.row_count)
  const records = capitalize(pluralNoun(rowNoun))
  return (
    <div data-orvek-drill-focus="" className="flex min-w-0 flex-wrap items-baseline gap-x-3 gap-y-1">
      {attributes.map(({ key, label, value, error }) =>
        error ? (
          <ErrorBox
            key={key}
            as="span"
            data-orvek-drill-failed=""
            error={error}
            operation={`Read ${label}`}
            origin="design-system/OrvekDrillTrail"
          >
            {`${label}: not read`}
          </ErrorBox>
        ) : (
          <Fact
            key={key}
            label={label}
            title={`${label}: ${value}`}
            marks={{ 'data-orvek-drill-focus-attribute': key }}
          >
            {value}
          </Fact>
        ),
      )}
      {tellsCount && (
        <Fact label={records} title={records} marks={{ 'data-orvek-drill-focus-total': 'count' }}>
          {formatCount(total.row_count)}
        </Fact>
      )}
      {total &&
        shown.map((measure) => {
          const { key, label, description = label } = measure
          // Null still gets its text from measureText, but no tooltip with a full value.
          const value = measureValue(total, key)
          return (
            <Fact key={key} label={label} title={description} marks={{ 'data-orvek-drill-focus-total': key }}>
              <span title={value === null ? undefined : fullMeasureText(measure, value)}>
                {measureText(measure, value)}
              </span>
            </Fact>
          )
        })}
    </div>
  )
}
