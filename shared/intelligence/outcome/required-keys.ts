import { ownValue } from '@quendal/kit/own-value'
import { parseJson } from '@quendal/kit/parse-json'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { extractJsonBlocks } from '@quendal/rich-content/json-text/extract'
import type { ServerRecord } from '../turn/state'

const holdsAll = (value: unknown, keys: readonly string[]): value is ServerRecord =>
  isPlainRecord(value) && keys.every((key) => Object.hasOwn(value, key))

/** The keys that neither the record holds nor its answers. */
export function missingRequiredKeys(record: ServerRecord, keys: readonly string[]): string[] {
  const answers = ownValue(record, 'answers')
  return keys.filter((key) => !holdsAll(record, [key]) && !holdsAll(answers, [key]))
}

/** An answer may hold several records, and the one that was asked for needn't be the first. */
export function recoverByRequiredKeys(text: string, keys: readonly string[]): ServerRecord | null {
  if (text === '' || keys.length === 0) return null
  const values = extractJsonBlocks(text, { allowFuzzy: true }).map(({ value }) => value)
  return values.find((value) => holdsAll(value, keys)) ?? null
}

/** Whether the text sets out to be JSON, but cannot be parsed. */
export function looksLikeBrokenJson(text: string): boolean {
  const opened = text.trim().replace(/^```(?:json)?\s*/i, '')
  const json = opened.endsWith('```') ? opened.slice(0, -3).trimEnd() : opened
  return /^[{[]/.test(json) && parseJson(json) === undefined
}
