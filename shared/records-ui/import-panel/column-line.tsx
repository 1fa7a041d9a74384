import { Badge } from '@quendal/design-system/badge'
import { inQuotes, sideBySide } from '@quendal/kit/text-direction'
import type { TableField } from '@quendal/records'
import { fieldKind, fieldTypeLabel } from '@quendal/records/field-kinds'
import { useMemo } from 'react'
import { RefusalNotice } from '../notices'
import { ownRefusal } from '../refusals'
import { answerNumberReader, doubtfulDate, doubtfulNumber, fieldLabel, NUMBER_KINDS } from '../typed-values'
import { doKindsClash, kindLabel, kindOfPlanType, NEW_KINDS, type NewKind } from './column-kinds'
import type { ColumnVerdict } from './judge-column'
import { PickOne } from './pick-one'
import type { PlanColumn } from './plan'
import type { ImportPanelState } from './use-import-panel'
import { WHERE } from './words'

const NOWHERE = ' nowhere'
const OUT = ' out'
const PLANNED = ' planned'

const NOWHERE_WORDS = {
  ignore: '— leave it out —',
  create: '— add it as a new column —',
  propose: '— offer it as a new column —',
}

function destinationsOf({ plan, unmapped, fields }: ImportPanelState, chosen: string | undefined) {
  const labels = new Map(fields.data?.map((field) => [field.key, fieldLabel(field)]))
  const planned = plan?.fields ?? []
  // An import that broke off may have made new fields, of which the plan doesn't know.
  const isNew = chosen !== undefined && !planned.some(({ key }) => key === chosen)
  return [
    { value: NOWHERE, label: NOWHERE_WORDS[unmapped] },
    ...(unmapped === 'ignore' ? [] : [{ value: OUT, label: NOWHERE_WORDS.ignore }]),
    ...planned.map(({ key, label }) => ({ value: key, label: label || labels.get(key) || key })),
    ...(isNew ? [{ value: chosen, label: labels.get(chosen) ?? chosen }] : []),
  ]
}

function KindPick({ panel, column }: { panel: ImportPanelState; column: PlanColumn }) {
  const { header, type } = column
  const kind = panel.kindOf(header)
  const options = NEW_KINDS.map((one) => ({ value: one, label: kindLabel(one) }))
  const planned = kindOfPlanType(type) ? [] : [{ value: PLANNED, label: kindLabel(type) }]
  return (
    <PickOne
      value={kind ?? PLANNED}
      onChange={(picked) => {
        const kinds = new Map(panel.choices.kinds)
        if (picked === PLANNED) kinds.delete(header)
        else kinds.set(header, picked as NewKind)
        panel.choose({ kinds })
      }}
      options={[...planned, ...options]}
      label={`${header} type`}
      plain
      disabled={panel.isBusy}
      attrs={{ 'data-import-kind': header }}
    />
  )
}

function RuleRefusal({ panel, verdict }: { panel: ImportPanelState; verdict: ColumnVerdict }) {
  const [first] = verdict.refusals
  if (!first) return null
  const { header, field, judged, refusals } = verdict
  const count = `${refusals.length} of ${judged} ${judged === 1 ? 'row' : 'rows'}`
  const message = `${count} would be refused by ${fieldLabel(field)}'s rules. ${first.why}`
  const hint = `Send this column somewhere else, fix those rows ${WHERE}, or import the rest and they are listed afterwards.`
  return (
    <div data-import-rule-refusal={header} className="flex flex-col gap-1">
      <RefusalNotice warning error={ownRefusal('refused_by_rule', message, hint)} />
      <p data-import-rule-sample="" className="wrap-anywhere text-footnote text-muted-foreground">
        Row {panel.lineOf(first.line)} {WHERE}: {first.raw}
      </p>
    </div>
  )
}

/** Why the column goes where it goes. */
function reasonOf(panel: ImportPanelState, column: PlanColumn, field: TableField | undefined): string {
  const kind = field ? undefined : panel.kindOf(column.header)
  const isOpen = panel.creates && !field && !panel.leftOut.has(column.header)
  if (isOpen && (kind === 'date' || kind === 'datetime') && kind !== kindOfPlanType(column.type)) {
    return kind === 'date' ? 'Every value reads as a date.' : 'Every value reads as a date; some carry a time.'
  }
  if (field && field.key !== column.fieldKey) {
    return `Goes into ${fieldLabel(field)}, which holds ${fieldTypeLabel(field).toLowerCase()} values.`
  }
  return column.why ?? ''
}

