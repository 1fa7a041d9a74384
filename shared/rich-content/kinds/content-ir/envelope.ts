import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { irFingerprint } from './fingerprint'

/** What is known about a structured value in a block, kept in the block's metadata. */
export interface IrEnvelope {
  readonly v: 1
  /** Who made the envelope: `fe-kind-parser` is this page, `py-block-detector` the agent service. */
  readonly engine: string
  /** Identifies the text that the envelope was made from. Some writers put a fixed word here. */
  readonly fingerprint: string
  readonly root: IrRoot
  /** The values of known kinds inside the root's value, by their path keys; left out when there is none. */
  readonly nodeIndex?: Readonly<Record<string, IrNode>>
}

export interface IrRoot {
  readonly role: 'structured'
  /** Empty while no kind is known. */
  readonly kind: string
  readonly kindState: KindState
  readonly discriminator: Discriminator
  readonly path: readonly (string | number)[]
  readonly status: 'streaming' | 'complete' | 'error'
  /** As far as it is known. */
  readonly value: unknown
  readonly residue: IrResidue | null
}

/** A value inside the root's value, which holds it at the entry's path. */
export interface IrNode {
  readonly kind: string
  readonly kindState: 'resolved' | 'raw' | 'unverified'
  readonly status: 'streaming' | 'complete'
  readonly residue?: IrResidue
}

/** How far it is established what kind the value is. */
type KindState =
  /** The kind is known, and the value was projected onto its schema. */
  | 'resolved'
  /** The value is still arriving and has named no kind yet. */
  | 'pending_kind'
  /** The kind is named, but its schema has not arrived. */
  | 'pending_schema'
  /** The value fits no schema or names no kind, and is held as plain data. */
  | 'raw'
  /** Held as plain data too, since nobody has registered a schema for the kind. */
  | 'unverified'
  /** The agent service guessed the kind from the first part of the stream. */
  | 'speculative'

/** Where the name of the kind was read. */
export type Discriminator =
  | { readonly format: 'json'; readonly key: string }
  | { readonly format: 'xml'; readonly tag: string }
  | { readonly format: 'fence'; readonly language: string }

/** What was left over when the value was matched against its schema. */
export interface IrResidue {
  /** The members that the schema doesn't know. */
  readonly extra: Readonly<Record<string, unknown>> | null
  /** The optional fields that the value lacks. */
  readonly optionalMissing: readonly string[] | null
  readonly notices: readonly IrNotice[] | null
}

export interface IrNotice {
  readonly code: string
  readonly message: string
  /** Where in the text. */
  readonly at?: number
}

/** The member of a block's metadata that holds its envelope. */
export const IR_KEY = '__ir'

export const KIND_PARSER_ENGINE = 'fe-kind-parser'

export const JSON_DISCRIMINATOR: Discriminator = { format: 'json', key: KIND_KEY }

/** Looks at little, since envelopes have several writers. Anything below the root may be missing or odd. */
function isIrEnvelope(value: unknown): value is IrEnvelope {
  return (
    isRecord(value) &&
    value.v === 1 &&
    typeof value.fingerprint === 'string' &&
    typeof value.engine === 'string' &&
    isRecord(value.root) &&
    value.root.role === 'structured'
  )
}

export function readIrEnvelope(metadata: unknown): IrEnvelope | null {
  const entry = isRecord(metadata) ? metadata[IR_KEY] : undefined
  return isIrEnvelope(entry) ? entry : null
}

/** The envelope, when it was made from this very text. */
export function reuseIrEnvelope(text: string, envelope: unknown): IrEnvelope | null {
  return isIrEnvelope(envelope) && envelope.fingerprint === irFingerprint(text) ? envelope : null
}

/** An envelope for a whole value that the caller vouches for. The value is neither copied nor checked. */
export function irEnvelopeFromValue(
  value: unknown,
  kind: string,
  { discriminator = JSON_DISCRIMINATOR }: { readonly discriminator?: Discriminator } = {},
): IrEnvelope {
  return {
    v: 1,
    engine: KIND_PARSER_ENGINE,
    fingerprint: irFingerprint(JSON.stringify(value)),
    root: {
      role: 'structured',
      kind,
      kindState: 'resolved',
      discriminator,
      path: [],
      status: 'complete',
      value,
      residue: null,
    },
  }
}

export function isEmptyResidue(residue: IrResidue): boolean {
  const { extra, optionalMissing, notices } = residue
  return Object.keys(extra ?? {}).length === 0 && !optionalMissing?.length && !notices?.length
}
