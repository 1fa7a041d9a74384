import {
  IR_KEY,
  type IrEnvelope,
  type IrNotice,
  type IrRoot,
  JSON_DISCRIMINATOR,
  KIND_PARSER_ENGINE,
  readIrEnvelope,
} from '@quendal/content-ir/envelope'
import { buildIrEnvelope } from '@quendal/content-ir/parser'
import { globalSlot } from '@quendal/kit/global-slot'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import type { Block } from '@quendal/rich-content/block'
import { mendJson } from '@quendal/rich-content/json-text/written-json'
import { mentionsKind } from '@quendal/rich-content/kind-json/key-forms'
import {
  isJson5Language,
  isJsonFenceLanguage,
  isKindJsonText,
  isKindValueText,
  stripLeadingComments,
} from '@quendal/rich-content/kind-json/kind-signals'
import { isKnownAbsentKind } from '@quendal/rich-content/kind-json/known-kinds'
import { objectLiteralToJson } from '@quendal/rich-content/kind-json/object-texts'
import { classifyKindJsonStart, kindJsonProseCut, readKindFromText } from '@quendal/rich-content/kind-json/read-kind'
import { componentRegistry, kindRegistry } from '@quendal/rich-content/kinds/registries'
import { withCorrections } from './correctors'

const MOST_TEXTS = 200

/** Envelopes by the text that they were read from. */
const readTexts = () => globalSlot('quendal.rich-content.kind-json', () => new Map<string, IrEnvelope>())

/** More may be known of the kind the next time. */
function mayChange({ kind, kindState }: IrRoot): boolean {
  if (kindState === 'pending_schema' || kindState === 'unverified') return true
  return kindState === 'raw' && !kindRegistry.getSchema(kind)
}

/**
 * A value may break off inside a text. This adds the part of that text which has come, as it was seen while it arrived.
 */
function withLastText(envelope: IrEnvelope, text: string): IrEnvelope {
  const { status, kind, kindState } = envelope.root
  if (status !== 'error' || !kind) return envelope
  const { root } = buildIrEnvelope(`${text}"`, { schemas: kindRegistry.resolver })
  // Inside a text its reader failed before it could say that nobody has a schema, and the kind's view would never come.
  if (kindState === 'pending_schema' && root.kindState === 'unverified') return { ...envelope, root }
  return root.kindState === kindState ? { ...envelope, root: { ...envelope.root, value: root.value } } : envelope
}

function readKindJson(given: string): IrEnvelope | undefined {
  const text = given.trim()
  if (!text.startsWith('{') || !mentionsKind(text)) return undefined
  const known = readTexts().get(text)
  if (known) return known
  // What can't be mended is cut off.
  const envelope = withLastText(buildIrEnvelope(mendJson(text) ?? text, { schemas: kindRegistry.resolver }), text)
  const { kind } = envelope.root
  if (!kind && !isKindJsonText(text)) return undefined
  if (kind) {
    // Later, since this runs while a block is drawn, and an answer draws others.
    queueMicrotask(() => {
      void kindRegistry.ensureWarm()
      componentRegistry.requestComponent(kind, 'web', 'output')
    })
  }
  if (!mayChange(envelope.root)) {
    if (readTexts().size >= MOST_TEXTS) readTexts().clear()
    readTexts().set(text, envelope)
  }
  return envelope
}

export const isLiteralCode = ({ metadata }: Block): boolean => metadata?.literalCode === true

/** A producer that doesn't mark blocks may still add to this one, until the answer ends. */
const mayGrow = ({ isStreamingBlock }: Block, isStreamActive: boolean): boolean =>
  isStreamingBlock !== false && (isStreamActive || isStreamingBlock === true)

/** Code in which no kind is looked for: another language than JSON, or a kind that is known to be gone. */
function isPlainCode({ type, language, content = '' }: Block): boolean {
  if (type !== 'code') return false
  if (!isJsonFenceLanguage(language)) return true
  const kind = readKindFromText(content, { json5: isJson5Language(language) })
  return kind !== null && isKnownAbsentKind(kind)
}

const plainJson = ({ content = '', language }: Block): string =>
  (isJson5Language(language) && objectLiteralToJson(content)) || content

const withEnvelope = (block: Block, envelope: IrEnvelope): Block => ({
  ...block,
  metadata: { ...block.metadata, [IR_KEY]: envelope },
})

