import type { IntoTarget } from '../contract'

const escaped = (part: string) => part.replace(/[\\/]/g, String.raw`\$&`)

/**
 * The name under which a job's run is kept. Each row and field that the job is started for has a run of its own; `key`
 * separates places that would else share one.
 */
export function jobKeepKey(
  alias: string,
  { into, key }: { readonly into?: Pick<IntoTarget, 'source' | 'id' | 'field'>; readonly key?: string } = {},
): string {
  const parts = [alias, ...(into ? [into.source, into.id, into.field] : []), ...(key ? [key] : [])]
  return parts.map(escaped).join('/')
}
