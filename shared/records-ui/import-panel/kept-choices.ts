import { listOf, type Stored, textOr } from '@quendal/data/stored-values'
import type { DateColumnToWrite } from './import-job'
import type { LinkChoices } from './linked-names'

/** What a person chose for rows and cells that the table can't take as they are. */
export interface ValueChoices {
  readonly dedupeKey?: string
  readonly onDuplicate: string
  readonly dates: ReadonlyMap<string, DateColumnToWrite['unread']>
  /** By field key. */
  readonly links: ReadonlyMap<string, LinkChoices>
  /** The refusals for which emptying the refused cells was switched on. */
  readonly setsAsideFor?: string | undefined
}

/** The choices as they are kept beside their import, until it is finished. */
export const choicesToKeep = ({ dedupeKey, onDuplicate, dates, links, setsAsideFor }: ValueChoices): Stored => ({
  dedupeKey,
  onDuplicate,
  setsAsideFor,
  dates: [...dates],
  links: [...links],
})

export function keptChoices({ dedupeKey, onDuplicate, setsAsideFor, dates, links }: Stored): ValueChoices {
  return {
    ...(typeof dedupeKey === 'string' && { dedupeKey }),
    onDuplicate: textOr(onDuplicate, 'skip'),
    setsAsideFor: textOr(setsAsideFor, undefined),
    dates: new Map(listOf(dates) as [string, DateColumnToWrite['unread']][]),
    links: new Map(listOf(links) as [string, LinkChoices][]),
  }
}
