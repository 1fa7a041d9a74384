import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { messageOf } from '@quendal/kit/message-of'
import { type NoticeId, toast } from '@quendal/kit/notify'
import { holdSelfReload } from '@quendal/kit/self-reload-holds'
import { noteUnsaved } from '@quendal/kit/unsaved-work'
import { type TableCells, writeMarkdownTable } from '@quendal/rich-content/artifacts/editors'
import { tellStaleChange } from '@quendal/rich-content/artifacts/fields/lost-changes'
import { useEffect, useMemo, useRef, useState } from 'react'
import { tableMarkdown } from '../transfer/table-source'
import { cellsOf, type EditedTable, editedTableOf } from './edited-table'
import { withOthersChanges } from './merge'
import { restoreTaken } from './restore'

/** The headers, or one row by its id. */
type TableEditMode = 'none' | 'header' | number

interface WorkingCopy {
  /** The text that the copy was made from. `read` is the table in that text. */
  readonly from: string
  readonly read: TableCells
  readonly table: EditedTable
  /** The newer text of others, once the person was told of it. */
  readonly toldOf?: string
}

interface Session {
  readonly mode: TableEditMode
  /** There is none before the first change. */
  readonly copy?: WorkingCopy
}

export type Change = (table: EditedTable) => EditedTable

interface TableEditing {
  content: string
  read: TableCells
  /** Writes the whole new text. Without it nothing can be edited. */
  onContentChange: ((content: string) => void) | undefined
  /** Told of the table as it is whenever the editing moves on or ends. */
  onSave: ((table: TableCells) => void) | undefined
}

const REST: Session = { mode: 'none' }

/** A table's edit mode. What was changed is only written by "Save", and never lost without a word. */
export function useTableEditing({ content, read, onContentChange, onSave }: TableEditing) {
  const [session, setSession] = useState(REST)
  const base = useMemo(() => editedTableOf(read), [read])
  const working = session.copy?.table ?? base
  const { mode, copy } = session
  const isChanged = copy !== undefined
  const notices = useRef<NoticeId[]>([])

  useEffect(() => {
    if (!isChanged) return
    const owner = {}
    noteUnsaved(owner, true)
    const release = holdSelfReload()
    return () => {
      noteUnsaved(owner, false)
      release()
    }
  }, [isChanged])

  // The view goes away, as when others have made the table something else: whoever edited it can still copy the change.
  const unsaved = useLatestRef(isChanged ? copy : undefined)
  useEffect(
    () => () => {
      if (unsaved.current) tellStaleChange(tableMarkdown(unsaved.current.from, cellsOf(unsaved.current.table)))
    },
    [unsaved],
  )

  /** The buttons change, and what can be undone goes with the edit mode. */
  function leaveMode(): void {
    for (const id of notices.current) toast.dismiss(id)
    notices.current = []
  }

  const setMode = (next: TableEditMode) => setSession((now) => ({ ...now, mode: next }))

  function change(make: Change): void {
    setSession((now) => {
      // The "Undo" of a notice may still be pressed after everything was saved.
      if (now.mode === 'none') return now
      const last = now.copy ?? { from: content, read, table: base }
      const table = make(last.table)
      return table === last.table ? now : { ...now, copy: { ...last, table } }
    })
  }

  /** For changes that remove something: a notice then offers to undo them. */
  function changeWithUndo(make: Change, words: string, description?: string): void {
    const after = make(working)
    const before = working
    if (after === before) return
    change(() => after)
    const undo = () => {
      change((now) => restoreTaken(before, after, now))
      toast.info('Undone')
    }
    notices.current.push(toast.success(words, { description, action: { label: 'Undo', onClick: undo } }))
  }

  function start(next: TableEditMode = 'header'): void {
    if (mode === 'none') leaveMode()
    setMode(next)
  }

  /** Goes on to another row, or to the headers. */
  function moveTo(next: TableEditMode): void {
    if (next === mode) return
    onSave?.(cellsOf(working))
    setMode(next)
  }

  /** What others changed meanwhile is told once. Whoever saves again then puts their own changes into the newer table. */
  function save(): void {
    let saved = working
    if (copy) {
      const isStale = copy.from !== content
      // Nothing could be saved now: either the text can't be written any more, or others have changed it and the person
      // hasn't been told yet.
      if (!onContentChange || (isStale && copy.toldOf !== content)) {
        tellStaleChange(tableMarkdown(copy.from, cellsOf(copy.table)))
        setSession((now) => (now.copy ? { ...now, copy: { ...now.copy, toldOf: content } } : now))
        return
      }
      try {
        if (isStale) saved = withOthersChanges(copy.read, copy.table, read)
        onContentChange(writeMarkdownTable(content, cellsOf(saved)))
      } catch (failure) {
        toast.error(messageOf(failure))
        return
      }
    }
    leaveMode()
    onSave?.(cellsOf(saved))
    setSession(REST)
    toast.success('Table data saved')
  }

  function cancel(): void {
    leaveMode()
    setSession(REST)
    const resume = { label: 'Undo', onClick: () => setSession((now) => (now.mode === 'none' ? session : now)) }
    const notice = toast.info('Edits canceled', isChanged ? { action: resume } : undefined)
    if (isChanged) notices.current.push(notice)
  }

  return { mode, working, isEditing: mode !== 'none', start, moveTo, change, changeWithUndo, save, cancel }
}

export type TableEditor = ReturnType<typeof useTableEditing>
