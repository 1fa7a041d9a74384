import { rowWriterOf } from '@quendal/data/query'
import { getOrMake } from '@quendal/data/remember'
import { MAY_BE_SAVED } from '@quendal/data/wire/lost-write'
import { EditSessions } from '@quendal/data-table/model/editing/edit-sessions'
import type { UnsavedKeeper } from '@quendal/data-table/model/editing/keep-unsaved'
import type { EditingSettings } from '@quendal/data-table/model/settings/editing-settings'
import { isEmptyValue } from '@quendal/data-table/rules/values/empty-value'
import { formatCount } from '@quendal/kit/format'
import { messageOf } from '@quendal/kit/message-of'
import { ownValue } from '@quendal/kit/own-value'
import { sameValue } from '@quendal/kit/same-value'
import { stableJson } from '@quendal/kit/stable-json'
import { inOwnDirection, inQuotes } from '@quendal/kit/text-direction'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { staleWriteFacts } from '@quendal/records'
import { writeRebased } from '@quendal/records-ui/versioned-writes'
import { useMemo } from 'react'
import type { AppletColumn } from '../../contract'
import { appletErrorOf } from '../../jobs/refusals'
import { withWriteLimits } from '../../jobs/write-limit'
import { type AppletFrameContext, useFrame } from '../frame/context'
import { readRecord } from '../frame/queries'
import { noteSaved } from '../rows/former-rows'
import { useAliasSource } from '../rows/use-rows'
import { isLinkColumn } from './column-types'
import { type LinkedRows, linkedSourceOf, linkTargetsOf } from './linked-rows'
import type { TableRow } from './rows-table'
import { itemsOf, labelledLinksOf, type RowValues, rowTitleOf, valueText } from './value-text'

/** A pasted block may change hundreds of rows. */
const WRITES_AT_ONCE = 8

/** Refusals of one row, which say nothing about the others. */
const OF_ONE_ROW = [
  'stale_write',
  'refused_by_rule',
  'invalid_argument',
  'not_found',
  'missing_reference',
  'already_exists',
]

/** Why a row was not saved. */
class RowRefusal extends Error {
  override readonly name: string = 'RowRefusal'
}

const CHOICE = '“Save” keeps yours, “Cancel” theirs.'

/** Somebody else has changed the same values of the row. */
class RowContest extends RowRefusal {
  override readonly name = 'RowContest'

  constructor(
    /** What they have done. Its words may be long, or speak of the buttons themselves, so they come last. */
    readonly theirs: string,
    options: ErrorOptions,
  ) {
    super(`${CHOICE} ${theirs}`, options)
  }
}

const MOST_TOLD = 5

/** What a person is told of all rows that were not saved. "Save" writes over each contested one, so none goes unsaid. */
function refusalOfAll(failures: readonly unknown[]): string {
  const contests = failures.filter((failure) => failure instanceof RowContest)
  if (contests.length < 2) return messageOf(contests[0] ?? failures[0])
  const told = contests.slice(0, MOST_TOLD).map(({ theirs }) => theirs)
  return `${formatCount(contests.length)} rows were changed meanwhile: ${CHOICE} ${told.join(' ')}`
}

type VersionedRow = TableRow & { readonly _version?: number }

/** What a person knows of a row besides what its table shows, which may hold an older copy. */
interface KnownRow {
  /** As it was saved here last. Others may have changed values of it that nobody has seen here. */
  readonly saved?: VersionedRow
  /** The values that were saved here, or named as somebody else's, each with the version that has it. */
  readonly values: ReadonlyMap<string, { readonly value: unknown; readonly version: number }>
}

const versionOf = (row: VersionedRow | undefined) => row?._version ?? 0

/** The row as the person sees it, with what they know of newer versions. */
function rowAsKnown(shown: VersionedRow, { values }: KnownRow): VersionedRow {
  // At the same version too: the table already shows what is still on its way, and may be refused.
  const newer = [...values].filter(([, { version }]) => version >= versionOf(shown))
  return { ...shown, ...Object.fromEntries(newer.map(([key, { value }]) => [key, value])) }
}

