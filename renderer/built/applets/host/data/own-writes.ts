import type { Route } from './routes'

/** What a write has changed: the records behind a source, however many aliases show them. */
export interface OwnWrite {
  /** Names the table or the type of records. */
  readonly target: string
  /** Null when it is not known which. */
  readonly ids: readonly string[] | null
}

/** Two sources with one target show the same records. Nothing for a source that cannot be written. */
export function targetOf(route: Route | undefined): string | undefined {
  if (route?.kind === 'table') return `table ${route.table.tableId}`
  return route?.kind === 'entity' ? `entity ${route.entity.token}` : undefined
}
