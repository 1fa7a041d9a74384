/*
 * Draws the quick filters of a table, each a row of choices. ToolbarFacets asks for the table's
 * density to learn where it stands: with one, the choices become a segmented control; without, a
 * group of buttons, the chosen one with a button to clear it. Both put the same label and count
 * into each choice, and a custom facet draws itself. The value lives with the host: a press only
 * calls the facet's onChange, and the new value comes back as a prop.
 */
import type { ChoiceFacet, ChoiceFacetOption, ToolbarFacet } from '@quendal/data-table/model/settings/toolbar-settings'
import { useTableDensity } from '@quendal/data-table/table/look/table-look'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { XGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { NO_VALUE } from '@quendal/kit/no-value'
import { hasEnglishCapitals } from '../../rules/columns/english-capitals'

/**
 * One state goes for the counts of all facets in the row. It matters only for options that have a
 * count: 'pending' puts a skeleton in the number's place, 'failed' the sign for no value.
 */
type FacetCountState = 'known' | 'pending' | 'failed'

interface FacetCountProps {
  option: ChoiceFacetOption
  state: FacetCountState
  /** The room that the count keeps, in characters. */
  slot?: number
}

/** How many rows a choice leaves. */
function FacetCount({ option: { count }, state, slot }: FacetCountProps) {
  // An option without a count stays bare in each state, so neither skeleton nor sign shows for it.
  // Zero is a count and is drawn.
  if (count == null) return null
  return (
    <span
      data-orvek-toolbar-facet-count=""
      style={slot ? { minWidth: `${slot}ch` } : undefined}
      className="inline-block text-start font-normal tabular-nums"
    >
      {state === 'pending' ? <Skeleton className="h-3 w-4" /> : state === 'failed' ? NO_VALUE : formatCount(count)}
    </span>
  )
}

/**
 * The value that counts as no filter: the declared default, else the first option's value. An
 * empty string is kept as a default, since ?? passes over only null and undefined.
 */
const restValue = ({ defaultValue, options }: ChoiceFacet) => defaultValue ?? options[0]?.value ?? ''

/**
 * The space keeps label and number apart in the button's text, so its name reads 'Small 1,200' and
 * not 'Small1,200'.
 */
const OptionLabel = ({ option, state, slot }: FacetCountProps) => (
  <>
    {option.icon}
    {option.label}
    {option.count != null && <> </>}
    <FacetCount option={option} state={state} slot={slot} />
  </>
)

function FacetInTable({ facet, state }: { facet: ChoiceFacet; state: FacetCountState }) {
  const { id, label, value, options, overflow, countSlot } = facet
  return (
    <div data-orvek-toolbar-facet={id} className="flex min-w-0 items-center gap-1.5">
      {label && (
        <span data-orvek-toolbar-facet-label="" className="text-caption text-muted-foreground">
          {label}
        </span>
      )}
      <SegmentedControl
        aria-label={label || id}
        overflow={overflow ?? 'wrap'}
        value={value}
        onValueChange={(next) => facet.onChange(next)}
        data={options.map((option) => ({
          value: option.value,
          ariaLabel: option.ariaLabel,
          label: <OptionLabel option={option} state={state} slot={countSlot} />,
        }))}
      />
    </div>
  )
}

function FacetElsewhere({ facet, state }: { facet: ChoiceFacet; state: FacetCountState }) {
  const { id, label, value, options, overflow = 'wrap', countSlot } = facet
  const rest = restValue(facet)
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't scroll sideways.
    <div
      role="group"
      aria-label={label || id}
      className={cn('flex min-w-0 items-center gap-1', overflow === 'scroll' ? 'overflow-x-auto' : 'flex-wrap')}
    >
      {label && (
        <span className={cn('text-caption text-muted-foreground', hasEnglishCapitals() && 'uppercase')}>{label}</span>
      )}
      {options.map((option) => {
        // The clear button stands beside the chosen option, and only while that isn't the one at
        // rest. A value that matches no option presses none and shows no clear button.
        const isChosen = option.value === value
        return (
          <span key={option.value} className="inline-flex shrink-0 items-center">
            <Button
              size="sm"
              variant={isChosen ? 'primary' : 'outline'}
              aria-label={option.ariaLabel}
              aria-pressed={isChosen}
              onClick={() => facet.onChange(option.value)}
            >
              <OptionLabel option={option} state={state} slot={countSlot} />
            </Button>
            {isChosen && value !== rest && (
              <Button
                size="sm"
                variant="quiet"
                icon={<XGlyph />}
                aria-label={`Clear ${label || option.label} filter`}
                title="Clear this filter"
                onClick={() => facet.onChange(rest)}
              />
            )}
          </span>
        )
      })}
    </div>
  )
}

interface ToolbarFacetsProps {
  facets: readonly ToolbarFacet[]
  countState?: FacetCountState
}

/** Quick filters as rows of choices. */
export function ToolbarFacets({ facets, countState = 'known' }: ToolbarFacetsProps) {
  // The hook is called before the early return, as React needs the same hooks on each render.
  const isInTable = useTableDensity() !== null
  if (facets.length === 0) return null
  const Choices = isInTable ? FacetInTable : FacetElsewhere
  return (
    <div data-orvek-toolbar-facets="" className="flex min-w-0 flex-wrap items-center gap-2">
      {facets.map((facet) =>
        facet.type === 'custom' ? (
          <div key={facet.id} className="contents">
            {facet.render()}
          </div>
        ) : (
          <Choices key={facet.id} facet={facet} state={countState} />
        ),
      )}
    </div>
  )
}
