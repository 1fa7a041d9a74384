// What an artifact is handed, and how it gets its value out of that.
import { isTrimmedUuid } from '@quendal/kit/format'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isRecord, jsonOf, textFieldOf } from '@quendal/kit/unknown-value'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'

/** Each view reads those that it needs. */
export interface ArtifactProps {
  /** The block's text as it was written. */
  raw?: string
  /** The value, where the caller has it, as a canvas does. */
  data?: unknown
  /** What the server has made of the block. It goes before everything else. */
  serverData?: unknown
  metadata?: Readonly<Record<string, unknown>>
  /** In a tab of the canvas, or in the flow of an answer. */
  mode?: 'canvas' | 'inline'
  /** The answer is still being written into this block. */
  isStreamActive?: boolean
  taskId?: string
  /** Of the saved artifact. */
  artifactId?: string
  conversationId?: string
  messageId?: string
  /** The block's place in its message. */
  blockIndex?: number
  /** Anybody may see this page, whoever wrote what is in it. */
  isPublic?: boolean
  /** Writes a new text back into the message. Nothing while that may not be changed. */
  onContentChange?(content: string): void
  /** Told by an artifact that reaches an end, as a quiz does. */
  onFinish?(result: unknown): void
}

type Sources = Pick<ArtifactProps, 'serverData' | 'data' | 'raw'>
type Parse = (text: string) => unknown

/** The value itself, where one was given; its text goes through the parser. Nothing for a text that can't be read. */
export function resolveArtifactData({ serverData, data, raw }: Sources, parse: Parse = parseWrittenJson): unknown {
  if (serverData != null) return serverData
  if (data != null && typeof data !== 'string') return data
  const text = data ?? raw
  return text ? (nullIfThrown(() => parse(text)) ?? undefined) : undefined
}

/** The same, but a text is only read once all of it has arrived. */
export function resolveStreamingArtifactData(
  { isStreamActive, ...sources }: Sources & Pick<ArtifactProps, 'isStreamActive'>,
  parse?: Parse,
): unknown {
  return resolveArtifactData(sources, isStreamActive || !parse ? () => undefined : parse)
}

/** Names the artifact where it opens or is imported elsewhere: by its task, else by the saved artifact. */
export const artifactStateKey = (given?: string | null, artifactId?: string | null): string | undefined =>
  given || (artifactId ? `artifact:${artifactId}` : undefined)

export const isArtifactUuid = isTrimmedUuid

export function artifactIdOf(record: unknown): string | undefined {
  const id = textFieldOf(record, 'artifactId')
  return isArtifactUuid(id) ? id : undefined
}

/** The first text among what an artifact may keep its content in. */
export const firstText = (...places: readonly unknown[]): string =>
  places.find((place): place is string => typeof place === 'string') ?? ''

const TEXT_FIELDS = ['content', 'text', 'markdown', 'svg', 'tree', 'diff', 'source', 'body', 'code', 'value']

const filled = (text: unknown): string | undefined =>
  typeof text === 'string' && text.trim() !== '' ? text : undefined

interface SourceTextOptions extends Pick<ArtifactProps, 'data' | 'raw'> {
  /** `text`: the value is a text, or a record that holds one. */
  readonly form: 'text' | 'json'
  /** Writes a record as text, if it can. */
  readonly fromObject?: (record: Readonly<Record<string, unknown>>) => string | undefined
}

/** The text that the artifact is drawn from, and that can be copied. */
export function artifactSourceText({ data, raw, form, fromObject }: SourceTextOptions): string | undefined {
  return (typeof data === 'string' ? filled(data) : textOfValue(data, form, fromObject)) ?? filled(raw)
}

function textOfValue(value: unknown, form: 'text' | 'json', fromObject: SourceTextOptions['fromObject']) {
  if (typeof value !== 'object' || value === null) return undefined
  const written = isRecord(value) ? fromObject?.(value) : undefined
  if (written !== undefined) return written
  if (form === 'text') return TEXT_FIELDS.map((name) => filled(textFieldOf(value, name))).find(Boolean)
  return jsonOf(value) === undefined ? undefined : readableJson(value)
}
