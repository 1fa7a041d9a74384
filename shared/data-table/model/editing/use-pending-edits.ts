import { unsavedTitle } from '@quendal/data/wire/lost-write'
import { useOwnStore } from '@quendal/data-table/model/live/stores'
import type { TableBase } from '@quendal/data-table/model/table-base'
import type { CellAddress, CellPatch } from '@quendal/data-table/rules/cells/cell-patch'
import { cellValue, columnId } from '@quendal/data-table/rules/columns/read-column'
import { cellEditType } from '@quendal/data-table/rules/paste/typed-cell'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import type { Store } from '@quendal/kit/listeners'
import { messageOf } from '@quendal/kit/message-of'
import { toast } from '@quendal/kit/notify'
import { useEffect, useLayoutEffect, useMemo, useState } from 'react'
import type { UnsavedCount } from './edit-session'
import { EditSessions } from './edit-sessions'
import type { EditedTable } from './edited-table'
import { type EditedValues, withValues } from './edited-values'
import { fieldKeyOf } from './field-key'
import { createSavedNotice } from './saved-notice'

export type { EditedValues }

/** Asks one cell to open its editor. */
interface EditRequest extends CellAddress {
  /** Another one for each request. */
  readonly nonce: number
  /** What was typed before the editor had the keyboard. */
  readonly seed: string | null
}

export interface PendingEdits<Row> {
  /** For rows: each reads its own values. */
  readonly store: Store<EditedValues>
  /** Saved values, until their rows come anew. */
  readonly kept: Store<EditedValues>
  readonly unsaved: Store<UnsavedCount>
  readonly request: Store<EditRequest | undefined>
  withEdits(row: Row): Row
  /** A row that has come, or that was changed here and has left the list since. */
  rowOf(rowId: string): Row | undefined
  /** A sentence refuses the value. */
  commit(rowId: string, fieldKey: string, value: unknown): string | undefined
  /** Writes into many cells at once, which were checked before, for whoever tells of it. `isBack` writes former values. */
  write(patches: readonly CellPatch[], isBack: boolean): void
  /** Why the cell doesn't take the value. */
  refusalOf(patch: CellPatch): string | undefined
  /** Of one row, or all. */
  discard(rowId?: string): void
  /** Changes wait for somebody to save them. */
  readonly canSave: boolean
  /** Of one row, or all. */
  save(rowId?: string): void
  /** Some cell of the row can be changed. */
  canEdit(row: Row): boolean
  /** Opens the row's first editor. */
  begin(rowId: string): void
  /** Whether the cell has an editor to open. */
  openEditor(cell: CellAddress, seed: string | null): boolean
  /** An editor has opened in the row, which stays as it is until the answered function is called. */
  noteOpened(rowId: string): () => void
}

function useSession<Row>(base: TableBase<Row>) {
  const { settings, rows, columns } = base
  const { editing, tableId = '' } = settings
  const { loaded, idOf } = rows
  /** A change may take its row out of what the source answers. It can still be undone. */
  const [changed] = useState(() => new Map<string, Row>())
  const rowOf = useMemo(() => {
    let known: ReadonlyMap<string, Row> | undefined
    return (id: string) => {
      known ??= new Map(loaded.map((row) => [idOf(row), row]))
      const row = known.get(id)
      if (row !== undefined && changed.has(id)) changed.set(id, row)
      return row ?? changed.get(id)
    }
  }, [loaded, idOf, changed])
  const columnOf = useMemo(() => new Map(columns.all.map((column) => [fieldKeyOf(column), column])), [columns.all])
  const [savedNotice] = useState(createSavedNotice)
  const table = useLatestRef<EditedTable<Row>>({
    rows: loaded,
    idOf,
    rowOf,
    storedValue(row, key) {
      const column = columnOf.get(key)
      return column && cellValue(row, column)
    },
    autoSave: Boolean(editing?.autoSave && editing.onSave),
    onSave: editing?.onSave && ((changes, all, progress) => editing.onSave?.(changes, all, progress)),
    validate: editing?.validate && ((edit) => editing.validate?.(edit)),
    tellSaved(count) {
      const isAutomatic = editing?.autoSave === true
      savedNotice.tell(isAutomatic && count === 1 ? 'Change saved' : 'Changes saved', isAutomatic)
    },
    tellFailure(failure) {
      toast.error(unsavedTitle(messageOf(failure), 'Not saved'), {
        description: peopleErrorSentence(failure, null, { card: true }),
      })
    },
  })
  const [own] = useState(() => new EditSessions())
  useEffect(() => () => own.end(), [own])
  // A table that shows another one's rows keeps the changes of both apart.
  const sessions = editing?.sessions ?? own
  const session = sessions.of(tableId, table)
  useLayoutEffect(() => sessions.noteDrawn(tableId, table), [sessions, tableId, table])
  // biome-ignore lint/correctness/useExhaustiveDependencies: it compares the rows that have come.
  useLayoutEffect(() => session.rowsCame(), [session, loaded])
  const noteChanged = (rowId: string) => {
    const row = rowOf(rowId)
    if (row !== undefined) changed.set(rowId, row)
  }
  return { session, savedNotice, rowOf, noteChanged }
}