export function ColumnLine({ panel, column }: { panel: ImportPanelState; column: PlanColumn }) {
  const { header, samples, type, isAmbiguous, collides, fieldKey } = column
  const isOut = panel.leftOut.has(header)
  const key = Object.hasOwn(panel.mapping, header) ? panel.mapping[header] : undefined
  const field = panel.fields.data?.find((one) => one.key === key)
  const badgeField = field ?? panel.fields.data?.find((one) => one.key === fieldKey)
  const verdict = panel.verdicts.find((one) => one.header === header)
  const date = panel.dates.find((one) => one.header === header)
  // Any value is a text, so it only looks wrong when the field would refuse it.
  const isTaken = verdict?.isPending || (verdict !== undefined && verdict.judged > 0 && verdict.refusals.length === 0)
  const fits = type === 'text' && isTaken
  const isNew = panel.creates && key === undefined && !isOut
  const reason = reasonOf(panel, column, field)
  const rival = panel.columns.find(
    (one) => one !== column && key !== undefined && panel.mapping[one.header] === key && !panel.leftOut.has(one.header),
  )
  const kind = field ? fieldKind(field) : isNew ? panel.kindOf(header) : undefined
  const { rows } = panel
  const read = date?.read
  const reading = useMemo(() => {
    if (read) return doubtfulDate(read)
    if (!kind || !NUMBER_KINDS.includes(kind)) return undefined
    const cells = rows.map((row) => row[header] ?? '')
    return doubtfulNumber(cells, answerNumberReader(cells, rows))
  }, [read, kind, rows, header])
  const notes = [
    reason,
    reading,
    rival && `${rival.header} goes there too, and a row keeps only one of them.`,
    isAmbiguous && 'Check a date you know before you run this.',
    collides && 'Two columns in this file would make the same column.',
  ].filter(Boolean)
  return (
    <li data-import-column={header} className="flex min-w-0 flex-col gap-1.5 border-t py-2.5 first:border-t-0">
      <div className="flex min-w-0 flex-wrap items-center gap-2 text-callout">
        <span dir="auto" className="wrap-anywhere min-w-0 font-medium">
          {header}
        </span>
        <span className="text-muted-foreground">goes to</span>
        <PickOne
          value={key ?? (isOut && panel.unmapped !== 'ignore' ? OUT : NOWHERE)}
          onChange={(value) =>
            panel.send(header, value === OUT ? 'out' : value === NOWHERE ? 'nowhere' : { key: value })
          }
          options={destinationsOf(panel, key)}
          label={`Where ${header} goes`}
          disabled={panel.isBusy}
          attrs={{ 'data-goes-to': header }}
        />
        {isNew ? (
          <KindPick panel={panel} column={column} />
        ) : (
          <Badge data-import-kind={header}>{badgeField ? fieldTypeLabel(badgeField) : kindLabel(type)}</Badge>
        )}
        {column.unit && <span className="text-muted-foreground">{column.unit}</span>}
      </div>
      {notes.length > 0 && <p className="wrap-anywhere text-footnote text-muted-foreground">{notes.join(' ')}</p>}
      {field && key !== fieldKey && !fits && doKindsClash(type, fieldKind(field)) && (
        <p data-import-kind-mismatch={header} className="text-footnote text-warning-ink">
          These look like {kindLabel(type).toLowerCase()} values — check where this goes.
        </p>
      )}
      {date && date.read.unread.length > 0 && (
        <div className="flex flex-wrap items-center gap-2 text-footnote">
          <span className="wrap-anywhere min-w-0">
            {inQuotes(date.read.unread[0]?.trim() ?? '')} is no date
            {date.read.unread.length > 1 && `, nor are ${date.read.unread.length - 1} more`}. Such cells
          </span>
          <PickOne
            value={date.unread}
            onChange={(value) =>
              panel.choose({
                dates: new Map(panel.choices.dates).set(header, value === 'skip' ? 'skip' : 'empty'),
              })
            }
            options={[
              { value: 'empty', label: 'stay empty' },
              { value: 'skip', label: 'keep their rows out' },
            ]}
            label={`Cells of ${header} that are no dates`}
            disabled={panel.isBusy}
          />
        </div>
      )}
      {verdict && <RuleRefusal panel={panel} verdict={verdict} />}
      {samples.length > 0 && (
        <p className="wrap-anywhere line-clamp-2 text-footnote text-muted-foreground">
          First values: {sideBySide(samples.slice(0, 3))}
        </p>
      )}
    </li>
  )
}
