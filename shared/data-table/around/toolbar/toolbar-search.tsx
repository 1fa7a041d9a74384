import { searchFieldName, TableSearchBox } from '@quendal/data-table/around/search/table-search-box'
import { useTypedText } from '@quendal/data-table/around/search/use-typed-text'
import { useTable } from '@quendal/data-table/model/table-model'
import { searchScopes } from '@quendal/data-table/rules/search/search-fields'
import { Button } from '@quendal/design-system/control-button'
import { SearchField } from '@quendal/design-system/fields/field'
import { XGlyph } from '@quendal/icons/glyphs'
import { useMemo, useRef } from 'react'

const PLACEHOLDER = 'Search…'

function ScopedSearch() {
  const { settings, query, rows, columns } = useTable()
  const { searchScopes: given, searchRoles, searchPlaceholder, onSearchChange } = settings.toolbar ?? {}
  const hasRows = rows.loaded.length > 0
  // The first rows say which fields there are.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above.
  const scopes = useMemo(
    () => searchScopes(rows.loaded, columns.all, searchRoles, Array.isArray(given) ? given : []),
    [hasRows, columns.all, searchRoles, given],
  )
  return (
    <TableSearchBox
      value={query.state.search}
      onChange={(search) => {
        query.change({ search })
        onSearchChange?.(search)
      }}
      scope={query.state.searchScope ?? 'all'}
      onScopeChange={(scope) => query.change({ searchScope: scope === 'all' ? undefined : scope })}
      scopes={scopes}
      placeholder={searchPlaceholder ?? PLACEHOLDER}
    />
  )
}

function MatchToggle() {
  const { query } = useTable()
  const isWhole = query.state.searchMatchMode === 'whole_words'
  return (
    <Button
      variant={isWhole ? 'primary' : 'quiet'}
      aria-pressed={isWhole}
      aria-label={`Search match: ${isWhole ? 'whole words' : 'contains text'}`}
      title={isWhole ? 'Whole words — click to match text anywhere' : 'Contains text — click to require whole words'}
      className="shrink-0"
      onClick={() => query.change({ searchMatchMode: isWhole ? 'contains' : 'whole_words' })}
    >
      {isWhole ? 'Whole words' : 'Contains'}
    </Button>
  )
}

interface TextFieldProps {
  value: string
  onChange(text: string): void
  placeholder: string
  label: string
  clearLabel: string
}

/** A field that empties itself by its own button, and keeps the keyboard then. */
function FilterText({ value, onChange, placeholder, label, clearLabel }: TextFieldProps) {
  const field = useRef<HTMLInputElement>(null)
  const [text, type] = useTypedText(value, onChange)
  return (
    <SearchField
      ref={field}
      width="full"
      placeholder={placeholder}
      aria-label={label}
      value={text}
      onChange={({ currentTarget }) => type(currentTarget.value)}
      end={
        text && (
          <Button
            variant="quiet"
            placement="cell-glyph"
            icon={<XGlyph />}
            aria-label={clearLabel}
            title={clearLabel}
            onClick={() => {
              type('')
              field.current?.focus()
            }}
          />
        )
      }
    />
  )
}

/** The search of a table's toolbar; nothing where the table has none. */
export function ToolbarSearch() {
  const { settings, query } = useTable()
  const { customSearch, searchScopes: scopes, searchPlaceholder, searchAriaLabel, ...toolbar } = settings.toolbar ?? {}
  if (customSearch) return customSearch
  if (toolbar.search === false) return null
  if (scopes) return <ScopedSearch />
  const placeholder = searchPlaceholder ?? PLACEHOLDER
  return (
    <div data-orvek-table-search="" className="flex w-full min-w-0 items-center gap-1">
      <FilterText
        value={query.state.search}
        onChange={(search) => {
          query.change({ search })
          toolbar.onSearchChange?.(search)
        }}
        placeholder={placeholder}
        label={searchAriaLabel ?? searchFieldName(placeholder)}
        clearLabel="Clear search"
      />
      {toolbar.searchMatch && <MatchToggle />}
    </div>
  )
}

/** Finds rows that hold any of the words in a fixed set of columns. */
export function AnyOfField() {
  const { settings, query } = useTable()
  const { anyOf } = settings.toolbar ?? {}
  if (!anyOf) return null
  const placeholder = anyOf.placeholder ?? 'Match any of…'
  return (
    <div data-orvek-table-any-of="" className="w-full sm:w-48">
      <FilterText
        value={query.state.anyOf}
        onChange={(text) => {
          query.change({ anyOf: text })
          anyOf.onChange?.(text)
        }}
        placeholder={placeholder}
        label={searchFieldName(placeholder)}
        clearLabel="Clear match-any search"
      />
    </div>
  )
}
