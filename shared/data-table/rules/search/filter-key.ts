/*
 * Turns a column filter into a text key by bringing it into one comparable form and then writing
 * that as stable JSON, so two filters can be compared as texts.
 */
import type { ColumnFilter } from '@quendal/data-table/rules/filters/column-filter'
import { parseInstant } from '@quendal/kit/format-time'
import { stableJson } from '@quendal/kit/stable-json'

/**
 * A time that parses to nothing stays as it was written, and an absent one stays undefined.
 */
const isoOf = (time: string | undefined) => (time && parseInstant(time)?.toISOString()) || time

function comparable(filter: ColumnFilter): object {
  switch (filter.kind) {
    case 'select': {
      // Without `values`, the single `value` stands as a list of one; otherwise `value` is left
      // out of the key.
      const { kind, value, values = [value], negated = false } = filter
      return { kind, values: [...values].sort(), negated }
    }
    case 'date': {
      const { since, until, anchor } = filter
      return { ...filter, since: isoOf(since), until: isoOf(until), anchor: isoOf(anchor) }
    }
    default:
      return filter
  }
}

/** A text that is the same for filters that ask the same; empty for none. */
export const columnFilterKey = (filter: ColumnFilter | null | undefined): string =>
  filter ? stableJson(comparable(filter)) : ''
