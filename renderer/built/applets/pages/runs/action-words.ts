// What an action that is done says to a person.

import { recordOf } from '@quendal/data/stored-values'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'

const STATUS_WORDS: Readonly<Record<string, string>> = {
  applied: 'Done.',
  done: 'Done.',
  started: 'Started.',
  queued: 'Waiting for approval.',
  proposed: 'Waiting for your confirmation.',
}

const LONGEST = 200
/** A sentence that ends sooner says too little. */
const SHORTEST = 40
const SENTENCE_KEYS = ['says', 'text', 'message', 'answer', 'quote', 'result', 'content']
const NAME_KEYS = ['name', 'title', 'label', 'display_name']

function shortened(text: string): string {
  const line = text.replace(/\s+/g, ' ').trim()
  if (line.length <= LONGEST) return line
  const start = line.slice(0, LONGEST)
  const sentenceEnd = Math.max(...['. ', '! ', '? '].map((mark) => start.lastIndexOf(mark)))
  if (sentenceEnd > SHORTEST) return start.slice(0, sentenceEnd + 1)
  const blank = start.lastIndexOf(' ')
  return `${start.slice(0, blank > SHORTEST ? blank : LONGEST)}…`
}

/** The value as one short sentence; empty when it has none. */
export function shortSentence(value: unknown): string {
  if (typeof value === 'string') return shortened(value)
  if (!isRecord(value) || Object.keys(value).length > 8) return ''
  const text = SENTENCE_KEYS.map((key) => ownValue(value, key)).find((one) => typeof one === 'string' && one.trim())
  return shortened(stringOrEmpty(text))
}

function receiptWords(receipts: readonly unknown[]): string {
  const summary = receipts.map((receipt) => textFieldOf(receipt, 'summary').trim()).find(Boolean)
  if (summary) return /[.!?]$/.test(summary) ? summary : `${summary}.`
  if (receipts.length === 0) return ''
  const name = receipts
    .flatMap((receipt) => NAME_KEYS.map((key) => textFieldOf(recordOf(recordOf(receipt).detail), key).trim()))
    .find(Boolean)
  return name ? `Saved "${name}".` : 'Saved.'
}

function actionSentence(result: unknown, status: string): string {
  if (status !== 'applied' && status !== 'done') return ''
  const { output, receipts } = recordOf(result)
  const { says, __kind: kind, outcome, sent } = recordOf(output)
  if (stringOrEmpty(says).trim()) return stringOrEmpty(says).trim()
  if (sent === false || outcome === 'not_sent') return 'Not sent.'
  if (sent === true || outcome === 'sent') return 'Sent.'
  if (kind === 'message_delivery_receipt' && outcome === undefined) return 'Sent.'
  return shortSentence(output) || receiptWords(Array.isArray(receipts) ? receipts : [])
}

export function actionAnswer(value: unknown, saved?: unknown) {
  const result = recordOf(value)
  const status = stringOrEmpty(result.status)
  const data = 'output' in result ? result.output : (result.operation ?? value)
  const message =
    textFieldOf(result, 'message').trim() || actionSentence(result, status) || ownValue(STATUS_WORDS, status) || 'Done.'
  return { ok: true, message, data: data ?? null, ...(saved !== undefined && { saved }) }
}
