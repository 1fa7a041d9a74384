import { sha256Of } from '@quendal/kit/sha-256'
import type { RecordsError, TableField } from '@quendal/records'
import type { ImportCounts, ImportOutcome } from '@quendal/records/client/writes/imports'
import { useEffect, useMemo, useRef, useState } from 'react'
import {
  type ImportEnd,
  type ImportFacts,
  keptImport,
  NO_ANSWER,
  type RowArrangement,
  refusedBefore,
  type StoppedImport,
  stoppedImport,
} from '../import-runs'
import { useRecordsClient, useTable, useTableFields } from '../reads'
import { ownRefusalFromThrown } from '../refusals'
import { useTableRights } from '../rights'
import { arrangeRows, flaggedRows, rowsToWrite, suggestCombination, withoutLeftOut } from './arrange-rows'
import { guessedKind, type NewKind } from './column-kinds'
import { type CellRefusal, choiceIndexFrom, isLinkField } from './judge-column'
import { choicesToKeep, keptChoices, type ValueChoices } from './kept-choices'
import { addChoices, type ImportJob, type JobPhase, type LinkColumn, performImport } from './perform-import'
import {
  type ImportSource,
  type Mapping,
  NAME_HEADER,
  type Plan,
  type PlanColumn,
  planOf,
  sampledColumns,
  titleKeyOf,
} from './plan'
import { begunMapping, startingMapping, valuesIn } from './title-column'
import { useChoices, useDateColumns, useMatchedNames, useVerdicts } from './use-column-checks'

export interface ImportPanelProps {
  tableId: string
  source: ImportSource
  /** Told how many rows an import wrote. */
  onWrote?(written: number): void
  onDone?(): void
  /** Told when an import begins and when it ends. Meanwhile nothing may change under it. */
  onRunning?(isRunning: boolean): void
  /** How the organization takes new choices: `always_add`, `never_add`, or any other word for asking. */
  choicePolicy?: string
  /** Import the rows although the store knows them, since those that came from them were archived. */
  force?: boolean
}

export type ImportPhase = 'waiting' | 'reading' | 'planning' | 'ready' | JobPhase | 'done'

/** What the person decides. Whatever is missing is still the panel's own suggestion. */
interface Choices extends ValueChoices {
  readonly mapping: Mapping
  readonly leftOut: ReadonlySet<string>
  readonly titleFromLink?: string | undefined
  readonly combine?: 'combine' | 'each'
  readonly unmapped?: ImportJob['unmapped']
  readonly kinds: ReadonlyMap<string, NewKind>
  readonly leavesOutFlagged: boolean
}

const NO_CHOICES: Choices = {
  mapping: {},
  leftOut: new Set(),
  onDuplicate: 'skip',
  kinds: new Map(),
  dates: new Map(),
  links: new Map(),
  leavesOutFlagged: true,
}

/** What an import has come to. */
interface Results {
  readonly outcomes: readonly (ImportOutcome & { readonly line: number })[]
  readonly counts?: ImportCounts
  readonly notKept: boolean
  readonly end?: ImportEnd | undefined
  readonly setAside: readonly CellRefusal[]
  readonly columnsAdded: readonly Readonly<Record<string, unknown>>[]
}

const NO_ROWS: readonly number[] = []

const NO_RESULTS: Results = { outcomes: [], notKept: false, setAside: [], columnsAdded: [] }

interface State {
  readonly phase: ImportPhase
  readonly error?: RecordsError | undefined
  readonly plan?: Plan
  readonly facts?: ImportFacts
  /** The import that goes on, or whose refused rows are sent again. */
  readonly stopped?: StoppedImport | undefined
  /** After an import, its refused rows. */
  readonly refused?: StoppedImport | undefined
  /** The store has not answered for a while. */
  readonly isSilent?: boolean
  readonly choices: Choices
  readonly results: Results
  /** The field whose choices are being added. */
  readonly adding?: string | undefined
}

