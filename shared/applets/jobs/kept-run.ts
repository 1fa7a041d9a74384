import type { IntoTarget } from '../contract'

const escaped = (part: string) => part.replace(/[\\/]/g, String.raw`\$&`)

/**
 * Under what a job's run is kept. Each place that starts the job for another row, field or purpose has a run of its own;
 * `key` tells apart what nothing else does.
 */
export function jobKeepKey(
  alias: string,
  { into, key }: { readonly into?: Pick<IntoTarget, 'source' | 'id' | 'field'>; readonly key?: string } = {},
): string {
  const parts = [alias, ...(into ? [into.source, into.id, into.field] : []), ...(key ? [key] : [])]
  return parts.map(escaped).join('/')
}
