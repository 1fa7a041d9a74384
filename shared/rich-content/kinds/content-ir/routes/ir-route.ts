import { isRecord } from '@quendal/kit/unknown-value'

/** Who draws a structured block, as it stands in the block's metadata. */
export interface IrRoute {
  readonly by: 'db' | 'compiled' | 'generic' | 'directive'
  /** The component or the block type that draws it. */
  readonly key: string
  readonly unverified?: true
  /** Why the generic view draws it, or why a stored component gets a value that failed its schema. */
  readonly reason?: RouteReason
}

export type RouteReason = 'generic-row' | 'inactive' | 'no-component' | 'read-failed' | 'broken-instance'

export const ROUTE_KEY = '__ir_route'

export function readIrRoute(metadata: unknown): IrRoute | null {
  const route = isRecord(metadata) ? metadata[ROUTE_KEY] : undefined
  return isRecord(route) && typeof route.by === 'string' && typeof route.key === 'string'
    ? (route as unknown as IrRoute)
    : null
}
