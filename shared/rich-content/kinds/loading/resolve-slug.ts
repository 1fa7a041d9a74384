/*
 * Picks the loading placeholder for a kind from what the registry knows at the time of the call. A
 * declared slug wins if the library has it; otherwise one is derived from the definition's schema,
 * then from the emitted JSON schema. If neither gives one, the slug is null and the origin tells
 * whether the schema is still on its way.
 */
import { convertEmittedJsonSchema } from '@quendal/content-ir/schema'
import { globalSlot } from '@quendal/kit/global-slot'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'
import { derivedLoadingSlug } from './derived-slug'
import { isKindLoadingSlug, type KindLoadingSlug } from './slugs'

export interface KindLoadingResolution {
  readonly slug: KindLoadingSlug | null
  /** `pending`: the kind's schema is still being read. */
  readonly origin: 'declared' | 'derived' | 'pending' | 'generic'
  /** What the kind declares, when there is no such slug. */
  readonly invalidDeclared?: string
}

const reported = () => globalSlot('quendal.rich-content.kind-loading.reported', () => new Set<string>())

function reportDeclaration(kind: string, declared: string): void {
  // The pair is written as JSON so that its two parts can't run together: "a" with "bc" and "ab"
  // with "c" stay two keys.
  const key = JSON.stringify([kind, declared])
  if (reported().has(key)) return
  reported().add(key)
  const message = `[content-ir] kind "${kind}" declares loading_component "${declared}", which is not in the loading library (kind-loading-slugs). Falling back to the DERIVED loader so the declaration cannot make the render worse — but the declaration is a defect: fix the row or add "${declared}" to the library.`
  console.error(message)
  captureRichContentError({
    source: 'content-ir',
    message,
    relation: kind,
    callSite: 'resolveLoadingSlugForKind',
    hint: 'kind_definition.metadata.loading_component must name a slug from KIND_LOADING_SLUGS.',
    raw: { kind, declared },
  })
}

/** The placeholder of a kind: the one that it declares, else one that suits its fields. */
export function resolveLoadingSlugForKind(kind: string | null | undefined): KindLoadingResolution {
  if (!kind) return { slug: null, origin: 'generic' }
  const declared = kindRegistry.getDeclaredLoadingComponent(kind)?.trim()
  // The declaration was trimmed, so " chart " counts as "chart".
  if (isKindLoadingSlug(declared)) return { slug: declared, origin: 'declared' }
  if (declared) reportDeclaration(kind, declared)
  const defect = declared ? { invalidDeclared: declared } : {}
  const slug =
    derivedLoadingSlug(kindRegistry.getDefinition(kind)?.schema) ??
    derivedLoadingSlug(convertEmittedJsonSchema(kind, kindRegistry.getEmittedJsonSchema(kind)).schema)
  if (slug) return { slug, origin: 'derived', ...defect }
  // The inert registry has no states.
  const isPending = !declared && kindRegistry.schemaState?.(kind) === 'pending'
  // A kind with an unknown declaration answers 'generic' here even while its schema is being read,
  // since isPending asks for no declaration at all.
  return { slug: null, origin: isPending ? 'pending' : 'generic', ...defect }
}
