/*
 * Turns the state of an envelope and its route into a list of problems to show, and searches plain
 * values for the kinds that they name. Problems come in a fixed order: the root's state, the
 * root's residue, each indexed node with its residue, and last the route. Envelopes may be odd
 * below the root, so node indexes, residues and notices are tested before use. The search for
 * kinds needs no envelope, and a second function compares its finds with what an envelope records
 * at the same paths.
 */
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { IrEnvelope } from './envelope'
import { isNotice } from './partial-kind'
import type { IrRoute, RouteReason } from './routes/ir-route'

export interface EnvelopeProblem {
  readonly code: string
  readonly message: string
  /** The key of the value inside the root's that it is about. */
  readonly path?: string
  readonly severity: 'error' | 'warning' | 'info'
}

/**
 * A notice with a code that isn't here counts as a warning.
 */
const SEVERITIES = new Map<string, EnvelopeProblem['severity']>([
  ['parse_error', 'error'],
  ['raw_fallback', 'error'],
  ['partial_unvalidated', 'info'],
])

const ROUTE_PROBLEMS: Readonly<Partial<Record<RouteReason, EnvelopeProblem>>> = {
  inactive: {
    code: 'component_inactive',
    message: 'A component is registered for this shape but is held inactive — activate it to render this properly.',
    severity: 'warning',
  },
  'read-failed': {
    code: 'component_read_failed',
    message: "This shape's component could not be read, so whether it has one is unknown. Try again.",
    severity: 'warning',
  },
  'generic-row': {
    code: 'generic_component_row',
    message: "This shape's registered component IS the generic viewer — a real component still needs to be authored.",
    severity: 'warning',
  },
}

/** What is wrong with a value, for the person who looks at it. */
export function envelopeProblems(
  envelope: IrEnvelope | null | undefined,
  route: IrRoute | null | undefined,
): EnvelopeProblem[] {
  const nodes = Object.entries(isRecord(envelope?.nodeIndex) ? envelope.nodeIndex : {})
  // The route is judged apart from the envelope, so its problem is listed even when there is no
  // envelope. Reasons without an entry add nothing.
  const byRoute = ownValue(ROUTE_PROBLEMS, route?.reason)
  return [
    ...(envelope ? [...rootProblems(envelope), ...residueProblems(envelope.root.residue)] : []),
    ...nodes.flatMap(([path, node]) => {
      const { kind, kindState, residue } = node ?? {}
      // Other nested states add no problem of their own, but the residue is still read.
      const isDegraded = kindState === 'raw' && Boolean(kind)
      const message = `Nested "${kind}" at ${path} failed validation and degraded to plain data.`
      const degraded: EnvelopeProblem = { code: 'nested_degraded_raw', message, path, severity: 'error' }
      return [...(isDegraded ? [degraded] : []), ...residueProblems(residue, path)]
    }),
    ...(byRoute ? [byRoute] : []),
  ]
}

export const hasErrorProblem = (problems: readonly EnvelopeProblem[]): boolean =>
  problems.some(({ severity }) => severity === 'error')

function rootProblems({ root: { status, kind, kindState } }: IrEnvelope): EnvelopeProblem[] {
  const problems: EnvelopeProblem[] = []
  // Tested apart from the kind's state, so a region that broke and also degraded gets both
  // problems.
  if (status === 'error') {
    const message = 'This region hit a fatal parse error — the payload below is what arrived before it broke.'
    problems.push({ code: 'region_error', message, severity: 'error' })
  }
  if (kindState === 'raw' && kind) {
    const message = `This is a "${kind}" shape instance, but it could not be validated against the shape's schema, so it degraded to plain data.`
    problems.push({ code: 'degraded_raw', message, severity: 'error' })
  } else if (kindState === 'pending_schema') {
    const message = `The schema for "${kind}" had not loaded when this region finished.`
    problems.push({ code: 'schema_unavailable', message, severity: 'warning' })
  } else if (kindState === 'unverified' && kind) {
    const message = `No field schema is registered for "${kind}", so this payload could not be checked. The data is shown as it arrived — this is a gap in the shape, not in the content.`
    problems.push({ code: 'schema_unavailable', message, severity: 'warning' })
  }
  return problems
}

function residueProblems(residue: unknown, path?: string): EnvelopeProblem[] {
  if (!isRecord(residue)) return []
  // For the root the path is left out rather than set to undefined.
  const place = path === undefined ? {} : { path }
  const notices = Array.isArray(residue.notices) ? residue.notices.filter(isNotice) : []
  const extra = isRecord(residue.extra) ? Object.keys(residue.extra) : []
  const unknownKeys: EnvelopeProblem = {
    code: 'unknown_keys',
    message: `Keys not in this shape's schema (kept, not lost): ${extra.join(', ')}`,
    ...place,
    severity: 'warning',
  }
  return [
    ...notices.map(({ code, message }) => ({ code, message, ...place, severity: SEVERITIES.get(code) ?? 'warning' })),
    ...(extra.length > 0 ? [unknownKeys] : []),
  ]
}

export interface FoundKind {
  readonly slug: string
  /** The key of the object that names it. */
  readonly path: string
}

const MOST_KINDS = 5
const MOST_VISITS = 2000
const DEEPEST_LEVEL = 8

/** The first kinds that a value names, from the outside in. */
export function kindSlugsInValue(value: unknown, limit = MOST_KINDS): FoundKind[] {
  const found: FoundKind[] = []
  let visits = 0
  const visit = (part: unknown, path: string, level: number) => {
    // The counter is raised after the comparison, so up to 2001 parts are looked at, the outermost
    // value included. That value is at level 0, so a kind eight levels down is found and one nine
    // levels down isn't.
    if (found.length >= limit || visits++ > MOST_VISITS || level > DEEPEST_LEVEL) return
    if (typeof part !== 'object' || part === null) return
    const kind = isRecord(part) ? part[KIND_KEY] : undefined
    const slug = typeof kind === 'string' ? kind.trim() : ''
    if (slug) found.push({ slug, path })
    for (const key in part) {
      // Ends the loop as well, or a long list would still be walked to its end.
      if (visits > MOST_VISITS) return
      if (key === KIND_KEY || !Object.hasOwn(part, key)) continue
      // A parent is noted before its members, and a member's whole inside before the next member.
      // The first item of `items` gets the path `items.0`.
      visit((part as Record<string, unknown>)[key], path ? `${path}.${key}` : key, level + 1)
    }
  }
  visit(value, '', 0)
  return found
}

/** The kinds among those that the envelope doesn't know at their places. */
export function strayKindSlugs(value: unknown, envelope: IrEnvelope | null | undefined, limit?: number): FoundKind[] {
  const index = isRecord(envelope?.nodeIndex) ? envelope.nodeIndex : {}
  const kindAt = (path: string) => {
    if (path === '') return envelope?.root.kind
    return Object.hasOwn(index, path) ? index[path]?.kind : undefined
  }
  // The limit applies before the filter, so kinds that the envelope knows use it up too. Without
  // an envelope, every kind found is a stray.
  return kindSlugsInValue(value, limit).filter(({ slug, path }) => slug !== kindAt(path))
}