/** The block with the value that its text holds, once the text is whole. */
export function withKindJson(block: Block, isStreamActive: boolean): Block {
  const { type, content = '', metadata } = block
  if (!mentionsKind(content) || mayGrow(block, isStreamActive) || isLiteralCode(block)) return block
  if (readIrEnvelope(metadata) || isPlainCode(block)) return block
  if (type === 'text' && kindJsonProseCut(content.trimStart()) !== null) return block
  const envelope = readKindJson(plainJson(block))
  return envelope ? withEnvelope(block, withCorrections(envelope)) : block
}

interface WrittenRoot extends Pick<IrRoot, 'kind' | 'kindState' | 'status'> {
  readonly value?: unknown
  readonly notices?: readonly IrNotice[]
}

/** The fingerprint says which rule has made the envelope, which holds for no other text. */
const writtenEnvelope = (fingerprint: string, { value = {}, notices, ...root }: WrittenRoot): IrEnvelope => ({
  v: 1,
  engine: KIND_PARSER_ENGINE,
  fingerprint,
  root: {
    role: 'structured',
    discriminator: JSON_DISCRIMINATOR,
    path: [],
    value,
    residue: notices ? { extra: null, optionalMissing: null, notices } : null,
    ...root,
  },
})

const UNNAMED: IrNotice = {
  code: 'parse_error',
  message: 'Broken structured output: its __kind is missing or unreadable.',
}

type Route = (block: Block) => Block

/** Marks whole code that should be the value of a kind and can't be read as one, so that its reader is told why. */
export function withBrokenKind(block: Block, isStreamActive: boolean, route: Route): Block {
  const { type, content = '', language, metadata } = block
  if (type !== 'code' || !mentionsKind(content) || mayGrow(block, isStreamActive) || isLiteralCode(block)) {
    return block
  }
  // A list may hold such values, and is none itself.
  if (!stripLeadingComments(content).trimStart().startsWith('{')) return block
  const root = readIrEnvelope(metadata)?.root
  const kind = readKindFromText(content, { json5: isJson5Language(language) })
  if (kind !== null) {
    if (root?.kind || root?.status === 'complete' || isPlainCode(block)) return block
    const envelope = writtenEnvelope('broken-kind-text', { kind, kindState: 'raw', status: 'error' })
    return route(withEnvelope(block, envelope))
  }
  if (!isJsonFenceLanguage(language) || !isKindJsonText(content) || isKindValueText(root?.kind)) return block
  const value = nullIfThrown(() => parseJson(content)) ?? root?.value
  const envelope = writtenEnvelope('broken-unnamed-kind', {
    kind: '',
    kindState: 'raw',
    status: 'error',
    value: isRecord(value) ? value : {},
    notices: [UNNAMED],
  })
  return { ...withEnvelope(block, envelope), type: 'generic_structured' }
}

/** The value that a block begins with while it arrives; nothing when it is none, or something else than JSON. */
export function firstKeySignal(block: Block): IrEnvelope | undefined {
  const { type, content = '', language } = block
  // A block with an envelope holds the first part of a value, which is drawn by its kind.
  if (block.isStreamingBlock !== true || isLiteralCode(block) || readIrEnvelope(block.metadata)) return undefined
  if (type === 'code' && !isJsonFenceLanguage(language)) return undefined
  const start = content.trimStart()
  const isCommented = start.startsWith('//') || start.startsWith('/*')
  if (isCommented && type !== 'code') return undefined
  const text = isCommented ? stripLeadingComments(start).trimStart() : start
  // An answer may begin with a link, and nothing should flash up for its first letter.
  const opening = type === 'code' ? /^[[{]/ : /^(?:\[\s*)?\{/
  if (!opening.test(text) && !(isCommented && text === '')) return undefined
  const forms = { json5: isJson5Language(language) }
  if (classifyKindJsonStart(content, forms) === 'not_kind') return undefined
  const kind = readKindFromText(content, forms) ?? ''
  return writtenEnvelope('first-key-signal', { kind, kindState: 'pending_kind', status: 'streaming' })
}

/** Whether the block's text has shown that it is no value of a kind. */
export function isNotKind({ content = '', language }: Block): boolean {
  const text = stripLeadingComments(content).trimStart()
  if (text === '') return false
  return !/^[[{]/.test(text) || classifyKindJsonStart(content, { json5: isJson5Language(language) }) === 'not_kind'
}
