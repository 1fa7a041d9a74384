import { MAY_BE_SAVED } from '@quendal/data/wire/lost-write'
import type { SaveProgress } from '@quendal/data-table/model/settings/editing-settings'
import { createStore } from '@quendal/kit/listeners'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import type { EditedTable } from './edited-table'
import { COMPLAINT, NOTHING_EDITED, withValues } from './edited-values'
import { createKeptValues, isSameRow, type SentField } from './kept-values'

interface CellEdit {
  readonly rowId: string
  readonly fieldKey: string
  readonly value: unknown
  /** Whoever made it tells of it, as of a paste, so that nobody is told again once it has saved itself. */
  readonly isTold?: boolean
}

export interface UnsavedCount {
  /** Of changes that wait for somebody to save them. */
  readonly count: number
  readonly isSaving: boolean
}

/** The unsaved changes of a row, as plain data. */
export interface UnsavedRow<Row> {
  readonly rowId: string
  /** As it stood when its oldest change began. */
  readonly base: Row
  readonly fields: readonly Readonly<{ fieldKey: string; value: unknown; mayBeSaved: boolean }>[]
}

interface PendingField {
  readonly value: unknown
  readonly isTold: boolean
  /** Tells an edit from a later one of the same cell. */
  readonly revision: number
  /** Contested: it was refused, since somebody else had changed the row. Unreached: only the network stood in the way. */
  stage: 'waiting' | 'saving' | 'failed' | 'contested' | 'unreached'
  /** Nobody but a person tries again, unless only the network stood in the way. */
  hasFailed: boolean
  /** A value of the cell was sent, and no answer came. */
  mayBeSaved: boolean
}

/** Who has a save sent: a person, a change, or the page as it is left. */
type Asked = 'by a person' | 'by itself' | 'on leaving'

const valuesOf = (fields: readonly SentField[]) =>
  Object.fromEntries(fields.map(({ fieldKey, value }) => [fieldKey, value]))

/** The failure itself, or its cause, if that has the code. */
const causeWithCode = (failure: unknown, code: string) =>
  [failure, fieldOf(failure, 'cause')].find((one) => fieldOf(one, 'code') === code)

/** The row that somebody else has changed since, if the save was refused for that. */
function changedByOthers(failure: unknown, sent: readonly string[]): string | undefined {
  const refusal = causeWithCode(failure, 'stale_write')
  if (refusal === undefined) return undefined
  const named = textFieldOf(fieldOf(refusal, 'detail'), 'record_id')
  return sent.find((id) => id === named || sent.length === 1)
}

/**
 * The changes of one table that aren't saved yet. Saves of a row go one after another, so that the last value is the one
 * that stays; other rows don't wait for them.
 */