const BUSY: readonly ImportPhase[] = ['reading', 'planning', 'linking', 'declaring', 'writing']

/** All that the import panel knows and does. It draws nothing. */
export function useImportPanel(props: ImportPanelProps) {
  const { tableId, source, onWrote, onRunning, choicePolicy, force = false } = props
  const client = useRecordsClient()
  const table = useTable(tableId)
  const fields = useTableFields(tableId)
  const rights = useTableRights(table.data)
  const [state, setState] = useState<State>({ phase: 'waiting', choices: NO_CHOICES, results: NO_RESULTS })
  const { phase, plan, facts, stopped, choices, results } = state
  const update = (patch: Partial<State>) => setState((now) => ({ ...now, ...patch }))
  const choose = (patch: Partial<Choices>) => setState((now) => ({ ...now, choices: { ...now.choices, ...patch } }))
  const report = (patch: Partial<Results> | ((now: Results) => Partial<Results>)) =>
    setState((now) => ({
      ...now,
      results: { ...now.results, ...(typeof patch === 'function' ? patch(now.results) : patch) },
    }))

  const { parsed, text, name } = source
  const person = client.config.actor?.user_id

  async function readPlan(): Promise<void> {
    setState({ phase: 'reading', choices: NO_CHOICES, results: NO_RESULTS })
    try {
      const read: ImportFacts = { tableId, digest: await sha256Of(text), ...(person && { person }) }
      update({ phase: 'planning', facts: read })
      const [planned, before] = await Promise.all([
        client.importPlan({
          table_id: tableId,
          columns: sampledColumns(parsed, flaggedRows(parsed.rows, parsed.headers)),
        }),
        stoppedImport(client, read),
      ])
      if (!planned.ok) return update({ phase: 'waiting', error: planned.error })
      if (!before.ok) return update({ phase: 'waiting', error: before.error })
      const made = planOf(planned.data)
      update({
        phase: 'ready',
        plan: made,
        stopped: before.data,
        choices: {
          ...NO_CHOICES,
          ...(before.data?.choices && keptChoices(before.data.choices)),
          ...((before.data && begunMapping(made, before.data)) ??
            startingMapping(made, table.data, fields.data ?? [], parsed.rows)),
        },
      })
      // The fields may have been kept since before some of them were added.
      if (made.fields.some(({ key }) => !fields.data?.some((field) => field.key === key))) fields.reload()
    } catch (error) {
      update({
        phase: 'waiting',
        error: ownRefusalFromThrown(error, 'These rows could not be read.', 'Try again in a moment.'),
      })
    }
  }

  const canRead = table.data !== undefined && fields.data !== undefined
  const readText = useRef<string>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows are read once, as soon as the table is known.
  useEffect(() => {
    if (!canRead || readText.current === text) return
    readText.current = text
    void readPlan()
  }, [canRead, text])

  const columns: readonly PlanColumn[] = plan?.columns ?? []
  const { mapping, leftOut } = choices
  const titleKey = plan && titleKeyOf(plan, table.data)
  const titleHeader =
    choices.titleFromLink ??
    columns.find(({ header }) => titleKey !== undefined && mapping[header] === titleKey && !leftOut.has(header))?.header
  const keptHeaders = useMemo(() => parsed.headers.filter((header) => !leftOut.has(header)), [parsed, leftOut])
  const combination = useMemo(() => {
    const flagged = new Set(flaggedRows(parsed.rows, keptHeaders))
    const rows = parsed.rows.filter((_, index) => !flagged.has(index))
    return suggestCombination({ headers: keptHeaders, rows }, titleHeader)
  }, [parsed, keptHeaders, titleHeader])

  // What an import has begun with stays until it is finished, since it goes on by the number of its rows.
  const combines = combination.namesRepeat && (choices.combine ?? combination.suggestion) === 'combine'
  const combinedBy = stopped ? stopped.arrangement.combinedBy : combines ? titleHeader : undefined
  const wholeRows = useMemo(() => arrangeRows(parsed, combinedBy), [parsed, combinedBy])
  const flagged = useMemo(() => flaggedRows(wholeRows.rows, keptHeaders), [wholeRows, keptHeaders])
  const arrangement: RowArrangement = stopped?.arrangement ?? {
    ...(combinedBy !== undefined && { combinedBy }),
    leftOut: choices.leavesOutFlagged ? flagged : NO_ROWS,
    titleFromLink: choices.titleFromLink,
  }
  const { leftOut: outRows, again } = arrangement
  const arranged = useMemo(
    () => withoutLeftOut(wholeRows, { leftOut: outRows, ...(again && { again }) }),
    [wholeRows, outRows, again],
  )
  const { rows } = arranged
  // A few rows alone may read as dates of another order than all of them did.
  const dateRows = useMemo(
    () => (again ? withoutLeftOut(wholeRows, { leftOut: outRows }).rows : rows),
    [wholeRows, outRows, again, rows],
  )

  const unmapped = choices.unmapped ?? (rights.admin ? 'create' : 'propose')
  const creates = unmapped === 'create' && rights.admin
  const openColumns = creates
    ? columns.filter(({ header }) => !Object.hasOwn(mapping, header) && !leftOut.has(header))
    : []
  const openKey = openColumns.map(({ header }) => header).join('\n')
  // biome-ignore lint/correctness/useExhaustiveDependencies: the open columns are named by their key.
  const guessedKinds = useMemo(
    () =>
      new Map(
        openColumns.map((column) => [
          column.header,
          guessedKind(column, valuesIn(rows, column.header), arranged.many.has(column.header)),
        ]),
      ),
    [openKey, plan, arranged],
  )
  const kindOf = (header: string): NewKind | undefined => choices.kinds.get(header) ?? guessedKinds.get(header)

  const mapped = columns.flatMap(({ header }) => {
    const key = Object.hasOwn(mapping, header) && !leftOut.has(header) ? mapping[header] : undefined
    const field = key === undefined ? undefined : fields.data?.find((one) => one.key === key)
    return field ? [{ header, field }] : []
  })

  const links: readonly LinkColumn[] = [
    ...mapped.filter(({ field }) => isLinkField(field)),
    ...openColumns.flatMap(({ header, label, type, relationTarget, fieldKey }) =>
      type === 'relation' && relationTarget
        ? [{ header, field: newLinkField(fieldKey ?? header, label, relationTarget) }]
        : [],
    ),
  ]
  const { names, keepNames, error: linkError } = useMatchedNames(client, links, rows)
  const { options, keepOptions, isRead: areChoicesRead } = useChoices(client, mapped)
  const isChecked = useLatch(plan !== undefined && areChoicesRead && (names.size === links.length || !!linkError))
  const newDates = openColumns.flatMap(({ header }) => {
    const kind = kindOf(header)
    return kind === 'date' || kind === 'datetime' ? [{ header, withTime: kind === 'datetime' }] : []
  })
  const dates = useDateColumns(mapped, newDates, rows, dateRows).map((date) => ({
    ...date,
    unread: choices.dates.get(date.header) ?? ('empty' as const),
  }))
  const verdicts = useVerdicts(mapped, rows, options, names, dates)
  const refusalsKey = verdicts
    .flatMap(({ header, refusals }) => (refusals.length > 0 ? `${header}:${refusals.length}` : []))
    .join('\n')
  const setsAside = choices.setsAsideFor === refusalsKey

  /** The line of the source's rows that a row to import came from. */
  const lineOf = (line: number) => arranged.lines[line - 1]?.[0] ?? line

  const stop = useRef(new AbortController())
  const work = useRef<Promise<void>>(undefined)
  const settled = useRef({ written: 0, total: 0 })
  useEffect(
    // Whoever removes the panel leaves an import that can go on when they come back.
    () => () => stop.current.abort(),
    [],
  )

  const allRows = rows.length - outRows.length
  const total = again?.length ?? allRows
  const sendsRefused = again !== undefined && stopped?.counts.rows_seen === 0

  async function run(isOnceMore: boolean): Promise<void> {
    if (!plan || !facts) return
    stop.current = new AbortController()
    const sent = rowsToWrite(arranged, arrangement)
    settled.current = { written: 0, total }
    update({ error: undefined, results: stopped && !sendsRefused ? { ...results, end: undefined } : NO_RESULTS })
    const job: ImportJob = {
      facts,
      sourceName: name,
      bytes: new TextEncoder().encode(text).length,
      columns,
      knownKeys: plan.fields.map(({ key }) => key),
      leftOut,
      mapping,
      arranged,
      arrangement,
      titleFromLink: choices.titleFromLink,
      links,
      names,
      linkChoices: choices.links,
      dates,
      verdicts,
      setsAside,
      addsChoices: choicePolicy === 'always_add' && rights.admin,
      creates,
      kinds: new Map(
        openColumns.flatMap(({ header }) => {
          const kind = kindOf(header)
          return kind ? [[header, kind] as const] : []
        }),
      ),
      unmapped,
      onDuplicate: choices.onDuplicate,
      dedupeKey,
      force: force || isOnceMore,
      choices: choicesToKeep(choices),
      stop: stop.current.signal,
    }
    try {
      const end = await performImport(client, job, {
        phase: (next) => update({ phase: next }),
        mapped: (next) => choose({ mapping: next }),
        matched: keepNames,
        columnsAdded: (columnsAdded) => report({ columnsAdded }),
        setAside: (setAside) => report({ setAside }),
        progress: (counts, outcomes) => {
          settled.current = { written: counts.rows_written, total }
          report((now) => ({
            counts,
            outcomes: [
              ...now.outcomes,
              ...outcomes.map((outcome) => ({ ...outcome, line: sent[outcome.row - 1]?.line ?? outcome.row })),
            ],
          }))
        },
        notKept: () => report({ notKept: true }),
        silence: (isSilent) => update({ isSilent }),
      })
      await settle(end)
    } catch (error) {
      update({ phase: 'ready', error: ownRefusalFromThrown(error, 'The import stopped.', 'Try again in a moment.') })
    }
  }

  async function settle(end: ImportEnd): Promise<void> {
    fields.reload()
    switch (end.at) {
      case 'not-begun':
        return update({ phase: 'ready', error: end.error })
      case 'broke-off': {
        // A service that doesn't answer is not asked again until the person goes on.
        const read = facts && end.error !== NO_ANSWER ? await stoppedImport(client, facts) : undefined
        // Without a network, at least the rows stay as they are arranged.
        const kept = facts && keptImport(facts)
        const left = read?.ok ? read.data : kept && { ...kept, counts: end.counts }
        update({ phase: 'ready', error: end.error, stopped: left, refused: undefined })
        return
      }
      case 'unfinished':
        report({ end })
        return update({ phase: 'done', error: end.error })
      case 'finished':
        report({ end, counts: end.counts })
        update({ phase: 'done', stopped: undefined, refused: facts && refusedBefore(facts) })
        onWrote?.(end.counts.rows_written)
        return
      case 'stopped': {
        const left = facts && keptImport(facts)
        report({ end })
        return update({ phase: 'done', stopped: left && { ...left, counts: end.counts }, refused: undefined })
      }
      case 'already':
        report({ end })
        return update({ phase: 'done', stopped: undefined, refused: facts && refusedBefore(facts) })
    }
  }

  const dedupeKey = choices.dedupeKey ?? (combinedBy !== undefined ? (titleKey ?? '') : '')

  return {
    client,
    table,
    fields,
    rights,
    phase,
    isBusy: BUSY.includes(phase) || state.adding !== undefined,
    error: state.error ?? linkError,
    readError: table.error ?? fields.error,
    plan,
    columns,
    mapping,
    leftOut,
    choices,
    choose,
    choicePolicy,
    titleKey,
    titleHeader,
    combination,
    combines: combinedBy !== undefined,
    flagged,
    stopped,
    refused: state.refused,
    isSilent: state.isSilent === true,
    unmapped,
    creates,
    dedupeKey,
    kindOf,
    links,
    names,
    dates,
    verdicts,
    setsAside,
    setSetsAside: (on: boolean) => choose({ setsAsideFor: on ? refusalsKey : undefined }),
    lineOf,
    /** What the values lack is known, so that no late line moves the buttons below it. */
    isChecked,
    total,
    allRows,
    /** Only rows that were refused before are sent, and none of them is in yet. */
    sendsRefused,
    /** How many rows are blank or repeat the headers. */
    outCount: outRows.length,
    results,
    adding: state.adding,
    rows,

    retry: () => void readPlan(),
    /** Shows what the refused rows lack, and sends them alone. Why they were refused stays in view. */
    takeRefused: () =>
      update({
        phase: 'ready',
        stopped: state.refused,
        refused: undefined,
        results: { ...NO_RESULTS, outcomes: results.outcomes },
      }),
    takeAll: () => update({ stopped: undefined, refused: stopped }),
    /** Sends the column to a field, to none, or leaves it out. */
    send(header: string, to: { readonly key: string } | 'nowhere' | 'out') {
      const { [header]: _, ...next }: Record<string, string> = mapping
      // A column that names the rows takes the place of linked names.
      const isTitle = typeof to === 'object' && to.key === next[NAME_HEADER]
      if (isTitle) delete next[NAME_HEADER]
      const isOut = to === 'out'
      choose({
        mapping: typeof to === 'object' ? { ...next, [header]: to.key } : next,
        ...(isTitle && { titleFromLink: undefined }),
        // The same set keeps what was worked out for it.
        ...(isOut !== leftOut.has(header) && {
          leftOut: new Set(isOut ? [...leftOut, header] : [...leftOut].filter((one) => one !== header)),
        }),
      })
    },
    async addNewChoices(field: TableField, words: readonly string[]): Promise<void> {
      update({ adding: field.id, error: undefined })
      const added = await addChoices(client, field.id, words)
      const read = added.ok ? await client.fieldOptions({ field_id: field.id }) : added
      if (read.ok) keepOptions(field.id, choiceIndexFrom(read.data as Parameters<typeof choiceIndexFrom>[0]))
      update({ adding: undefined, ...(!read.ok && { error: read.error }) })
    },
    runImport(again = false): Promise<void> {
      onRunning?.(true)
      work.current = run(again).finally(() => onRunning?.(false))
      return work.current
    },
    /** The batch that is on its way still lands. Answers what the import has come to. */
    async stopImport(): Promise<{ written: number; total: number }> {
      stop.current.abort()
      await work.current
      return settled.current
    },
  }
}

/** Long enough for a read. Whoever presses before it has ended waits for it then. */
const CHECKS_WITHIN_MS = 2000

/** True from the first time on that it is, or after a while. */
function useLatch(isSet: boolean): boolean {
  const [isLatched, setLatched] = useState(isSet)
  if (isSet && !isLatched) setLatched(true)
  useEffect(() => {
    if (isLatched) return
    const timer = setTimeout(setLatched, CHECKS_WITHIN_MS, true)
    return () => clearTimeout(timer)
  }, [isLatched])
  return isLatched
}

export type ImportPanelState = ReturnType<typeof useImportPanel>

function newLinkField(key: string, label: string, relation_target: string): TableField {
  return { id: '', key, label, type: 'relation', relation_target }
}
