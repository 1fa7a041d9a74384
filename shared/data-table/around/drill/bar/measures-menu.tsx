/*
 * Draws a button that sums up the measures in show, and a menu that edits three fields of the
 * question: show, share and compare. The menu holds no state of its own: each choice goes out
 * through onQuestionChange as a copy of the question with one field replaced, and the new look
 * comes back with the next props. The button and the items both look the keys up in measures, so a
 * key without a measure there is neither named nor ticked.
 */
import type { DrillComparison, DrillMeasure, DrillQuestion } from '@quendal/data-table/rules/drill/question'
import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenuCheckboxItem,
  DropdownMenuLabel,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuSeparator,
} from '@quendal/design-system/dropdown-menu'
import {
  DeferredDropdownMenu,
  DeferredDropdownMenuContent,
  DeferredDropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu/deferred'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'

interface MeasuresMenuProps {
  measures: readonly DrillMeasure[]
  question: DrillQuestion
  onQuestionChange(question: DrillQuestion): void
}

const COMPARISONS: readonly (readonly [DrillComparison, string])[] = [
  ['previous_period', 'The period before'],
  ['same_period_last_year', 'Prior year'],
]
/**
 * Stands for a null compare, since a radio item needs a string as its value. It must differ from
 * each word in COMPARISONS, or compareWith would take it for a comparison.
 */
const NOTHING = 'nothing'

/**
 * Two labels are written out, as "Price, Cost". From three on only the first is named: three
 * labels give "Price +2".
 */
function summaryOf(labels: readonly string[]): string {
  if (labels.length === 0) return 'Nothing'
  return labels.length <= 2 ? labels.join(', ') : `${labels[0]} +${labels.length - 1}`
}

/**
 * A menu closes once an item is selected, unless the event is prevented. Staying open lets several
 * measures be ticked in one visit.
 */
const keepOpen = (event: Event) => event.preventDefault()

/** Chooses what is measured of each group, and with what it is compared. */
export function MeasuresMenu(props: MeasuresMenuProps) {
  const { measures, question } = props
  // Labels follow the order of question.show, not that of measures. An unknown key yields an empty
  // list, which flatMap drops.
  const labels = question.show.flatMap((key) => measures.find((measure) => measure.key === key)?.label ?? [])
  const summary = summaryOf(labels)
  return (
    <DeferredDropdownMenu>
      <DeferredDropdownMenuTrigger asChild>
        <Button
          variant="outline"
          data-orvek-drill-measures=""
          iconEnd={<ChevronDownGlyph />}
          aria-label={`What to display: ${summary}`}
          title={summary}
          className="min-w-0"
        >
          {/* The first word is only drawn: the button's name says it in full, and must hold all text inside. */}
          <span className="min-w-0 max-w-48 truncate before:text-muted-foreground before:content-['Show_']">
            {summary}
          </span>
        </Button>
      </DeferredDropdownMenuTrigger>
      <DeferredDropdownMenuContent align="start">
        <MeasureItems {...props} />
      </DeferredDropdownMenuContent>
    </DeferredDropdownMenu>
  )
}

function MeasureItems({ measures, question, onQuestionChange }: MeasuresMenuProps) {
  const shown = question.show.filter((key) => measures.some((measure) => measure.key === key))
  const show = (key: string, isShown: boolean) => {
    // A ticked measure goes to the end, so show keeps the order of ticking. Since both branches
    // start from shown, the first change also drops keys that have no measure.
    const next = isShown ? [...shown, key] : shown.filter((other) => other !== key)
    // An empty list is never sent on. The last ticked item is disabled below for the same reason.
    if (next.length > 0) onQuestionChange({ ...question, show: next })
  }
  // The lookup turns a plain string into a DrillComparison. NOTHING isn't found and so becomes
  // null.
  const compareWith = (word: string) =>
    onQuestionChange({ ...question, compare: COMPARISONS.find(([known]) => known === word)?.[0] ?? null })
  return (
    <>
      <DropdownMenuLabel>Display</DropdownMenuLabel>
      {measures.map(({ key, label, description }) => {
        const isShown = shown.includes(key)
        return (
          <DropdownMenuCheckboxItem
            key={key}
            data-orvek-drill-measure={key}
            title={description}
            checked={isShown}
            disabled={isShown && shown.length === 1}
            onCheckedChange={(checked) => show(key, checked === true)}
            onSelect={keepOpen}
          >
            {label}
          </DropdownMenuCheckboxItem>
        )
      })}
      <DropdownMenuSeparator />
      <DropdownMenuCheckboxItem
        data-orvek-drill-share-toggle=""
        checked={question.share === true}
        onCheckedChange={(share) => onQuestionChange({ ...question, share: share === true })}
        onSelect={keepOpen}
      >
        Share of the total
      </DropdownMenuCheckboxItem>
      {question.window && (
        <>
          <DropdownMenuLabel>Compare with</DropdownMenuLabel>
          <DropdownMenuRadioGroup value={question.compare ?? NOTHING} onValueChange={compareWith}>
            <DropdownMenuRadioItem value={NOTHING} onSelect={keepOpen}>
              Nothing
            </DropdownMenuRadioItem>
            {COMPARISONS.map(([word, label]) => (
              <DropdownMenuRadioItem key={word} value={word} data-orvek-drill-compare={word} onSelect={keepOpen}>
                {label}
              </DropdownMenuRadioItem>
            ))}
          </DropdownMenuRadioGroup>
        </>
      )}
    </>
  )
}
