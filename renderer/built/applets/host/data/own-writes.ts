import type { Route } from './routes'

/**
 * Two sources with one target show the same records, so whoever shows one of them is given the rows that are written in the
 * other. Nothing for a source that cannot be written.
 */
export function targetOf(route: Route | undefined): string | undefined {
  if (route?.kind === 'table') return `table ${route.table.tableId}`
  return route?.kind === 'entity' ? `entity ${route.entity.token} of ${route.entity.organizationId}` : undefined
}
