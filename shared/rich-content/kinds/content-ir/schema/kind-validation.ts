/*
 * Checks values against the schema of their kind, which is read from a source and kept for a
 * limited time. Both validate and cachedSchema go through one lookup over a shared map, so a
 * schema read for one serves the other. A lookup gives either an entry with its ready-made check
 * or a reason, and validate turns that reason into a result that is neither checked nor ok. Only
 * an entry leads on to loading the validator and running the check.
 */
import { messageOf } from '@quendal/kit/message-of'
import { type EmittedSchema, loadStructuralValidator, StructuralCheck } from './structural-check'

export interface KindValidation {
  readonly kind: string
  /** Whether a check could be made. */
  readonly checked: boolean
  /**
   * True only together with `checked`, so a value that could not be checked is never reported as
   * ok.
   */
  readonly ok: boolean
  /**
   * Empty when the value is ok; otherwise it holds one text, in which several schema errors may be
   * joined.
   */
  readonly errors: readonly string[]
  /** Why none could be made. */
  readonly degradedReason: DegradedReason | null
}

export type DegradedReason = keyof typeof DEGRADED_TEXTS

export interface KindSchemaSource {
  kindSchema(
    kind: string,
    signal: AbortSignal,
  ): Promise<
    | { readonly schema: EmittedSchema | null; readonly version: string | null }
    | { readonly unavailable: DegradedReason }
  >
}

export interface KindSchemaCache {
  /** Throws only when no kind is named. */
  validate(value: unknown, kind: string, signal?: AbortSignal): Promise<KindValidation>
  /** Nothing when the schema cannot be had, for whatever reason. */
  cachedSchema(kind: string, signal?: AbortSignal): Promise<EmittedSchema | null>
  /** Forgets one kind, or all. */
  invalidate(kind?: string): void
}

/**
 * The keys make up the DegradedReason type, so a new entry here also adds a reason that sources
 * may answer with.
 */
const DEGRADED_TEXTS = {
  kind_not_registered: (kind: string) => `kind "${kind}" is not registered in content_ir.kind_definition`,
  schema_unavailable: (kind: string) => `kind "${kind}" has no emitted_json_schema — nothing to validate against`,
  schema_invalid: (kind: string) => `kind "${kind}" has an uncompilable emitted_json_schema`,
  catalog_unreachable: (kind: string) => `could not read the contract for kind "${kind}"`,
  kind_not_readable: (kind: string) => `the table behind kind "${kind}" cannot be opened by this person`,
}

interface CachedSchema {
  readonly schema: EmittedSchema
  readonly version: string | null
  /**
   * Made once for each reading of the schema and shared by all checks until the entry is replaced.
   */
  readonly check: StructuralCheck
  readonly readAt: number
}

interface Unavailable {
  readonly unavailable: DegradedReason
  readonly detail?: string
}

const DEFAULT_TTL_MS = 30_000

/** Checks values against the schemas of their kinds, each of which it keeps for a short time. */
export function createKindSchemaCache(
  source: KindSchemaSource,
  { cacheTtlMs = DEFAULT_TTL_MS, now = Date.now }: { readonly cacheTtlMs?: number; readonly now?: () => number } = {},
): KindSchemaCache {
  const cached = new Map<string, CachedSchema>()

  async function lookUp(kind: string, signal: AbortSignal): Promise<CachedSchema | Unavailable> {
    const known = cached.get(kind)
    // An entry as old as the limit is still used. An older one stays in the map until a new
    // reading replaces it, but is not returned even if that reading fails.
    if (known && now() - known.readAt <= cacheTtlMs) return known
    try {
      const answer = await source.kindSchema(kind, signal)
      // Reasons are not kept, so the next call asks the source again.
      if ('unavailable' in answer) return { unavailable: answer.unavailable }
      const { schema, version } = answer
      if (!schema) return { unavailable: 'schema_unavailable' }
      // The age counts from the arrival of the answer, so a slow source does not shorten the time
      // an entry is kept.
      const entry = { schema, version, check: new StructuralCheck(schema), readAt: now() }
      cached.set(kind, entry)
      return entry
    } catch (error) {
      return { unavailable: 'catalog_unreachable', detail: messageOf(error) }
    }
  }

  return {
    async validate(value, kind, signal = neverAborted()) {
      // Callers without type checks may pass anything. As the method is async, the error arrives
      // as a rejected promise, before the source is asked.
      if (typeof kind !== 'string' || kind === '') {
        throw new TypeError(`validateAgainstKind: "kind" must be a non-empty slug (received ${typeof kind})`)
      }
      const found = await lookUp(kind, signal)
      if ('unavailable' in found) return degraded(kind, found)

      // Must be awaited before the check, whose `run` gives its outcome synchronously. Kinds
      // without a schema never get this far.
      await loadStructuralValidator()
      const outcome = found.check.run(value)
      if (outcome.ok) return { kind, checked: true, ok: true, errors: [], degradedReason: null }
      const { detail } = outcome
      // The check itself could not be made, which differs from a value that failed. Trouble with
      // the schema gives `schema_invalid`, any other cause `catalog_unreachable`.
      if ('unchecked' in outcome) {
        const unavailable = outcome.unchecked === 'schema' ? 'schema_invalid' : 'catalog_unreachable'
        return degraded(kind, { unavailable, detail })
      }
      return { kind, checked: true, ok: false, errors: [detail], degradedReason: null }
    },

    async cachedSchema(kind, signal = neverAborted()) {
      const found = await lookUp(kind, signal)
      return 'unavailable' in found ? null : found.schema
    },

    invalidate(kind) {
      // Only a missing argument clears everything; an empty string would merely delete that key.
      if (kind === undefined) cached.clear()
      else cached.delete(kind)
    },
  }
}

/**
 * The detail follows the fixed text after a colon, as in `could not read the contract for kind
 * "a": no network`.
 */
function degraded(kind: string, { unavailable, detail }: Unavailable): KindValidation {
  const text = DEGRADED_TEXTS[unavailable](kind)
  return {
    kind,
    checked: false,
    ok: false,
    errors: [detail ? `${text}: ${detail}` : text],
    degradedReason: unavailable,
  }
}

/**
 * Nobody else holds the controller, so this signal cannot fire. It spares the source from handling
 * a missing signal.
 */
const neverAborted = () => new AbortController().signal
