/*
 * Turns a JSON text or a value into a directive with its slug, parsed class, noun and items. A
 * value in the retired form first gets a current slug, and from there both forms take the same
 * path. Malformed input throws inside, and decodeDirective turns that into a report and null.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import {
  type DirectiveClass,
  directiveKind,
  isDirectiveNoun,
  isDirectiveSlug,
  kindItemsValue,
  type ParsedDirectiveKind,
  parseDirectiveKind,
} from './grammar'

export type DirectiveItem = Readonly<Record<string, unknown>>

export interface DecodedDirective {
  readonly parsed: ParsedDirectiveKind
  readonly slug: string
  readonly directiveClass: DirectiveClass
  readonly noun: string
  readonly items: readonly DirectiveItem[]
  readonly shell: { readonly __kind: string; readonly items: readonly DirectiveItem[] }
  /** Whether it came in the form that agents no longer write. */
  readonly legacyShell: boolean
}

export class DirectiveDecodeError extends Error {
  override readonly name = 'DirectiveDecodeError'
}

/** How many directives in the retired form this page has met. */
export const legacyShellUses = () => globalSlot('quendal.content-ir.legacy-shell-uses', () => ({ count: 0 }))

const RETIRED_KINDS = ['reference', 'secret', 'validation', 'output_directive', 'function'] as const
type RetiredKind = (typeof RETIRED_KINDS)[number]

/** The directive in a text or a value; nothing when there is none. A malformed one is reported. */
export function decodeDirective(source: unknown, report?: (message: string) => void): DecodedDirective | null {
  const value = typeof source === 'string' ? parseJson(source) : source
  if (!isRecord(value)) return null
  try {
    return decode(value)
  } catch (error) {
    report?.(error instanceof Error ? error.message : 'directive decode failed')
    return null
  }
}

function decode(value: Record<string, unknown>): DecodedDirective | null {
  // A retired shell needs both the version member and a listed kind; its slug is then built from
  // kind and type, and a kind key it may also carry is not read.
  const retired = Object.hasOwn(value, 'orvek_version') ? RETIRED_KINDS.find((kind) => kind === value.kind) : undefined
  const slug = retired ? upgradedSlug(retired, value.type) : value[KIND_KEY]
  // Ordinary kinds such as "task" leave here in silence; past this line the slug claims the
  // directive prefix, so a failed parse is an error.
  if (!isDirectiveSlug(slug)) return null
  const parsed = parseDirectiveKind(slug)
  if (!parsed) {
    throw new DirectiveDecodeError(
      `malformed directive slug ${JSON.stringify(slug)} — it claims the reserved "directive_v" namespace but does not parse as directive_v<version>_<class>_<noun>.`,
    )
  }
  // Items that are not records are dropped, and a missing list becomes an empty one.
  const items = Array.isArray(value.items) ? value.items.filter(isRecord) : []
  const { directiveClass, noun } = parsed
  const shell = kindItemsValue(slug, items)
  return { parsed, slug, directiveClass, noun, items, shell, legacyShell: retired !== undefined }
}

function upgradedSlug(kind: RetiredKind, type: unknown): string {
  const [directiveClass, noun] = retiredMeaning(kind, type)
  if (!isDirectiveNoun(noun)) {
    throw new DirectiveDecodeError(
      `a retired 4-key shell with kind=${JSON.stringify(kind)} type=${JSON.stringify(type)} does not map onto the Kind Directives grammar. Emit the current shell: {"__kind": "directive_v1_<class>_<noun>", "items": [...]}.`,
    )
  }
  // Counted only after the noun has passed, so a refused shell leaves the count as it was.
  legacyShellUses().count++
  return directiveKind(directiveClass, noun)
}

function retiredMeaning(kind: RetiredKind, type: unknown): [DirectiveClass, unknown] {
  // The other retired kinds are class names themselves, so they carry over unchanged.
  if (kind !== 'output_directive' && kind !== 'function') return [kind, type]
  // "update:ticket" gives update and ticket, while "send_mail" has no verb and becomes an action.
  // A type that fits neither, such as "Send mail", goes on as the noun and is refused by the
  // caller.
  const [, verb, noun] = /^(create|update|delete):([a-z][a-z0-9_]*)$/.exec(typeof type === 'string' ? type : '') ?? []
  return verb ? [verb as DirectiveClass, noun] : ['action', type]
}
