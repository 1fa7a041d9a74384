/*
 * Tells of faults in kind definitions twice over: on the console at once, and to the diagnostics a
 * microtask later. Each reporter shapes its own message and passes it to one shared sender. The
 * only state is a module-wide set of kinds already warned about for want of a schema, which grows
 * until it is reset.
 */
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import type { ConversionProblem } from '../schema'

interface Report {
  readonly source: string
  readonly callSite: string
  readonly message: string
  readonly hint?: string
}

function report(level: 'error' | 'warn', fields: Report): void {
  console[level](`[content_ir] ${fields.message}`)
  // Later, so that the reader of the kinds isn't held up by a host that files it.
  queueMicrotask(() => captureRichContentError({ schema: 'content_ir', relation: 'kind_definition', ...fields }))
}

export function reportDuplicate(kind: string, id: string): void {
  report('error', {
    source: 'data-shape',
    callSite: 'reconstructKindRegistry',
    message: `Duplicate kind slug "${kind}" — ignoring definition ${id}.`,
    hint: 'Kind slugs are globally unique (kind_definition_global_slug_unique). Soft-delete or rename the duplicate.',
  })
}

export function reportConversionErrors(kind: string, problems: readonly ConversionProblem[]): void {
  const errors = problems.filter(({ severity }) => severity === 'error')
  // Problems of a lesser severity, with no error among them, cause no report.
  if (errors.length === 0) return
  // An empty path means the whole schema, so an error there reads "(root): message"; several
  // errors are joined by semicolons into one report.
  const told = errors.map(({ path, message }) => `${path || '(root)'}: ${message}`).join('; ')
  report('error', {
    source: 'content-ir',
    callSite: 'deriveKindSchema',
    message: `Kind "${kind}": emitted_json_schema could not be fully converted — ${told}`,
    hint: "Fix the kind's schema; the field model is derived from it.",
  })
}

const schemaless = new Set<string>()

export const resetSchemalessKindReports = (): void => schemaless.clear()

export function reportSchemaless(kind: string): void {
  // A kind is warned about once per module lifetime, however often it is derived.
  if (schemaless.has(kind)) return
  schemaless.add(kind)
  report('warn', {
    source: 'content-ir',
    callSite: 'deriveKindSchema',
    message: `Kind "${kind}" has NO emitted_json_schema — falling back to the stored field list. That copy is not a contract: it cannot validate a payload, bind an agent's output, or be published. Give the kind a schema.`,
  })
}
