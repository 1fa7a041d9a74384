import { holdSelfReload } from '@quendal/kit/self-reload-holds'
import { noteUnsaved } from '@quendal/kit/unsaved-work'
import type { RefObject } from 'react'
import { createEditSession, type EditSession } from './edit-session'
import type { EditedTable } from './edited-table'
import { keepUnsaved, type UnsavedKeeper } from './keep-unsaved'

type Table = RefObject<EditedTable<never>>

interface Place {
  readonly session: EditSession<never>
  readonly drawn: Set<Table>
  /** Answers for saves that are under way while none is drawn. */
  last: Table
  readonly letGo: () => void
}

/**
 * While something is unsaved, the page asks before it goes, and doesn't reload by itself. Whoever closes its window waits
 * until all is saved, so each time that the page is to go it sends again what the network has kept from being saved.
 */
function holdPage({ pending, saveUnreached }: EditSession<never>): () => void {
  let letGo: (() => void) | undefined
  function hold(): () => void {
    const release = holdSelfReload()
    globalThis.addEventListener?.('beforeunload', saveUnreached)
    return () => {
      release()
      globalThis.removeEventListener?.('beforeunload', saveUnreached)
    }
  }
  const follow = () => {
    const isUnsaved = pending.get().size > 0
    noteUnsaved(pending, isUnsaved)
    if (isUnsaved) letGo ??= hold()
    else {
      letGo?.()
      letGo = undefined
    }
  }
  const stop = pending.subscribe(follow)
  return () => {
    stop()
    noteUnsaved(pending, false)
    letGo?.()
  }
}

/**
 * The changes of tables that aren't saved yet. They belong to whoever made this, and so can outlast a table that isn't
 * drawn for a while, such as while its applet shows another page.
 */
export class EditSessions {
  readonly #places = new Map<string, Place>()

  constructor(private readonly keeperOf?: (id: string) => UnsavedKeeper) {}

  /** The changes of the table with that id. */
  of<Row>(id: string, table: RefObject<EditedTable<Row>>): EditSession<Row> {
    const known = this.#places.get(id)
    if (known) return known.session
    const session: EditSession<never> = createEditSession(() => ([...place.drawn].at(-1) ?? place.last).current)
    const keeper = this.keeperOf?.(id)
    const ends = [holdPage(session), keeper && keepUnsaved(session, keeper)]
    const letGo = () => {
      for (const end of ends) end?.()
    }
    const place: Place = { session, drawn: new Set(), last: table as Table, letGo }
    this.#places.set(id, place)
    return session
  }

  /** The table is drawn, until the answered function is called. */
  noteDrawn<Row>(id: string, table: RefObject<EditedTable<Row>>): () => void {
    const place = this.#places.get(id)
    place?.drawn.add(table as Table)
    return () => {
      if (place?.drawn.delete(table as Table)) place.last = table as Table
    }
  }

  /** Nobody will come back to them. */
  end(): void {
    for (const { letGo } of this.#places.values()) letGo()
    this.#places.clear()
  }
}
