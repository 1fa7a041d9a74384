import { Checkbox } from '@quendal/design-system/checkbox'
import { RegionSkeleton } from '@quendal/design-system/empty-state/region-skeleton'
import { SearchField } from '@quendal/design-system/fields'
import { OptionCombobox } from '@quendal/design-system/option-combobox'
import { foldAccents } from '@quendal/kit/fold-accents'
import { countedNoun } from '@quendal/kit/format'
import { inQuotes } from '@quendal/kit/text-direction'
import { DEFAULT_RELATION_TOKEN } from '@quendal/records/values'
import { tellApartDetails } from '@quendal/records-ui/record-entry/tell-apart'
import { useMemo, useState } from 'react'
import type { AppletColumn, LabelledLink } from '../../contract'
import { useRows } from '../rows/use-rows'
import { useColumns } from '../rows/use-sources'
import { useRowsInPlace } from './rows-in-place'
import type { TableRow } from './rows-table'
import { usePaused } from './use-paused'
import { labelledLinksOf, rowTitleOf, UNTITLED, valueText } from './value-text'

interface LinkPickerProps {
  /** The alias of the source that is linked to. */
  readonly source: string
  /** The column that holds the links. */
  readonly column?: Pick<AppletColumn, 'label'>
  readonly multi?: boolean
  readonly value: unknown
  /** Gets the links in the form in which rows hold them. */
  readonly onValueChange: (links: readonly LabelledLink[]) => void
  /** What the choice is called. */
  readonly name?: string
  readonly placeholder?: string
  readonly disabled?: boolean
}

const FIRST = { pageSize: 500 }
const MOST_FOUND = 50
const MOST_WITHOUT_SEARCH = 8
/** Nobody reads through more choices, and each takes time to draw. */
const MOST_DRAWN = 100
/** The id of the choice "none". */
const NO_LINK = 'none'

/** The rows that can be linked to. While there are more than are here, the store is searched too. */
function useLinkChoices(source: string, query: string, timesOpened: number) {
  const first = useRows(source, FIRST)
  const { columns, status: columnsAre } = useColumns(source)
  // Without its columns no row has a name.
  const isLoading = first.status === 'loading' || columnsAre === 'loading'
  const titleColumn = columns.find(({ title }) => title)
  const sought = query.trim()
  const paused = usePaused(sought)
  const asksStore = first.hasMore && paused !== ''
  // Without a search this asks for the first list again, which has been read already.
  const found = useRows(source, asksStore ? { search: paused, pageSize: MOST_FOUND } : FIRST)
  const [lastFound, setLastFound] = useState(found.rows)
  if (found.status !== 'loading' && lastFound !== found.rows) setLastFound(found.rows)
  const isSearching = first.hasMore && (paused !== sought || found.status === 'loading')

  const offered = useMemo(() => {
    const matches = (row: TableRow) => foldAccents(rowTitleOf(row, titleColumn)).includes(foldAccents(sought))
    const here = first.rows.filter(matches)
    if (!asksStore) return here
    const known = new Set(here.map(({ _id }) => _id))
    // While the store searches, earlier matches stay, so that nothing disappears from under a press.
    return [...here, ...lastFound.filter((row) => !known.has(row._id) && (!isSearching || matches(row)))]
  }, [first.rows, lastFound, titleColumn, sought, asksStore, isSearching])
  // What the store finds comes below, whatever place it has there.
  const inPlace = useRowsInPlace(offered, `${timesOpened} ${sought}`, ({ _id }) => _id)
  const count = first.total ?? first.rows.length
  const error = first.error ?? found.error
  const rows = isLoading ? [] : inPlace.slice(0, MOST_DRAWN)
  const links = rows.map(
    (row): LabelledLink => ({ token: DEFAULT_RELATION_TOKEN, id: row._id, label: rowTitleOf(row, titleColumn) }),
  )
  return {
    links,
    /** For rows of the same name, by id. */
    details: tellApartDetails(rows.map((row) => ({ id: row._id, name: rowTitleOf(row, titleColumn), document: row }))),
    isLoading,
    isSearching,
    count,
    error: error?.message,
    note: count > MOST_DRAWN ? `Type to search all ${countedNoun(count, 'row')}.` : null,
  }
}

type LinkChoices = ReturnType<typeof useLinkChoices>

