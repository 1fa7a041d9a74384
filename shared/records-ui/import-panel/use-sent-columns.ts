import type { TableField } from '@quendal/records'
import { useEffect, useMemo, useState } from 'react'
import { guessedKind, type NewKind } from './column-kinds'
import type { LinkColumn } from './import-job'
import { isLinkField } from './judge-column'
import type { PlanColumn } from './plan'
import { valuesIn } from './title-column'
import type { ArrangedImport } from './use-arranged-rows'
import { useChoices, useDateColumns, useMatchedNames, useVerdicts } from './use-column-checks'
import type { ImportState } from './use-import-state'
import type { ImportTarget } from './use-import-target'

/** Where each column goes, as what, and what of its values the store would refuse. */
export function useSentColumns(
  { client, fields }: ImportTarget,
  { plan, choices }: ImportState,
  { arranged, dateRows }: ArrangedImport,
  /** Columns that go nowhere become new fields. */
  creates: boolean,
) {
  const { mapping, leftOut } = choices
  const { rows } = arranged
  const columns: readonly PlanColumn[] = plan?.columns ?? []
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
  const newDates = openColumns.flatMap(({ header }) => {
    const kind = kindOf(header)
    return kind === 'date' || kind === 'datetime' ? [{ header, withTime: kind === 'datetime' }] : []
  })
  const dates = useDateColumns(mapped, newDates, rows, dateRows).map((date) => ({
    ...date,
    unread: choices.dates.get(date.header) ?? ('empty' as const),
  }))
  const verdicts = useVerdicts(mapped, rows, options, names, dates)
  const areNamesRead = names.size === links.length || linkError !== undefined
  const isJudged = !verdicts.some(({ isPending }) => isPending)
  const isChecked = useLatch(plan !== undefined && areChoicesRead && areNamesRead && isJudged)
  return {
    columns,
    kindOf,
    /** Of the columns that become new fields. */
    newKinds: new Map(
      openColumns.flatMap(({ header }) => {
        const kind = kindOf(header)
        return kind ? [[header, kind] as const] : []
      }),
    ),
    links,
    names,
    keepNames,
    linkError,
    keepOptions,
    dates,
    verdicts,
    /** Names the cells that would be refused. */
    refusalsKey: verdicts
      .flatMap(({ header, refusals }) => (refusals.length > 0 ? `${header}:${refusals.length}` : []))
      .join('\n'),
    isChecked,
  }
}

export type SentColumns = ReturnType<typeof useSentColumns>

function newLinkField(key: string, label: string, relation_target: string): TableField {
  return { id: '', key, label, type: 'relation', relation_target }
}

/** The buttons wait no longer than this for the checks. Whoever presses before these have ended waits for them then. */
const CHECKS_WITHIN_MS = 2000

/** Becomes true as soon as `isSet` is, or when the time is up, and stays true. */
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
