import { sha256Of } from '@quendal/kit/sha-256'
import type { RecordsError, TableField } from '@quendal/records'
import type { ImportCounts, ImportOutcome } from '@quendal/records/client/writes/imports'
import { useEffect, useMemo, useRef, useState } from 'react'
import {
  type ImportEnd,
  type ImportFacts,
  keptImport,
  type RowArrangement,
  type StoppedImport,
  stoppedImport,
} from '../import-runs'
import { useRecordsClient, useTable, useTableFields } from '../reads'
import { ownRefusalFromThrown } from '../refusals'
import { useTableRights } from '../rights'
import { arrangeRows, flaggedRows, rowsToWrite, suggestCombination } from './arrange-rows'
import { guessedKind, type NewKind } from './column-kinds'
import { type CellRefusal, choiceIndexFrom, isLinkField } from './judge-column'
import type { LinkChoices } from './linked-names'
import {
  addChoices,
  type DateColumnToWrite,
  type ImportJob,
  type JobPhase,
  type LinkColumn,
  performImport,
} from './perform-import'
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
import { startingMapping, valuesIn } from './title-column'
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
interface Choices {
  readonly mapping: Mapping
  readonly leftOut: ReadonlySet<string>
  readonly titleFromLink?: string | undefined
  readonly combine?: 'combine' | 'each'
  readonly dedupeKey?: string
  readonly onDuplicate: string
  readonly unmapped?: ImportJob['unmapped']
  readonly kinds: ReadonlyMap<string, NewKind>
  readonly dates: ReadonlyMap<string, DateColumnToWrite['unread']>
  readonly links: ReadonlyMap<string, LinkChoices>
  readonly leavesOutFlagged: boolean
  /** The refusals for which emptying the refused cells was switched on. */
  readonly setsAsideFor?: string | undefined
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

const NO_RESULTS: Results = { outcomes: [], notKept: false, setAside: [], columnsAdded: [] }

interface State {
  readonly phase: ImportPhase
  readonly error?: RecordsError | undefined
  readonly plan?: Plan
  readonly facts?: ImportFacts
  readonly stopped?: StoppedImport | undefined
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
        client.importPlan({ table_id: tableId, columns: sampledColumns(parsed) }),
        stoppedImport(client, read),
      ])
      if (!planned.ok) return update({ phase: 'waiting', error: planned.error })
      if (!before.ok) return update({ phase: 'waiting', error: before.error })
      const made = planOf(planned.data)
      update({
        phase: 'ready',
        plan: made,
        stopped: before.data,
        choices: { ...NO_CHOICES, ...startingMapping(made, table.data, fields.data ?? [], parsed.rows) },
      })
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
  const arranged = useMemo(() => arrangeRows(parsed, combinedBy), [parsed, combinedBy])
  const flagged = useMemo(() => flaggedRows(arranged.rows, keptHeaders), [arranged, keptHeaders])
  const arrangement: RowArrangement = stopped?.arrangement ?? {
    ...(combinedBy !== undefined && { combinedBy }),
    leftOut: choices.leavesOutFlagged ? flagged : [],
  }
  const { rows } = arranged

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
  const { options, keepOptions } = useChoices(client, mapped)
  const newDates = openColumns.flatMap(({ header }) => {
    const kind = kindOf(header)
    return kind === 'date' || kind === 'datetime' ? [{ header, withTime: kind === 'datetime' }] : []
  })
  const dates = useDateColumns(mapped, newDates, rows).map((date) => ({
    ...date,
    unread: choices.dates.get(date.header) ?? ('empty' as const),
  }))
  const verdicts = useVerdicts(mapped, rows, options, names, dates)
  const refusalsKey = verdicts.map(({ header, refusals }) => `${header}:${refusals.length}`).join('\n')
  const setsAside = choices.setsAsideFor === refusalsKey

  /** The line of the source's rows that a row to import came from. */
  const lineOf = (line: number) => arranged.lines[line - 1]?.[0] ?? line

  const isStopAsked = useRef(false)
  const work = useRef<Promise<void>>(undefined)
  const settled = useRef({ written: 0, total: 0 })
  useEffect(
    // Whoever removes the panel leaves an import that can go on when they come back.
    () => () => {
      isStopAsked.current = true
    },
    [],
  )

  const total = rows.length - arrangement.leftOut.length

  async function run(again: boolean): Promise<void> {
    if (!plan || !facts) return
    isStopAsked.current = false
    const sent = rowsToWrite(arranged, arrangement)
    const before = stopped?.before?.rows_seen ?? 0
    settled.current = { written: 0, total }
    update({ error: undefined, results: stopped ? { ...results, end: undefined } : NO_RESULTS })
    const job: ImportJob = {
      facts,
      sourceName: name,
      bytes: new TextEncoder().encode(text).length,
      columns,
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
      force: force || again,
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
              ...outcomes.map((outcome) => ({ ...outcome, line: sent[before + outcome.row - 1]?.line ?? outcome.row })),
            ],
          }))
        },
        notKept: () => report({ notKept: true }),
        isStopped: () => isStopAsked.current,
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
        const read = facts && (await stoppedImport(client, facts))
        // Without a network, at least the rows stay as they are arranged.
        const kept = facts && keptImport(facts)
        const left = read?.ok ? read.data : kept && { ...kept, counts: end.counts }
        update({ phase: 'ready', error: end.error, stopped: left })
        return
      }
      case 'unfinished':
        report({ end })
        return update({ phase: 'done', error: end.error })
      case 'finished':
        report({ end, counts: end.counts })
        update({ phase: 'done', stopped: undefined })
        onWrote?.(end.counts.rows_written)
        return
      case 'stopped': {
        const left = facts && (await stoppedImport(client, facts))
        report({ end })
        return update({ phase: 'done', stopped: left?.ok ? left.data : undefined })
      }
      case 'already':
        report({ end })
        return update({ phase: 'done', stopped: undefined })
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
    total,
    results,
    adding: state.adding,
    rows,

    retry: () => void readPlan(),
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
      isStopAsked.current = true
      await work.current
      return settled.current
    },
  }
}

export type ImportPanelState = ReturnType<typeof useImportPanel>

function newLinkField(key: string, label: string, relation_target: string): TableField {
  return { id: '', key, label, type: 'relation', relation_target }
}