/** Chooses rows of another source. */
export function LinkPicker(props: LinkPickerProps) {
  const { source, column, multi, value } = props
  const [query, setQuery] = useState('')
  const [timesOpened, setTimesOpened] = useState(0)
  const choices = useLinkChoices(source, query, timesOpened)
  const onOpenChange = (isOpen: boolean) => isOpen && setTimesOpened(timesOpened + 1)
  // The one choice has its field at once, so that whoever types a name before there are any rows is heard.
  if (choices.isLoading && multi) return <RegionSkeleton shape="rows" count={1} />

  const placeholder = props.placeholder ?? `Choose ${column?.label ?? 'a row'}`
  const name = props.name ?? column?.label ?? placeholder
  const Face = multi ? LinkChecklist : LinkChoice
  return (
    <Face
      {...props}
      {...{ choices, query, setQuery, onOpenChange, name, placeholder }}
      chosen={labelledLinksOf(value)}
    />
  )
}

interface FaceProps extends Pick<LinkPickerProps, 'onValueChange' | 'disabled'> {
  readonly choices: LinkChoices
  readonly chosen: readonly LabelledLink[]
  readonly query: string
  readonly setQuery: (query: string) => void
  readonly onOpenChange: (isOpen: boolean) => void
  readonly name: string
  readonly placeholder: string
}

function LinkChoice(props: FaceProps) {
  const { choices, chosen, onValueChange, query, setQuery, onOpenChange, name, placeholder, disabled } = props
  const { links, details, isLoading, isSearching, error, note } = choices
  const [link] = chosen
  const known = new Map([...chosen, ...links].map((one) => [one.id, one.label]))
  known.set(NO_LINK, 'None')
  return (
    <OptionCombobox
      value={link?.id ?? ''}
      onChange={(id) => onValueChange(links.filter((one) => one.id === id))}
      options={[...(link && !query && !isLoading ? [NO_LINK] : []), ...links.map(({ id }) => id)]}
      getLabel={(id) => known.get(id) || (isLoading ? '' : UNTITLED)}
      getDetail={(id) => details.get(id)}
      placeholder={placeholder}
      ariaLabel={name}
      height="control"
      disabled={disabled}
      serverSearch={{ onQueryChange: setQuery, onOpenChange, searching: isLoading || isSearching, error, note }}
    />
  )
}

function LinkChecklist({ choices, chosen, onValueChange, query, setQuery, name, disabled }: FaceProps) {
  const { links, details, isSearching, error, note, count } = choices
  // They stay, or the next row would come under the next press.
  const [unchecked, setUnchecked] = useState<readonly LabelledLink[]>([])
  const isIn = (list: readonly LabelledLink[], { id }: LabelledLink) => list.some((one) => one.id === id)
  const known = [...chosen, ...unchecked.filter((link) => !isIn(chosen, link))]
  const elsewhere = query ? [] : known.filter((link) => !isIn(links, link))
  // A late answer can name a row that was only known as chosen.
  const inPlace = useRowsInPlace([...elsewhere, ...links], query, ({ id }) => id)
  function toggle(link: LabelledLink, isOn: boolean): void {
    if (!isOn) setUnchecked([...unchecked.filter(({ id }) => id !== link.id), link])
    onValueChange(isOn ? [...chosen, link] : chosen.filter(({ id }) => id !== link.id))
  }
  // What cannot be chosen need not be offered.
  if (disabled) return <span className="wrap-anywhere">{valueText(chosen) || '—'}</span>
  return (
    <fieldset aria-label={name} className="flex min-w-0 flex-col gap-2">
      {count > MOST_WITHOUT_SEARCH && (
        <SearchField
          aria-label={`Search ${name}`}
          placeholder="Search…"
          value={query}
          onChange={({ target }) => setQuery(target.value)}
        />
      )}
      {(error || note) && <p className="text-footnote text-muted-foreground">{error ?? note}</p>}
      <div className="flex max-h-60 min-w-0 flex-col gap-1.5 overflow-y-auto p-0.5">
        {inPlace.map((link) => (
          // biome-ignore lint/a11y/noLabelWithoutControl: the checkbox is a control.
          <label key={link.id} className="flex min-w-0 items-center gap-2">
            <Checkbox checked={isIn(chosen, link)} onCheckedChange={(isOn) => toggle(link, isOn === true)} />
            <span className="wrap-anywhere min-w-0">
              {link.label || UNTITLED}
              {details.has(link.id) && <span className="text-muted-foreground"> · {details.get(link.id)}</span>}
            </span>
          </label>
        ))}
        {links.length === 0 && (
          <p className="text-muted-foreground">{isSearching ? 'Searching' : `No match for ${inQuotes(query)}.`}</p>
        )}
      </div>
    </fieldset>
  )
}