/** What isn't saved yet outlasts a look at another page of the applet, and so does what is known of its rows. */
interface TableEdits {
  readonly sessions: EditSessions
  readonly known: Map<string, KnownRow>
  /** What was sent and got no answer. Where the store has it, it is no change of somebody else's. */
  readonly lost: Map<string, RowValues>
  /** The ids of linked rows, by the cell and the name that they had in it. */
  readonly meant: Map<string, string>
}

const editsByFrame = new WeakMap<AppletFrameContext['whenGone'], Map<string, TableEdits>>()

function unsavedKeeper(frame: AppletFrameContext, tableId: string): UnsavedKeeper {
  const { kept } = frame
  const name = `unsaved changes of ${tableId}`
  const record = readRecord(frame)
  return {
    async read() {
      const { id } = (await record) ?? {}
      const rows = id && (await kept?.read(id, name))
      return Array.isArray(rows) ? rows : []
    },
    async write(rows) {
      const { id } = (await record) ?? {}
      if (id) await kept?.write(id, name, rows.length > 0 ? rows : undefined)
    },
  }
}

function editsIn(frame: AppletFrameContext, tableId: string): TableEdits {
  const { whenGone } = frame
  const byTable = editsByFrame.get(whenGone) ?? new Map<string, TableEdits>()
  editsByFrame.set(whenGone, byTable)
  return getOrMake(byTable, tableId, () => {
    const sessions = new EditSessions(frame.kept && ((id) => unsavedKeeper(frame, id)))
    whenGone.add(() => sessions.end())
    return { sessions, known: new Map(), lost: new Map(), meant: new Map() }
  })
}

interface EditedColumns {
  /** Keeps the changes of one table apart from those of others. */
  readonly tableId: string
  readonly columns: readonly AppletColumn[]
  readonly linked: LinkedRows
}

/** A link is told by its id alone, or with the name of its row. */
const linkIds = (value: unknown) => itemsOf(value).map((link) => textFieldOf(link, 'id') || link)

/**
 * Saves what people change in the cells of a source. Two who change different values of one row both keep theirs; of one
 * value, the later person is told, and decides.
 */
