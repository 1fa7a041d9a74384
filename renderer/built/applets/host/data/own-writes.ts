import type { Route } from './routes'

/** Two sources with one target show the same records. Nothing for a source that cannot be written. */
export function targetOf(route: Route | undefined): string | undefined {
  if (route?.kind === 'table') return `table ${route.table.tableId}`
  return route?.kind === 'entity' ? `entity ${route.entity.token}` : undefined
}
