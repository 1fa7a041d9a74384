import { EMPTY_CHOICE } from '@quendal/data-table/rules/filters/column-filter'
import { choiceOf, chosenIn, toggled } from '@quendal/data-table/rules/filters/edit-filters'
import { facetNotice } from '@quendal/data-table/rules/filters/facets'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { useDrawnRows } from '@quendal/design-system/control-select/drawn-rows'
import { SearchField } from '@quendal/design-system/fields/field'
import { keepOneTabStop } from '@quendal/design-system/rows/row-stops'
import { foldAccents } from '@quendal/kit/fold-accents'
import { formatCount } from '@quendal/kit/format'
import { useState } from 'react'
import { ChosenMark, EditorSection } from './editor-parts'
import type { FilterEditorProps } from './editor-props'
import { FacetChip, withoutCount } from './facet-chip'

interface FacetRow {
  readonly value: string
  readonly label: string
  readonly count: number
  readonly isBlank?: boolean
}

/** With fewer values, finding one is quicker by eye. */
const FIND_FROM = 9
const RESERVED_BARS = [70, 55, 80, 45, 65, 50]

function facetRows({ facets, valueLabel }: FilterEditorProps): readonly FacetRow[] {
  const { blank = 0, values = [] } = facets ?? {}
  const blanks = blank > 0 ? [{ value: EMPTY_CHOICE, label: '(empty)', count: blank, isBlank: true }] : []
  return [...blanks, ...values.map(({ value, count }) => ({ value, label: valueLabel?.(value) ?? value, count }))]
}

/** The column's values with their counts. A chosen one finds the rows that it counted. */
export function FacetList(props: FilterEditorProps) {
  const { value, onChange, facets, facetsLoading, facetsError, rowNoun } = props
  const [sought, setSought] = useState('')
  const rows = facetRows(props)
  const typed = value?.kind === 'text' ? value.value : ''
  const needle = foldAccents(sought || typed).trim()
  const shown = rows.filter(({ label }) => foldAccents(label).includes(needle))
  const drawn = useDrawnRows(shown.length)
  const chosen = chosenIn(value)
  const notice = facetsError ?? (facetsLoading ? 'Counting values…' : facets ? facetNotice(facets, rowNoun) : '')

  const press = (pressed: string) => {
    const next = toggled(chosen, pressed)
    onChange(next.length > 0 ? choiceOf(next) : undefined)
  }
  return (
    <div data-orvek-facet-list="">
      <EditorSection
        heading="Values"
        clearLabel="Clear selection"
        onClear={chosen.length > 0 ? () => onChange(undefined) : undefined}
      >
        {rows.length >= FIND_FROM && (
          <SearchField
            width="full"
            data-orvek-filter-autofocus=""
            placeholder="Find a value…"
            aria-label="Find a value"
            value={sought}
            onChange={({ currentTarget }) => setSought(currentTarget.value)}
          />
        )}
        {facetsLoading && rows.length === 0 ? (
          <div aria-hidden className="flex flex-col gap-2.5 px-2 py-1.5">
            {RESERVED_BARS.map((width) => (
              <span
                key={width}
                data-orvek-facet-reserve=""
                className="h-3 rounded-sm bg-fill"
                style={{ width: `${width}%` }}
              />
            ))}
          </div>
        ) : shown.length === 0 ? (
          // Where counting failed, nobody knows that there are none.
          !(facetsError && rows.length === 0) && (
            <p role="status" className="px-2 py-1.5 text-footnote text-muted-foreground">
              {needle && rows.length > 0 ? 'No value matches that.' : 'This column has no values yet.'}
            </p>
          )
        ) : (
          // In a low window the list gives way, so that it alone scrolls, and not the panel around it.
          <div className="max-h-[clamp(6rem,100dvh-22.5rem,15rem)] overflow-y-auto overscroll-contain">
            {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would have a name of its own. */}
            <div role="group" aria-label="Values" ref={keepOneTabStop}>
              {shown.slice(0, drawn.count).map((row) => (
                <FacetButton
                  key={row.value}
                  row={row}
                  isChosen={chosen.includes(row.value)}
                  valueClass={props.valueClass}
                  onPress={press}
                />
              ))}
            </div>
            {drawn.end}
          </div>
        )}
        {notice && (
          <p
            data-orvek-facet-notice=""
            role={facetsError ? 'alert' : undefined}
            className={cn(
              'wrap-anywhere px-1 text-footnote',
              facetsError ? 'text-warning-ink' : 'text-muted-foreground',
            )}
          >
            {notice}
          </p>
        )}
      </EditorSection>
    </div>
  )
}

interface FacetButtonProps extends Pick<FilterEditorProps, 'valueClass'> {
  row: FacetRow
  isChosen: boolean
  onPress(value: string): void
}

function FacetButton({ row: { value, label, count, isBlank }, isChosen, valueClass, onPress }: FacetButtonProps) {
  const chipClass = isBlank ? undefined : valueClass?.(value, withoutCount(label))
  return (
    <Button
      variant="quiet"
      placement="row"
      data-row-size="menu"
      data-row-inset="tight"
      role="checkbox"
      aria-checked={isChosen}
      aria-label={label}
      title={label}
      data-orvek-facet-value={isBlank ? '__blank__' : value}
      takesEveryPress
      onClick={() => onPress(value)}
    >
      <ChosenMark isChosen={isChosen} />
      {chipClass ? (
        <FacetChip label={label} className={chipClass} />
      ) : (
        <span dir="auto" className={cn('min-w-0 truncate', isBlank && 'text-muted-foreground italic')}>
          {label}
        </span>
      )}
      <span data-orvek-facet-count={count} className="ms-auto shrink-0 text-muted-foreground tabular-nums">
        {formatCount(count)}
      </span>
    </Button>
  )
}