export function useCellEdits(alias: string, { tableId, columns, linked }: EditedColumns): EditingSettings<TableRow> {
  const frame = useFrame()
  const { queryClient } = frame
  const { sessions, known, lost, meant } = editsIn(frame, tableId)
  const source = useAliasSource(alias)
  return useMemo(() => {
    const writer = rowWriterOf(queryClient, withWriteLimits(source))
    const columnOf = (key: string) => columns.find((column) => column.key === key)
    const nameInCell = (id: string, key: string, name: unknown) => stableJson([id, key, name])
    /**
     * Links are edited by the names of their rows. What is undone or sent again may be older than a name, which another
     * row has got since.
     */
    const storedValue = (id: string, key: string, value: unknown, shown: VersionedRow | undefined) => {
      const column = columnOf(key)
      if (linkedSourceOf(column) === undefined) return value
      for (const there of labelledLinksOf(ownValue({ ...shown }, key))) {
        const { namesakes } = linkTargetsOf(column, linked)
        for (const name of [there.label, namesakes.get(there.id)]) meant.set(nameInCell(id, key, name), there.id)
      }
      if (isEmptyValue(value)) return []
      const name = nameInCell(id, key, value)
      const before = meant.get(name)
      const { all, byName } = linkTargetsOf(column, linked)
      // Where a name alone says nothing, as another row has it too, the cell still goes back to what it led to.
      const link = byName.get(String(value)) ?? all.find((one) => one.id === before)
      if (!link) throw new RowRefusal(`There is no ${inQuotes(String(value))} to choose any more.`)
      meant.set(name, link.id)
      if (before !== undefined && before !== link.id) {
        throw new RowRefusal(`${inQuotes(String(value))} is another row by now. “Save” takes that one, “Cancel” none.`)
      }
      return [link]
    }

    const isSame = (one: unknown, other: unknown, key: string) => {
      const column = columnOf(key)
      return column && isLinkColumn(column) ? sameValue(linkIds(one), linkIds(other)) : sameValue(one, other)
    }

    /** What the other person has done to the same values. */
    function contestSentence(
      error: Parameters<typeof staleWriteFacts>[0],
      patch: RowValues,
      row: VersionedRow,
      title: string,
    ) {
      const contested = staleWriteFacts(error, row._id)?.contested_fields
      if (!contested) return undefined
      const theirs = columns.flatMap((column) => {
        const { key, label } = column
        const value = ownValue(contested, key)
        if (!Object.hasOwn(patch, key) || isSame(value, ownValue(row, key), key)) return []
        const links =
          isLinkColumn(column) && linkTargetsOf(column, linked).all.filter((link) => linkIds(value).includes(link.id))
        const text = valueText(links || value, column)
        return text ? `${inOwnDirection(label)} to ${inQuotes(text)}` : label
      })
      if (theirs.length === 0) return undefined
      return `In ${inQuotes(title)}, somebody set ${theirs.join(', ')}.`
    }

    async function save(id: string, edited: Readonly<Record<string, unknown>>, shown: VersionedRow | undefined) {
      const patch = Object.fromEntries(
        Object.entries(edited).map(([key, value]) => [key, storedValue(id, key, value, shown)]),
      )
      const before = known.get(id)
      const last = before?.saved
      const seen = before && shown ? rowAsKnown(shown, before) : (shown ?? last)
      const isAsSaved = (key: string) => isSame(ownValue({ ...last }, key), ownValue({ ...seen }, key), key)
      // Otherwise a change of somebody else's that came with the last save would count as seen.
      const isSeen = versionOf(last) > versionOf(shown) && Object.keys(patch).every(isAsSaved)
      const own = lost.get(id) ?? {}
      const isSameOrOwn: typeof isSame = (stored, other, key) =>
        isSame(stored, other, key) || (Object.hasOwn(own, key) && isSame(stored, own[key], key))
      const result = await writeRebased(
        { id, patch, version: (isSeen ? last : shown)?._version, seen: seen ?? {}, isSame: isSameOrOwn },
        (baseVersion) => writer.update(id, patch, { baseVersion }),
      )
      const know = (row: RowValues, version: number, saved = last) => {
        const values = Object.keys(patch).map((key) => [key, { value: ownValue(row, key), version }] as const)
        known.set(id, { ...(saved && { saved }), values: new Map([...(before?.values ?? []), ...values]) })
      }
      if (!result.ok) {
        const { error } = result
        if (error.message === MAY_BE_SAVED) lost.set(id, { ...own, ...patch })
        const { message } = appletErrorOf(error)
        if (!seen || !OF_ONE_ROW.includes(error.code)) throw new Error(message, { cause: error })
        const title = rowTitleOf(
          seen,
          columns.find((column) => column.title),
        )
        const facts = staleWriteFacts(error, id)
        if (facts) know(facts.contested_fields, facts.current_version)
        const refusal = `${inQuotes(title)}: ${message}`
        if (error.code !== 'stale_write') throw new RowRefusal(refusal, { cause: error })
        throw new RowContest(contestSentence(error, patch, seen, title) ?? refusal, { cause: error })
      }
      lost.delete(id)
      noteSaved(queryClient, result.data)
      know(result.data, versionOf(result.data), result.data)
    }
    return {
      enabled: true,
      autoSave: true,
      sessions,
      validate({ columnId, value }) {
        const column = columnOf(columnId)
        return column?.required && isEmptyValue(value) ? `${column.label} can't be empty.` : undefined
      },
      async onSave(changes, rows, progress) {
        const shown = new Map(rows.map((row) => [row._id, row]))
        const failures: unknown[] = []
        let isCut = false
        const ids = Object.keys(changes).values()
        async function saveInTurn() {
          for (const id of ids) {
            const patch = progress.begin(id)
            try {
              if (patch) await save(id, patch, shown.get(id))
              progress.end(id)
            } catch (failure) {
              failures.push(failure)
              isCut ||= !(failure instanceof RowRefusal)
            }
            if (isCut) return
          }
        }
        await Promise.all(Array.from({ length: WRITES_AT_ONCE }, saveInTurn))
        const [first] = failures
        if (failures.length > 1) throw new AggregateError(failures, refusalOfAll(failures), { cause: first })
        if (first) throw first
      },
    }
  }, [queryClient, source, sessions, columns, linked, known, lost, meant])
}
