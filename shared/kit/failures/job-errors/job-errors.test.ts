/*
 * Pins down how raw failure text becomes sentences for people, mostly through tables of input and
 * expected result. One table of sentences serves two tests: toPlainJobError must produce each
 * sentence, and peopleErrorSentence must then leave it alone. The rest covers provider verdicts,
 * bare HTTP statuses and the capped list of refusal notes.
 */
import { expect, test } from 'vitest'
import { globalSlot } from '../../values/global-slot'
import { peopleErrorSentence } from '../error-sentences'
import { isBareHttpStatus, noteActionRefusal, providerErrorSentence, type RefusalNote, toPlainJobError } from '.'

const FALLBACK = 'Something went wrong. Our team has the details.'

test.for([
  '',
  'The export finished with 3 skipped rows.',
  '\u001b[31mThe export  finished.\u001b[0m',
  'could not read my_big_budget.xlsx for {first_name}',
  'see https://x.example/a_b_c or write to first_last_name@x.example',
  'The field first_given_name is empty.',
])('%j stays', (text) => {
  // Even the coloured text with a double space comes back exactly as given, because cleaning
  // serves only the checks and the untouched input is what gets returned.
  expect(toPlainJobError(text)).toEqual({ text, changed: false })
})

/**
 * Some rows hold two clues and so fix which one wins: an expired JWT beats a duplicate key. In the
 * PGRST116 row, the words left after the prefix have no closing punctuation, so they are not kept
 * as a sentence.
 */
const SENTENCES = [
  ['duplicate key value violates unique constraint "a_key"', 'It tried to save a record that already existed.'],
  ['duplicate key value, and JWT expired', 'Your session expired. Sign in again.'],
  ['[1;31mTypeError: Failed to fetch[0m', "We couldn't reach the server. Check your connection and try again."],
  ['permission denied for table apps', "You don't have permission to do that."],
  ['invalid input syntax for type date', "One of the values isn't in the right format."],
  ['canceling statement due to statement timeout', 'That took too long and was stopped. Try again.'],
  ['request failed with status code 503', 'The server had a problem. Try again in a moment.'],
  ['got HTTP 404', 'That item is no longer available.'],
  ['row violates foreign key constraint', 'It referred to something that no longer exists.'],
  ['null value in column "a" violates not-null constraint', 'A required value was missing or out of range.'],
  ['SQLSTATE 55P03', 'Another job was using the same records, so it was stopped.'],
  ['TimeoutError in step 2', 'It took too long and was stopped.'],
  ['upstream unreachable', 'A service it needed could not be reached.'],
  ['sync_job: blocked by RLS', 'It was not allowed to read or write something it needed.'],
  ['upstream said 429', 'The provider was rate-limiting us.'],
  ['PGRST116: The result contains 0 rows · Code: PGRST116', 'That item is no longer available.'],
  ['no good · Hint: rename it · Code: 23505', 'Something with the same name already exists.'],
  ['gpt-4o: usage limit reached', "You've reached your AI usage limit for now. See the Plans page for more."],
  ['OpenAI: requires a paid plan', 'This needs a paid plan. Upgrade on the Plans page.'],
  ['{"weird": true}', FALLBACK],
] as const

// These rows keep part of the input instead of swapping in a stock sentence. In the "Long" row, 39
// repeats make 195 characters, "Lo" brings them to 197, and the three dots fill the limit of 200.
test.for([
  ...SENTENCES,
  ['crm_import: The sheet has no header row.', 'The sheet has no header row.'],
  ['The crm_contact_list is full.', 'The contact list is full.'],
  ['One is bad. Two is worse! Three is lost. · Code: P0001', 'One is bad. Two is worse!'],
  [`P0001: ${'Long '.repeat(50)}end.`, `${'Long '.repeat(39)}Lo...`],
  ['Could not read crm.contact_notes.', FALLBACK],
  // Short codes inside other words and numbers mean nothing.
  ['ValueError: bad URLs', FALLBACK],
  ['ValueError in row 14290', FALLBACK],
  ['ValueError in rows 1425010, 9570140 and A55P03', FALLBACK],
])('%s', ([raw, text]) => {
  expect(toPlainJobError(raw)).toEqual({ text, changed: true })
})

// A sentence made for a job may pass through peopleErrorSentence later, so its wording must not
// match the raw or offline patterns there. "A service it needed could not be reached." does
// contain offline wording, and stays only because resolveErrorCause takes that sentence out before
// judging.
test.for(SENTENCES)('the sentence for "%s" reaches a person unchanged', ([, sentence]) => {
  expect(peopleErrorSentence(null, sentence)).toBe(sentence)
})

test('what is no text counts as the empty text', () => {
  // The message inside an object is not looked up. `changed` is false because the result is
  // compared with the empty text, not with the object.
  expect(toPlainJobError({ message: 'x' })).toEqual({ text: '', changed: false })
})

// A product's name alone gives no verdict, and neither does "usage limit reached" without a name;
// the text has to tie a provider or model to a failure.
test.for<[string, string | undefined]>([
  ['meta/llama-3.1-70b: free_tier_model_refused', 'plan'],
  ['Gemini is not available on the free tier', 'plan'],
  ['o3-mini: points budget is used up', 'limit'],
  ['models/embedding failed', 'generic'],
  ['fal.ai answered nothing', 'generic'],
  ['Could not import from ChatGPT', undefined],
  ['Your ChatGPT export is empty', undefined],
  ['Close the Claude window and open Claude Desktop', undefined],
  ['command-line failed for gpt-4_notes.pdf', undefined],
  ['usage limit reached', undefined],
])('provider verdict of "%s"', ([text, kind]) => {
  expect(providerErrorSentence(text)?.kind).toBe(kind)
})

test('bare statuses', () => {
  const bare = ['HTTP 404', 'Status Code: 500', ' 503 ', 'httperror - 502.']
  // The filter hands back the original strings, so " 503 " keeps its spaces although it is trimmed
  // for the match. "5030" drops out because exactly three digits are allowed.
  expect([...bare, 'HTTP 404 Not Found', '5030', '', null].filter(isBareHttpStatus)).toEqual(bare)
})

test('the last twenty well-formed refusals are noted', () => {
  // One more than the list holds, so "save 1" is pushed out and "save 2" becomes the oldest.
  for (let n = 1; n <= 21; n++) noteActionRefusal({ action: `save ${n}`, code: ' ', message: ' No. ' })
  noteActionRefusal({ action: '', message: 'No.' })
  // The cast gets a number past the type check, to show that the shape is also checked at run
  // time. Had either malformed note been kept, the oldest entry would no longer be "save 2".
  noteActionRefusal({ action: 'save', message: 5 as never })
  const notes = globalSlot<RefusalNote[]>('quendal.kit.action-refusal-notes', () => [])
  expect(notes).toHaveLength(20)
  expect(notes[0]).toEqual({ action: 'save 2', code: null, message: 'No.', at: expect.any(Number) })
})
