import type { ScopeSpec } from '../scope'
import { type StoredFiles, transformedNow } from '../transform'
import { type CodeLinkResult, type LinkOptions, linkCodeGraph } from './link-code-graph'

/**
 * Makes a component of stored files, at once. Prepare them first: compile them by `transformOffThread`, and load what
 * they import by `prepareScope`.
 */
export function linkPreparedCode(
  files: StoredFiles,
  entry: string,
  spec: ScopeSpec,
  options: LinkOptions = {},
): CodeLinkResult {
  const transformed = transformedNow(files, entry, options)
  if (!transformed) {
    const message = `This code was compiled before its off-thread transform finished (${entry}); prepare it first.`
    return { ok: false, error: { code: 'not_prepared', message, retryable: true } }
  }
  return transformed.ok ? linkCodeGraph(transformed.graph, spec, options) : transformed
}
