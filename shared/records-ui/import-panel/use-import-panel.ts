import type { TableField } from '@quendal/records'
import type { ImportJob } from './import-job'
import { choiceIndexFrom } from './judge-column'
import { choicesToKeep } from './kept-choices'
import { addChoices } from './perform-import'
import { type ImportSource, NAME_HEADER, titleKeyOf } from './plan'
import { useArrangedRows } from './use-arranged-rows'
import { useImportPlan } from './use-import-plan'
import { useImportRun } from './use-import-run'
import { type ImportPhase, NO_RESULTS, useImportState } from './use-import-state'
import { useImportTarget } from './use-import-target'
import { useSentColumns } from './use-sent-columns'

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

const BUSY: readonly ImportPhase[] = ['reading', 'planning', 'linking', 'declaring', 'writing']

/** All that the import panel knows and does: its plan, the person's choices, and the run. It draws nothing. */
export function useImportPanel(props: ImportPanelProps) {
  const { tableId, source, choicePolicy, force = false } = props
  const target = useImportTarget(tableId)
  const { client, table, fields, rights } = target
  const kept = useImportState()
  const { state, update, choose } = kept
  const { phase, plan, facts, stopped, choices, results } = state
  const readPlan = useImportPlan(props, target, kept)

  const { mapping, leftOut } = choices
  const titleKey = plan && titleKeyOf(plan, table.data)
  const titleHeader =
    choices.titleFromLink ??
    plan?.columns.find(({ header }) => titleKey !== undefined && mapping[header] === titleKey && !leftOut.has(header))
      ?.header
  const arranged = useArrangedRows(source.parsed, state, titleHeader)
  const { combinedBy, arrangement, total } = arranged
  const unmapped = choices.unmapped ?? (rights.admin ? 'create' : 'propose')
  const creates = unmapped === 'create' && rights.admin
  const sent = useSentColumns(target, state, arranged, creates)
  const { columns, links, names, dates, verdicts, refusalsKey } = sent
  const setsAside = choices.setsAsideFor === refusalsKey
  const dedupeKey = choices.dedupeKey ?? (combinedBy !== undefined ? (titleKey ?? '') : '')
  const sendsRefused = arrangement.again !== undefined && stopped?.counts.rows_seen === 0

  const job = (isOnceMore: boolean): ImportJob | undefined =>
    plan &&
    facts && {
      facts,
      sourceName: source.name,
      bytes: new TextEncoder().encode(source.text).length,
      columns,
      knownKeys: plan.fields.map(({ key }) => key),
      leftOut,
      mapping,
      arranged: arranged.arranged,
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
      kinds: sent.newKinds,
      unmapped,
      onDuplicate: choices.onDuplicate,
      dedupeKey,
      force: force || isOnceMore,
      choices: choicesToKeep(choices),
    }
  const run = useImportRun({
    target,
    kept,
    arranged,
    columns: sent,
    sendsRefused,
    job,
    onRunning: props.onRunning,
    onWrote: props.onWrote,
  })

  return {
    ...target,
    ...run,
    phase,
    isBusy: BUSY.includes(phase) || state.adding !== undefined,
    error: state.error ?? sent.linkError,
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
    combination: arranged.combination,
    combines: combinedBy !== undefined,
    flagged: arranged.flagged,
    stopped,
    refused: state.refused,
    isSilent: state.isSilent === true,
    unmapped,
    creates,
    dedupeKey,
    kindOf: sent.kindOf,
    links,
    names,
    dates,
    verdicts,
    setsAside,
    setSetsAside: (on: boolean) => choose({ setsAsideFor: on ? refusalsKey : undefined }),
    /** The line of the source's rows that a row to import came from. */
    lineOf: (line: number) => arranged.arranged.lines[line - 1]?.[0] ?? line,
    /** True once the values are checked, or it took too long. Before, a late note could move the buttons below. */
    isChecked: sent.isChecked,
    total,
    allRows: arranged.allRows,
    sendsRefused,
    /** How many rows are blank or repeat the headers. */
    outCount: arrangement.leftOut.length,
    results,
    adding: state.adding,
    rows: arranged.arranged.rows,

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
      if (read.ok) sent.keepOptions(field.id, choiceIndexFrom(read.data as Parameters<typeof choiceIndexFrom>[0]))
      update({ adding: undefined, ...(!read.ok && { error: read.error }) })
    },
  }
}

export type ImportPanelState = ReturnType<typeof useImportPanel>
