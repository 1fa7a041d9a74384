/*
 * Weaves the archive into a table's settings without changing the objects it was given. The choice
 * in `ArchiveState` reaches the table in three ways: as the rows already picked by the caller, as
 * a facet in the toolbar, and as a value that saved views keep. Row actions lead back into
 * `state.restore`, whose progress and failure return through the same state. What the host set for
 * actions, classes, filters and facets is kept beside the additions.
 */
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import {
  ARCHIVED_SWITCH_LABELS,
  ArchiveFilter,
  type ArchiveFilterValue,
  DEFAULT_ARCHIVE_FILTER,
  toArchiveFilter,
} from '@quendal/design-system/archive-filter'
import { ErrorBox } from '@quendal/design-system/errors'
import type { RowAction } from '@quendal/design-system/table-contexts'
import { Undo2Glyph } from '@quendal/icons/glyphs'

/** Under which saved views keep the choice, beside the host's own filters. */
const VIEW_KEY = 'orvek-archived'

export interface ArchiveState<Row> {
  readonly value: ArchiveFilterValue
  /**
   * Also called when a saved view is applied, not only from the switch.
   */
  choose(value: ArchiveFilterValue): void
  /** Ids of the rows that are on their way back. */
  readonly restoring: ReadonlySet<string>
  restore(row: Row): void
  /** Of the last row that could not be restored. */
  readonly failure: string | undefined
}

type ArchiveCounts = Readonly<Partial<Record<ArchiveFilterValue, number>>>

function ArchiveFacet({
  state,
  counts,
  labels,
  options,
}: {
  /**
   * The facet reads no row, so `never` lets it take the state of a table with rows of any type.
   */
  state: ArchiveState<never>
  counts?: ArchiveCounts
  labels?: ArchiveLabels
  options?: readonly ArchiveFilterValue[]
}) {
  return (
    <div data-orvek-table-archive-filter="" className="flex min-w-0 flex-wrap items-center gap-2">
      <ArchiveFilter
        aria-label="Archived"
        value={state.value}
        onValueChange={state.choose}
        counts={counts}
        labels={{ ...ARCHIVED_SWITCH_LABELS, ...labels }}
        options={options}
      />
      {state.failure && (
        <ErrorBox
          as="span"
          message={`Restore failed: ${state.failure}`}
          operation="Restore archived rows"
          origin="design-system/table-options"
          className="text-destructive-ink text-footnote"
        />
      )}
    </div>
  )
}

type ArchiveLabels = Readonly<Partial<Record<ArchiveFilterValue, string>>>

/** The settings of a table that tells its archived rows from the others. */
export function withArchivedRows<Row>(
  settings: OrvekDataTableProps<Row>,
  state: ArchiveState<Row>,
  /** What is left of the rows, and how many there are of each kind. */
  { rows, counts }: { readonly rows: OrvekDataTableProps<Row>['data']; readonly counts?: ArchiveCounts },
): OrvekDataTableProps<Row> {
  const { archived, getRowId, rowActions, rowClassName, viewFilters, toolbar } = settings
  // Without archive settings the very same object goes back.
  if (!archived) return settings
  const { isArchived, onRestore, labels, options } = archived

  const restoreAction = (row: Row): RowAction => {
    // Looked up by id, so the row stays marked even if the host replaces its object meanwhile.
    const isRestoring = state.restoring.has(getRowId(row))
    return {
      id: 'orvek-restore-archived',
      label: 'Restore',
      icon: Undo2Glyph,
      loading: isRestoring,
      disabled: isRestoring,
      onClick: () => state.restore(row),
    }
  }
  // Later keys override the spread settings, so the order matters. A total of 0, or none, leaves
  // the host's empty state alone.
  return {
    ...settings,
    data: rows,
    // The page that greets newcomers has no way to the archived rows.
    ...(counts?.all && { emptyState: { ...settings.emptyState, frontDoor: undefined, row: false } }),
    ...(isArchived &&
      onRestore && {
        // Restore comes before the host's own actions, and only on archived rows. Without both
        // `isArchived` and `onRestore`, the host's `rowActions` stay as they were.
        rowActions: (row, controls) => [
          ...(isArchived(row) ? [restoreAction(row)] : []),
          ...(rowActions?.(row, controls) ?? []),
        ],
      }),
    ...(isArchived && {
      // Joins whichever classes there are. An empty result becomes `undefined` rather than an
      // empty class.
      rowClassName: (row, index) =>
        [isArchived(row) && 'text-muted-foreground', rowClassName?.(row, index)].filter(Boolean).join(' ') || undefined,
    }),
    viewFilters: {
      ...viewFilters,
      value: { ...viewFilters?.value, [VIEW_KEY]: state.value },
      defaultValue: { ...viewFilters?.defaultValue, [VIEW_KEY]: DEFAULT_ARCHIVE_FILTER },
      // Takes the archive's key out, so the host's `apply` gets only its own filters. A stored
      // value that is no string is read as if none had been kept.
      apply({ [VIEW_KEY]: kept, ...others }) {
        const chosen = toArchiveFilter(typeof kept === 'string' ? kept : undefined)
        // Applying a view with the same choice must not report a change to the host.
        if (chosen !== state.value) state.choose(chosen)
        viewFilters?.apply(others)
      },
    },
    toolbar: {
      ...toolbar,
      facets: [
        {
          id: 'orvek-archived',
          type: 'custom',
          render: () => <ArchiveFacet {...{ state, counts, labels, options }} />,
        },
        ...(toolbar?.facets ?? []),
      ],
    },
  }
}
