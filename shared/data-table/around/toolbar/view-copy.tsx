import { showsAnswer } from '@quendal/data-table/around/drill/use-table-drill'
import { useInsideTools } from '@quendal/data-table/around/tools/inside-tools'
import { type TableModel, useTable } from '@quendal/data-table/model/table-model'
import { useTableCopy } from '@quendal/data-table/model/use-table-copy'
import { viewCopySettings } from '@quendal/data-table/rules/copy/copy-settings'
import type { ListFacts } from '@quendal/data-table/rules/copy/copy-spec'
import { isLayerComplete } from '@quendal/data-table/rules/filters/layers'
import { columnFilterActive } from '@quendal/data-table/rules/filters/match-column'
import { DeferredCopyButtons, type ReadProgress } from '@quendal/design-system/copy-buttons'
import { useIsGone } from '@quendal/design-system/layers/is-gone'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { countedNoun, pluralNoun } from '@quendal/kit/format'
import { useEffect, useState } from 'react'

/** What waits until no more rows are on their way. Where this goes before, it fails: a file would have the first ones alone. */
function useWhenWhole({ rows }: TableModel<unknown>): () => Promise<void> {
  const isWhole = !rows.isLoadingMore && !rows.isSettling
  const latest = useLatestRef(isWhole)
  const isGone = useIsGone()
  const [waiting] = useState(() => new Set<() => void>())
  // biome-ignore lint/correctness/useExhaustiveDependencies: it ends with each change, and with the table.
  useEffect(
    () => () => {
      for (const goOn of waiting) goOn()
      waiting.clear()
    },
    [isWhole, waiting],
  )
  return async () => {
    if (!latest.current && !isGone.current) await new Promise<void>((goOn) => waiting.add(goOn))
    if (!latest.current && isGone.current) throw new Error('Not all rows had come yet. Try again in a moment.')
  }
}

interface ViewCopyProps {
  /** The rows that are copied in place of all that match. */
  selected?: readonly unknown[]
  /** Which ones these are. */
  extent?: string
}

function copiedRows({ rows, edits }: TableModel<unknown>, chosen: ViewCopyProps['selected']) {
  const shown = chosen ?? rows.matching
  const isEdited = edits.store.get().size > 0 || edits.kept.get().size > 0
  return isEdited ? shown.map((row) => edits.withEdits(row)) : shown
}

/** What the button above all rows takes, where somebody could think of the ticked rows or the groups alone. */
function wholeExtent({ selection, settings }: TableModel<unknown>): string | undefined {
  const { ids, isAllMatching, total } = selection
  const isAnswered = showsAnswer(settings)
  if (!isAnswered && (ids.size === 0 || isAllMatching)) return undefined
  const noun = selection.settings?.noun ?? 'row'
  const all = `All ${total === undefined ? pluralNoun(noun) : countedNoun(total, noun)}`
  return isAnswered ? `${all}, not the groups` : all
}

/** Copies or exports the rows that match, or those that are ticked, as they are when somebody presses it. */
export function ViewCopy({ selected, extent: given }: ViewCopyProps) {
  const table = useTable<unknown>()
  const copy = useTableCopy(table)
  const isInTools = useInsideTools()
  const whenHere = useWhenWhole(table)
  const latestRows = useLatestRef(table.rows)
  /** Every row that matches, read for the file that is about to be written, and what was asked for them. */
  const [whole] = useState((): { rows?: readonly unknown[]; facts?: ListFacts } => ({}))
  const { search, searchMatchMode, anyOf, columnFilters, layeredFilters, sort } = table.query.state
  const facts = {
    search,
    searchMatchMode,
    anyOf,
    filterCount:
      Object.values(columnFilters).filter(columnFilterActive).length + layeredFilters.filter(isLayerComplete).length,
    sort: sort ? `${sort.id}:${sort.direction}` : undefined,
    ...(selected && { scope: 'selected' as const }),
  }
  const settings =
    copy &&
    viewCopySettings({
      spec: copy.spec,
      isDefault: copy.isDefault,
      sourceId: `${copy.sourceId}:${selected ? 'selected' : 'view'}`,
      read: () => ({
        shown: copiedRows(table, selected ?? whole.rows),
        all: whole.rows ?? table.rows.loaded,
        columns: copy.columns(),
        facts: whole.facts ?? facts,
      }),
    })
  const latest = useLatestRef(settings)
  if (!settings) return null
  async function whenWhole(progress: ReadProgress) {
    if (selected) return
    // By the time that the table itself has all rows, it may show those of another customer.
    const { readAll } = table.rows
    if (!readAll) await whenHere()
    const rows = await (readAll ?? latestRows.current.readAll)?.(progress)
    Object.assign(whole, { rows, facts: readAll && facts })
  }
  function sheetRows() {
    const rows = latest.current?.export?.sheetRows?.() ?? []
    Object.assign(whole, { rows: undefined, facts: undefined })
    return rows
  }
  const { human, agent } = settings
  const extent = given ?? wholeExtent(table)
  const buttons = (
    <DeferredCopyButtons
      {...settings}
      {...(extent && { extent })}
      // The rows may come while somebody waits for them.
      {...(human && { human: () => (latest.current?.human ?? human)() })}
      {...(agent && { agent: () => (latest.current?.agent ?? agent)() })}
      export={settings.export && { ...settings.export, sheetRows, whenWhole }}
    />
  )
  const name = selected ? 'Copy or export the selection' : 'Copy or export'
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a look of its own.
    <div role="group" aria-label={name} className={isInTools ? 'flex' : 'inline-flex'}>
      {isInTools ? (
        // The other tools have their names beside them, too. A press on the name presses the button.
        // biome-ignore lint/a11y/noLabelWithoutControl: the button is one.
        <label className="flex min-h-8 w-full cursor-pointer items-center rounded-md pe-3 hover:bg-fill">
          {buttons}
          <span aria-hidden className="-ms-2 font-medium text-foreground">
            {name}
          </span>
        </label>
      ) : (
        buttons
      )}
    </div>
  )
}
