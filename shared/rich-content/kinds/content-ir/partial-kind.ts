/*
 * Reads the marker that a block's metadata may hold under PARTIAL_KEY, and turns untyped data into
 * one of three states or null. Checks common to all states come first, then those of the state at
 * hand; a partial marker also needs a root, whose discriminator and residue have readers of their
 * own. A part that must be there and is malformed makes the whole marker null, so callers never
 * get half of one. Results are built from the checked fields, which leaves out unknown members of
 * the marker, but the root's value is passed on as the same object.
 */
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { Discriminator, IrNotice, IrResidue, IrRoot } from './envelope'

/** What the agent service says in a block's metadata about a value that is still arriving. */
export type PartialKindMarker = { readonly v: 1; readonly engine: string; readonly seq: number } & (
  | PartialKind
  /** The block's own text holds the whole value of the kind now. */
  | { readonly state: 'superseded'; readonly kind: string }
  /** The guess was wrong. */
  | {
      readonly state: 'retracted'
      readonly kind: string
      readonly reason: string
      readonly becameKind: string | null
      readonly becameBlockType: string | null
    }
)

/** The kind was guessed from the first part of the value, which comes along as far as it is known. */
interface PartialKind {
  readonly state: 'partial'
  readonly fingerprint: string
  readonly root: IrRoot
}

export const PARTIAL_KEY = '__ir_partial'

/**
 * Null means that there is no marker as well as that it is malformed, and a caller can't tell the
 * two apart. The sequence number only has to be finite; comparing it with earlier ones is left to
 * the caller.
 */
export function readPartialKind(metadata: unknown): PartialKindMarker | null {
  const marker = isRecord(metadata) ? metadata[PARTIAL_KEY] : undefined
  if (!isRecord(marker) || marker.v !== 1) return null
  const { engine, seq, state, kind } = marker
  if (typeof engine !== 'string' || !isFiniteNumber(seq)) return null
  const common = { v: 1, engine, seq } as const
  if (state === 'partial') {
    // This branch stands before the check of the marker's own kind because a partial marker
    // carries its kind in the root. A missing fingerprint becomes an empty text, while a bad root
    // rejects the marker.
    const root = readRoot(marker.root)
    const fingerprint = typeof marker.fingerprint === 'string' ? marker.fingerprint : ''
    return root && { ...common, state, fingerprint, root }
  }
  if (!isName(kind)) return null
  if (state === 'superseded') return { ...common, state, kind }
  const { reason, becameKind, becameBlockType } = marker
  // The two "became" fields may be null or empty texts, but leaving one out gives undefined, which
  // fails. The reason must not be empty.
  const isRetracted =
    state === 'retracted' && isName(reason) && isTextOrNull(becameKind) && isTextOrNull(becameBlockType)
  return isRetracted ? { ...common, state, kind, reason, becameKind, becameBlockType } : null
}

export const isPartialMarker = (
  marker: PartialKindMarker | null | undefined,
): marker is PartialKindMarker & { readonly state: 'partial' } => marker?.state === 'partial'

function readRoot(root: unknown): IrRoot | null {
  if (!isRecord(root)) return null
  const { role, kind, kindState, status, path, value } = root
  const discriminator = readDiscriminator(root.discriminator)
  // Null is a valid residue, so undefined has to stand for a malformed one. A root without the
  // member goes through readResidue, gets undefined as well and is refused below.
  const residue = root.residue === null ? null : readResidue(root.residue)
  if (role !== 'structured' || kindState !== 'speculative' || status !== 'streaming') return null
  if (!isName(kind) || !discriminator || residue === undefined || !isRecord(value) || !isPath(path)) return null
  return { role, kind, kindState, discriminator, path, status, value, residue }
}

function readDiscriminator(discriminator: unknown): Discriminator | null {
  if (!isRecord(discriminator)) return null
  const { format, key, tag, language } = discriminator
  // Each format keeps just the field that belongs to it. For JSON the key must be KIND_KEY itself,
  // and a format other than these three gives null.
  if (format === 'json') return key === KIND_KEY ? { format, key } : null
  if (format === 'xml') return typeof tag === 'string' ? { format, tag } : null
  return format === 'fence' && typeof language === 'string' ? { format, language } : null
}

/** Nothing for one that is malformed. */
function readResidue(residue: unknown): IrResidue | undefined {
  if (!isRecord(residue)) return undefined
  const { extra, optionalMissing, notices } = residue
  const isWhole =
    (extra === null || isRecord(extra)) &&
    (optionalMissing === null || isListOf(optionalMissing, isText)) &&
    (notices === null || isListOf(notices, isNotice))
  return isWhole ? { extra, optionalMissing, notices } : undefined
}

const isText = (value: unknown) => typeof value === 'string'
const isName = (value: unknown): value is string => isText(value) && value !== ''
const isTextOrNull = (value: unknown) => value === null || isText(value)
/**
 * An empty list passes whatever the item check is, so a root may have the path [].
 */
const isListOf = <Item>(list: unknown, isItem: (item: unknown) => item is Item): list is Item[] =>
  Array.isArray(list) && list.every(isItem)
const isPath = (path: unknown) =>
  isListOf(path, (step): step is string | number => typeof step === 'string' || typeof step === 'number')

/**
 * A notice may lack its place, but null in that field is refused, unlike the null lists in a
 * residue.
 */
export function isNotice(notice: unknown): notice is IrNotice {
  if (!isRecord(notice)) return false
  const { code, message, at } = notice
  return isText(code) && isText(message) && (at === undefined || typeof at === 'number')
}
