import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf, isPlainRecord } from '@quendal/kit/unknown-value'
import { extractFirstJson, extractJsonBlocks } from '@quendal/rich-content/json-text/extract'
import type { RunOutcomeInput } from './run-outcome'

export interface FoundData {
  readonly data: unknown
  /** Where it was found, or "none". */
  readonly via: string
}

/** A value of a named kind, also when it comes as JSON; null for anything else. */
export function typedResult(value: unknown): Readonly<Record<string, unknown>> | null {
  const read = typeof value === 'string' && value.trim().startsWith('{') ? parseJson(value) : value
  return isPlainRecord(read) && typeof read.__kind === 'string' ? read : null
}

/** Also finds JSON that breaks the syntax or stands among prose. */
export function fuzzyFirstJson(text: string): unknown {
  return extractFirstJson(text, { allowFuzzy: true })?.value ?? null
}

interface DataSources {
  readonly extractedObject?: unknown
  readonly extracted?: readonly { readonly type: string; readonly value: unknown }[]
  /** These two are searched for anything that looks like JSON. */
  readonly requestText?: string
  readonly conversationText?: string
}

export function resultDataFrom(sources: DataSources): FoundData {
  const { extractedObject = null, extracted = [], requestText = '', conversationText = '' } = sources
  if (extractedObject !== null) return { data: extractedObject, via: 'extracted-object' }
  const first = extracted.find(({ value }) => value !== null && value !== undefined)
  if (first) return { data: first.value, via: `extracted-${first.type}` }
  const requested = fuzzyFirstJson(requestText)
  if (requested !== null) return { data: requested, via: 'fuzzy-request' }
  const told = fuzzyFirstJson(conversationText)
  return told !== null ? { data: told, via: 'fuzzy-conversation' } : { data: null, via: 'none' }
}

export const isFailedOutput = (output: unknown): boolean => fieldOf(output, 'success') === false

/** The data of the run's structured outputs that went well. */
export const structuredData = ({ structured = [] }: RunOutcomeInput): readonly unknown[] =>
  structured
    .filter((output) => !isFailedOutput(output))
    .map((output) => fieldOf(output, 'data') ?? null)
    .filter((data) => data !== null)

const typeWordOf = (value: unknown) => (Array.isArray(value) ? 'array' : typeof value)

/** What the run said: a workflow answers with a value, which may be a text. */
export const answerTextOf = ({ answerValue, fullResponse }: RunOutcomeInput): string =>
  typeof answerValue === 'string' ? answerValue : fullResponse

export function pickStructuredData(input: RunOutcomeInput, isFuzzy: boolean): FoundData {
  const outputs = structuredData(input)
  const data = outputs.findLast(typedResult) ?? outputs.at(-1)
  if (data !== undefined) return { data, via: 'structured-output' }
  const { answerValue } = input
  if (typeof answerValue === 'object' && answerValue !== null) return { data: answerValue, via: 'answer-value' }
  const text = answerTextOf(input)
  const found = extractJsonBlocks(text)
  return resultDataFrom({
    extractedObject: found.find(({ type }) => type === 'object')?.value,
    extracted: found.map(({ value }) => ({ type: typeWordOf(value), value })),
    ...(isFuzzy && { requestText: text }),
  })
}