export function usePendingEdits<Row>(base: TableBase<Row>): PendingEdits<Row> {
  const { settings, columns, rows } = base
  const { session, savedNotice, rowOf, noteChanged } = useSession(base)
  const request = useOwnStore<EditRequest | undefined>(() => undefined)
  const isOn = settings.editing?.enabled === true
  const { pending, kept, unsaved } = session

  const editOf = ({ rowId, columnId: id, value }: CellPatch) => {
    const column = columns.byId.get(id)
    return { rowId, fieldKey: column ? fieldKeyOf(column) : id, value }
  }
  const firstEditable = (row: Row) => columns.shown.find((column) => cellEditType(column, row) !== undefined)
  const openEditor = ({ rowId, fieldName }: CellAddress, seed: string | null) => {
    const [row, column] = [rowOf(rowId), columns.byId.get(fieldName)]
    if (!isOn || row === undefined || !column || !cellEditType(column, row)) return false
    const last = request.get()
    const isOpening = last?.rowId === rowId && last.fieldName === fieldName
    // On a busy computer more is typed before the editor takes the keyboard.
    const typed = isOpening && last.seed !== null ? last.seed + (seed ?? '') : seed
    request.set({ rowId, fieldName, seed: typed, nonce: (last?.nonce ?? 0) + 1 })
    return true
  }
  return {
    store: pending,
    kept,
    unsaved,
    request,
    withEdits(row) {
      const id = rows.idOf(row)
      return withValues(withValues(row, kept.get().get(id)), pending.get().get(id))
    },
    rowOf,
    commit(rowId, fieldKey, value) {
      const edit = { rowId, fieldKey, value }
      const refusal = session.refusalOf(edit)
      if (refusal !== undefined) return refusal
      noteChanged(rowId)
      session.write([edit])
      return undefined
    },
    write(patches, isBack) {
      for (const { rowId } of patches) noteChanged(rowId)
      const edits = patches.map((patch) => ({ ...editOf(patch), isTold: true }))
      if (isBack) session.writeBack(edits)
      else session.write(edits)
    },
    refusalOf: (patch) => session.refusalOf(editOf(patch)),
    discard: session.discard,
    canSave: settings.editing?.onSave !== undefined && !settings.editing.autoSave,
    save: session.save,
    canEdit: (row) => isOn && firstEditable(row) !== undefined,
    begin(rowId) {
      const row = rowOf(rowId)
      const column = row === undefined ? undefined : firstEditable(row)
      if (column) openEditor({ rowId, fieldName: columnId(column) }, null)
    },
    openEditor,
    noteOpened(rowId) {
      noteChanged(rowId)
      const ends = [rows.hold(rowId), session.noteOpened(rowId), savedNotice.noteOpened()]
      return () => {
        for (const end of ends) end()
      }
    },
  }
}
