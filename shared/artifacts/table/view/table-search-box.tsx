/*
 * Shows a search button that gives way to a field with a count of the rows found. The query and
 * the open state live in the given view, so the toolbar can react to them as well.
 */
import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { SearchGlyph, XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { useRef } from 'react'
import { flushSync } from 'react-dom'
import type { TableView } from '../rows/use-table-view'

interface TableSearchBoxProps {
  view: TableView
  /** The box is about to open. */
  onOpen(): void
}

/** Searches the rows, also in hidden columns. */
export function TableSearchBox({ view, onOpen }: TableSearchBoxProps) {
  // The longest count is total/total, so 120 rows reserve 7ch for "120/120".
  const { query, setQuery, searchOpen, setSearchOpen, shown, total } = view
  const box = useRef<HTMLSpanElement>(null)
  function close(): void {
    // The search button must be back in the document before the focus moves. Without flushSync the
    // query below would find the close button, which is about to vanish and take the focus with
    // it.
    flushSync(() => {
      setQuery('')
      setSearchOpen(false)
    })
    box.current?.querySelector('button')?.focus()
  }
  return (
    <span ref={box} className="flex min-w-0 items-center gap-1">
      {!searchOpen && (
        <Button
          icon={<SearchGlyph />}
          aria-label="Search this table"
          title="Search this table"
          data-table-search-toggle=""
          onClick={() => {
            // Comes first, so that the toolbar can be measured while its other tools are still
            // there.
            onOpen()
            setSearchOpen(true)
          }}
        />
      )}
      {searchOpen && (
        <span data-table-search="" className="flex min-w-0 items-center gap-1">
          <Input
            autoFocus
            placeholder="Search rows"
            aria-label="Search rows"
            width="md"
            value={query}
            onChange={(event) => setQuery(event.currentTarget.value)}
            onKeyDown={(event) => {
              // An Escape meant for an input method leaves the search open. Any other one stops
              // here, so handlers further out do not act on it too.
              if (event.key !== 'Escape' || isImeKey(event)) return
              event.stopPropagation()
              close()
            }}
          />
          <span
            role="status"
            className="text-footnote text-muted-foreground tabular-nums"
            // Its room is kept, so that the first letter moves nothing.
            style={{ minWidth: `${`${total}/${total}`.length}ch` }}
          >
            {(query !== '' || shown < total) && `${shown}/${total}`}
          </span>
          <Button variant="quiet" icon={<XGlyph />} aria-label="Close search" title="Close search" onClick={close} />
        </span>
      )}
    </span>
  )
}