export function createEditSession<Row>(table: () => EditedTable<Row>) {
  const pending = createStore(NOTHING_EDITED, COMPLAINT)
  const kept = createKeptValues(table)
  const unsaved = createStore<UnsavedCount>({ count: 0, isSaving: false }, COMPLAINT)
  const fields = new Map<string, Map<string, PendingField>>()
  /** The rows as they stood when their oldest change began. */
  const bases = new Map<string, Row>()
  const opened = new Map<string, { readonly row: Row; editors: number }>()
  /** Whose save was refused since somebody else had changed the row, until that change has come. */
  const outdated = new Set<string>()
  const busy = new Set<string>()
  let revisions = 0
  let isPumping = false

  function showUnsaved() {
    const { autoSave } = table()
    let count = 0
    let isSaving = false
    for (const row of fields.values()) {
      for (const { hasFailed, stage } of row.values()) {
        if (autoSave && !hasFailed) continue
        count++
        isSaving ||= stage === 'saving'
      }
    }
    const now = unsaved.get()
    if (now.count !== count || now.isSaving !== isSaving) unsaved.set({ count, isSaving })
  }

  /** Tells of the rows whose fields have changed. */
  function show(rowIds: Iterable<string>) {
    const next = new Map(pending.get())
    for (const id of rowIds) {
      const row = fields.get(id)
      if (row && row.size > 0) next.set(id, Object.fromEntries([...row].map(([key, { value }]) => [key, value])))
      else {
        next.delete(id)
        fields.delete(id)
        bases.delete(id)
        outdated.delete(id)
      }
    }
    pending.set(next.size === 0 ? NOTHING_EDITED : next)
    showUnsaved()
  }

  function record({ rowId, fieldKey, value, isTold = false }: CellEdit) {
    const row = fields.get(rowId) ?? new Map<string, PendingField>()
    if (row.size === 0) {
      const base = opened.get(rowId)?.row ?? table().rowOf(rowId)
      if (base !== undefined) bases.set(rowId, base)
    }
    const mayBeSaved = row.get(fieldKey)?.mayBeSaved === true
    fields.set(
      rowId,
      row.set(fieldKey, { value, isTold, revision: ++revisions, stage: 'waiting', hasFailed: false, mayBeSaved }),
    )
  }

  /** The person was told of the other's change, so whoever saves again does it on top of that one, and of none after it. */
  function takeOthersChanges() {
    for (const id of outdated) {
      const row = table().rowOf(id)
      if (row === undefined || isSameRow(row, bases.get(id))) continue
      bases.set(id, row)
      outdated.delete(id)
    }
  }

  function rowsToSend(rowIds: Iterable<string>): readonly Row[] {
    const { rows, idOf } = table()
    const changed = new Map([...rowIds].flatMap((id) => (bases.has(id) ? [[id, bases.get(id) as Row]] : [])))
    const handed = rows.map((row) => {
      const id = idOf(row)
      const base = changed.get(id)
      if (base === undefined) return row
      changed.delete(id)
      return base
    })
    // Rows that have left the page meanwhile come last.
    return [...handed, ...changed.values()]
  }

  /** Apart from what isn't saved yet, the cell holds the value. */
  function isStored({ rowId, fieldKey, value }: CellEdit): boolean {
    const { rowOf, storedValue } = table()
    const isSame = (held: unknown) => Object.is(held ?? null, value ?? null)
    const saved = kept.store.get().get(rowId)
    if (saved && Object.hasOwn(saved, fieldKey)) return isSame(saved[fieldKey])
    const row = rowOf(rowId)
    // Until the row comes anew, it doesn't show what was sent without an answer.
    if (fields.get(rowId)?.get(fieldKey)?.mayBeSaved && isSameRow(row, bases.get(rowId))) return false
    return row !== undefined && isSame(storedValue(row, fieldKey))
  }

  /** A save whose answer was lost may have been carried out. Once its row says so, nothing is left to save. */
  function dropStored() {
    const changed = new Set<string>()
    for (const [rowId, row] of fields) {
      if (busy.has(rowId)) continue
      for (const [fieldKey, { value, hasFailed }] of row) {
        if (hasFailed && isStored({ rowId, fieldKey, value }) && row.delete(fieldKey)) changed.add(rowId)
      }
    }
    if (changed.size > 0) show(changed)
  }

  const hasOne = (rowId: string, wanted: PendingField['stage']) =>
    [...(fields.get(rowId)?.values() ?? [])].some(({ stage }) => stage === wanted)
  const waits = (rowId: string) => hasOne(rowId, 'waiting')
  const fieldOf = ({ rowId, fieldKey }: SentField) => fields.get(rowId)?.get(fieldKey)
  const isStillAsked = (one: SentField) => fieldOf(one)?.revision === one.revision

  function isWanted({ hasFailed, stage }: PendingField, asked: Asked): boolean {
    return !hasFailed || asked === 'by a person' || stage === 'unreached'
  }

  function take(rowId: string, asked: Asked): readonly SentField[] {
    const { rowOf, storedValue } = table()
    const row = rowOf(rowId) ?? bases.get(rowId)
    busy.add(rowId)
    const taken = [...(fields.get(rowId) ?? [])].filter(([, field]) => isWanted(field, asked))
    return taken.map(([fieldKey, field]) => {
      field.stage = 'saving'
      const stored = row === undefined ? undefined : storedValue(row, fieldKey)
      return { rowId, fieldKey, value: field.value, isTold: field.isTold, revision: field.revision, stored }
    })
  }

  /** Of values that nobody has written yet: those that are still asked for. What was undone needn't be written back. */
  function stillAsked(unwritten: readonly SentField[]): readonly SentField[] {
    for (const one of unwritten) {
      const field = fieldOf(one)
      const isUndone = field && !isStillAsked(one) && isStored({ ...one, value: field.value })
      if (isUndone) fields.get(one.rowId)?.delete(one.fieldKey)
    }
    return unwritten.filter(isStillAsked)
  }

  async function send(chosen: readonly string[], asked: Asked) {
    const { onSave } = table()
    if (!onSave) return
    /** Of each row that isn't through. */
    const sent = new Map(chosen.map((id) => [id, take(id, asked)]))
    /** The rows of which the host has said that it writes them now. */
    const begun = new Set<string>()
    const changes = Object.fromEntries([...sent].map(([id, ofRow]) => [id, valuesOf(ofRow)]))
    const rows = rowsToSend(chosen)
    let savedCount = 0
    showUnsaved()

    function letGo(rowIds: readonly string[]) {
      for (const id of rowIds) {
        sent.delete(id)
        busy.delete(id)
      }
      show(rowIds)
      if (rowIds.some(waits)) pump()
    }
    function finish(rowIds: readonly string[]) {
      const saved = rowIds.flatMap((id) => sent.get(id) ?? [])
      savedCount += saved.filter(({ isTold }) => !isTold || asked === 'by a person').length
      kept.keep(saved)
      for (const one of saved.filter(isStillAsked)) fields.get(one.rowId)?.delete(one.fieldKey)
      letGo(rowIds)
    }
    function fail(failure: unknown) {
      const savesByRow = begun.size > 0
      const refused = [...sent].flatMap(([id, ofRow]) => (savesByRow && !begun.has(id) ? stillAsked(ofRow) : ofRow))
      const failures: readonly unknown[] = failure instanceof AggregateError ? failure.errors : [failure]
      const isNetworkAlone = failures.every((refusal) => causeWithCode(refusal, 'unreachable'))
      const isLost = failures.some(
        (refusal) => textFieldOf(causeWithCode(refusal, 'unreachable'), 'message') === MAY_BE_SAVED,
      )
      const changed = failures.flatMap((refusal) => changedByOthers(refusal, chosen) ?? [])
      for (const one of refused) {
        const field = fieldOf(one)
        if (!field) continue
        // Also where it was undone meanwhile: the former value is then still to be written.
        field.mayBeSaved ||= isLost && (!savesByRow || begun.has(one.rowId))
        if (!isStillAsked(one)) continue
        field.stage = changed.includes(one.rowId) ? 'contested' : isNetworkAlone ? 'unreached' : 'failed'
        field.hasFailed = true
      }
      for (const id of changed) if (fields.has(id)) outdated.add(id)
      takeOthersChanges()
      letGo([...sent.keys()])
      const isKnown = asked === 'on leaving' && isNetworkAlone
      if (refused.some(fieldOf) && !isKnown) table().tellFailure(failure)
    }
    const progress: SaveProgress = {
      begin(rowId) {
        const ofRow = sent.get(rowId)
        if (!ofRow) return undefined
        begun.add(rowId)
        const wanted = stillAsked(ofRow)
        sent.set(rowId, wanted)
        if (wanted.length > 0) return valuesOf(wanted)
        letGo([rowId])
        return undefined
      },
      end(rowId) {
        if (sent.has(rowId)) finish([rowId])
      },
    }
    try {
      await Promise.resolve()
      await onSave(changes, rows, progress)
      finish([...sent.keys()])
      if (savedCount > 0) table().tellSaved(savedCount)
    } catch (failure) {
      fail(failure)
    }
  }

  /** Sends what waits, as soon as the running code has written all that it writes. */
  function pump() {
    if (isPumping || !table().autoSave) return
    isPumping = true
    queueMicrotask(() => {
      isPumping = false
      const ready = [...fields.keys()].filter((id) => !busy.has(id) && waits(id))
      if (ready.length > 0) void send(ready, 'by itself')
    })
  }

  return {
    pending,
    kept: kept.store,
    unsaved,
    /** An editor has opened in the row: the host is handed the row as the person saw it. */
    noteOpened(rowId: string): () => void {
      const row = table().rowOf(rowId)
      const entry = opened.get(rowId) ?? (row !== undefined ? { row, editors: 0 } : undefined)
      if (!entry) return () => {}
      entry.editors++
      opened.set(rowId, entry)
      return () => {
        entry.editors--
        if (entry.editors === 0) opened.delete(rowId)
      }
    },
    refusalOf({ rowId, fieldKey, value }: CellEdit): string | undefined {
      const { validate, rowOf } = table()
      const row = rowOf(rowId)
      if (!validate || row === undefined) return undefined
      const shown = withValues(row, pending.get().get(rowId))
      return nullIfThrown(() => validate({ row: shown, rowId, columnId: fieldKey, value })) || undefined
    },
    /** Writes the edits, which nobody checks any more. */
    write(edits: readonly CellEdit[]) {
      for (const edit of edits) record(edit)
      show(new Set(edits.map(({ rowId }) => rowId)))
      pump()
    },
    /** Writes former values back. What was never saved is dropped in their place. */
    writeBack(edits: readonly CellEdit[]) {
      for (const edit of edits) {
        const { rowId, fieldKey } = edit
        const field = fields.get(rowId)?.get(fieldKey)
        const isUnsaved = field && field.stage !== 'saving' && isStored(edit)
        // The former value would take back what somebody else has set since.
        if (isUnsaved || field?.stage === 'contested') fields.get(rowId)?.delete(fieldKey)
        else record(edit)
      }
      show(new Set(edits.map(({ rowId }) => rowId)))
      pump()
    },
    /** What may have been saved without an answer is written back. */
    discard(rowId?: string) {
      const { rowOf, storedValue } = table()
      const ids = rowId === undefined ? [...fields.keys()] : [rowId]
      for (const id of ids) {
        const row = rowOf(id) ?? bases.get(id)
        for (const [fieldKey, { mayBeSaved, stage }] of fields.get(id) ?? []) {
          const former = { rowId: id, fieldKey, value: row && storedValue(row, fieldKey) }
          if (row && mayBeSaved && stage !== 'contested' && !isStored(former)) record(former)
          else fields.get(id)?.delete(fieldKey)
        }
      }
      show(ids)
      pump()
    },
    /** Of one row, or all. What else waits in a row that is being saved goes once that is through. */
    save(rowId?: string) {
      const ids = rowId === undefined ? [...fields.keys()] : [rowId]
      const ready = ids.filter((id) => fields.has(id) && !busy.has(id))
      for (const id of ids.filter((one) => busy.has(one))) {
        for (const field of fields.get(id)?.values() ?? []) {
          if (field.stage !== 'saving') Object.assign(field, { stage: 'waiting', hasFailed: false })
        }
      }
      showUnsaved()
      if (ready.length > 0) void send(ready, 'by a person')
    },
    /** Once more, what only the network kept from being saved. The person has been told of that. */
    saveUnreached() {
      const ready = [...fields.keys()].filter((id) => !busy.has(id) && hasOne(id, 'unreached'))
      if (ready.length > 0) void send(ready, 'on leaving')
    },
    unsavedRows(): readonly UnsavedRow<Row>[] {
      return [...bases].map(([rowId, base]) => ({
        rowId,
        base,
        fields: [...(fields.get(rowId) ?? [])].map(([fieldKey, { value, stage, mayBeSaved }]) => {
          return { fieldKey, value, mayBeSaved: mayBeSaved || stage === 'saving' }
        }),
      }))
    },
    /** What an earlier page had not saved when it ended. It waits for the person. */
    bringBack(rows: readonly UnsavedRow<Row>[]) {
      const missing = rows.filter(({ rowId }) => !fields.has(rowId))
      for (const { rowId, base, fields: left } of missing) {
        bases.set(rowId, base)
        const field = { stage: 'failed', hasFailed: true, isTold: false } as const
        fields.set(
          rowId,
          new Map(left.map(({ fieldKey, ...one }) => [fieldKey, { ...field, ...one, revision: ++revisions }])),
        )
      }
      show(missing.map(({ rowId }) => rowId))
      dropStored()
    },
    rowsCame() {
      kept.rowsCame()
      takeOthersChanges()
      dropStored()
    },
  }
}

export type EditSession<Row> = ReturnType<typeof createEditSession<Row>>
