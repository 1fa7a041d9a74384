import { expect, test } from 'vitest'
import { actionAnswer, shortSentence } from './action-words'

test.for([
  [{ status: 'queued' }, 'Waiting for approval.'],
  [{ status: 'applied', message: ' Paid. ' }, 'Paid.'],
  [{ status: 'applied', output: { says: 'Booked for Monday.' } }, 'Booked for Monday.'],
  [{ status: 'applied', output: { __kind: 'message_delivery_receipt' } }, 'Sent.'],
  [{ status: 'applied', output: { __kind: 'message_delivery_receipt', sent: false } }, 'Not sent.'],
  [{ status: 'applied', receipts: [{ summary: 'Two rows changed' }] }, 'Two rows changed.'],
  [{ status: 'applied', receipts: [{ detail: { title: 'Tea' } }] }, 'Saved "Tea".'],
  [{ status: 'applied', receipts: [{}] }, 'Saved.'],
  [{ status: 'constructor' }, 'Done.'],
  [null, 'Done.'],
])('%j says "%s"', ([result, message]) => expect(actionAnswer(result)).toMatchObject({ ok: true, message }))

test('a long text ends with a sentence, else with a word', () => {
  const long = `${'a'.repeat(120)}. ${'b'.repeat(200)}`
  expect(shortSentence(long)).toBe(`${'a'.repeat(120)}.`)
  expect(shortSentence({ text: 'word '.repeat(60) })).toBe(`${'word '.repeat(39)}word…`)
  expect(shortSentence({ count: 1 })).toBe('')
})
