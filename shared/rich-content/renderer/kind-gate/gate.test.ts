/*
 * Checks what a block is shown as, judged by its text: a loader while it arrives, the view of its
 * kind once it is whole, an error where it broke off or its kind can't be read. Most cases go
 * through decide, which reduces the answer of decideGate to a few fields that a table can compare.
 * The last test calls withCorrections directly, with a corrector of its own in the shared map.
 */
import { irEnvelopeFromValue, readIrEnvelope } from '@quendal/content-ir/envelope'
import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import { heardConsole } from '@quendal/kit/testing/console'
import type { Block } from '@quendal/rich-content/block'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { kindCorrectors, withCorrections } from './correctors'
import { decideGate } from './decision'

beforeEach(() => {
  freshHost()
  heardConsole()
})
afterEach(() => vi.restoreAllMocks())

const code = (language: string, content: string, isStreamingBlock = false): Block => ({
  type: 'code',
  language,
  content,
  isStreamingBlock,
})
/**
 * A streaming block counts as part of a running answer unless a test says otherwise. Kind and
 * status come from the loader's envelope if there is a loader, else from the block that is drawn.
 */
const decide = (block: Block, isStreamActive = block.isStreamingBlock === true) => {
  const { gate, block: drawn, stage, notKind } = decideGate(block, { isStreamActive, isSuppressed: false })
  const { kind, status } = (gate?.kind === 'loader' ? gate.envelope : readIrEnvelope(drawn.metadata))?.root ?? {}
  return { type: drawn.type, stage, kind, status, notKind }
}
const QUIZ = '{"__kind": "quiz", "title": "Rivers"}'
/**
 * What plain code comes to: no gate, hence stage 0, and no envelope that could name a kind.
 */
const asCode = { type: 'code', stage: 0, kind: undefined, status: undefined }

// A loader needs a JSON fence and an opening bracket, which may follow comments. Its kind is empty
// until the name can be read. Python and yaml fail at the fence, yet notKind is false for them,
// since their text still begins with a bracket once comments are stripped.
test.for([
  ['begins as a value', code('json', '{"__ki', true), { type: 'code', stage: 1, kind: '', status: 'streaming' }],
  [
    'names its kind',
    code('', '{"__kind": "quiz", "ti', true),
    { type: 'code', stage: 1, kind: 'quiz', status: 'streaming' },
  ],
  ['is other JSON', code('json', '{"title": "Rivers", ', true), { ...asCode, notKind: true }],
  [
    'has a comment first',
    code('jsonc', '// A quiz\n{', true),
    { type: 'code', stage: 1, kind: '', status: 'streaming' },
  ],
  ['is Python', code('python', '[{', true), { ...asCode, notKind: false }],
  ['is yaml with a comment', code('yaml', '// A quiz\n{', true), { ...asCode, notKind: false }],
  ['is literal', { ...code('json', '{"__ki', true), metadata: { literalCode: true } }, { ...asCode, notKind: false }],
] as const)('while it arrives, code that %s', ([, block, shown]) => {
  // A decision with a gate leaves notKind out, so undefined is expected unless the row says
  // otherwise.
  expect(decide(block)).toEqual({ notKind: undefined, ...shown })
})

test('a text that begins with a link is no value for a moment', () => {
  const stageOf = (content: string) => decide({ type: 'text', content, isStreamingBlock: true }).stage
  // In a text, a square bracket counts only once a brace follows it, so '[a' stays at stage 0 and
  // '[{' gets a loader. In code, '[' alone would do.
  expect(['[', '[a', '{', '[{'].map(stageOf)).toEqual([0, 0, 1, 1])
})

// The cut-off row ends at "title": "Ri, in the middle of a text, hence 'error'. The list stays
// plain because only a text that starts with a brace is read as a value. Stage is 0 throughout, as
// nothing is arriving any more.
test.for([
  ['a value', code('json', QUIZ), 'quiz', 'complete'],
  ['a value with loose commas in json5', code('json5', "{__kind: 'quiz', title: 'Rivers',}"), 'quiz', 'complete'],
  ['a value with a last comma', code('json', QUIZ.replace('}', ',}')), 'quiz', 'complete'],
  ['a value with a line break in a text', code('json', QUIZ.replace('Riv', 'Ri\nv')), 'quiz', 'complete'],
  ['a value with a formula', code('json', QUIZ.replace('Riv', String.raw`\(\frac12\)`)), 'quiz', 'complete'],
  ['a cut-off value', code('json', QUIZ.slice(0, -6)), 'quiz', 'error'],
  ['a list', code('json', `[${QUIZ}]`), undefined, undefined],
  ['a value in another language', code('js', QUIZ), undefined, undefined],
  ['literal code', { ...code('json', QUIZ), metadata: { literalCode: true } }, undefined, undefined],
] as const)('whole, %s', ([, block, kind, status]) => {
  const decided = decide(block)
  expect({ kind: decided.kind, status: decided.status, stage: decided.stage }).toEqual({ kind, status, stage: 0 })
})

test('JSON whose kind can’t be read says so, in the view for values without one', () => {
  // Called without decide, which would drop the value and the notices that are checked here.
  const { block } = decideGate(code('json', '{"__kind": "no name!", "title": "Rivers"}'), {
    isStreamActive: false,
    isSuppressed: false,
  })
  expect(block.type).toBe('generic_structured')
  expect(readIrEnvelope(block.metadata)?.root).toMatchObject({
    value: { title: 'Rivers' },
    residue: {
      notices: [{ code: 'parse_error', message: 'Broken structured output: its __kind is missing or unreadable.' }],
    },
  })
})

test('a value that breaks off is drawn by its kind, also in the middle of a text and without a schema', () => {
  const kindRegistry = getPackageKindRegistry()
  // The definition names a block type to draw the kind as, but gives no schema.
  kindRegistry.registerDefinitions([{ kind: 'harbour_plan', legacyBlockType: 'harbour' }])
  registerKindHost({ appName: 'a test', kindRegistry })
  const plan = '{"__kind": "harbour_plan", "berths": [{"name": "Old Mole"}]}'
  // The first cut falls inside the text, after "Old and a space; the second comes right after "Old
  // Mole", with the object still open.
  const cuts = [plan.indexOf('Mole'), plan.indexOf('}')]
  for (const end of cuts) {
    expect(decide(code('json', plan.slice(0, end)))).toMatchObject({ type: 'harbour', status: 'error' })
  }
})

test('a block that its producer doesn’t mark isn’t called broken while its answer goes on', () => {
  // The key has to be gone, not false: false means that the block is finished, even while the
  // answer goes on.
  const { isStreamingBlock: _, ...unmarked } = code('json', '{"__kind": "quiz", "ti')
  expect(decide(unmarked, true)).toMatchObject({ type: 'code', kind: undefined })
  expect(decide(unmarked, false)).toMatchObject({ kind: 'quiz', status: 'error' })
})

test('a corrector sees a value once, and each correction is told beside it', () => {
  const corrector = vi.fn((value: object) => ({ value: { ...value, total: 3 }, corrections: ['total', 'order'] }))
  kindCorrectors().set('basket', corrector)
  const envelope = irEnvelopeFromValue({ __kind: 'basket', total: 4 }, 'basket')
  const corrected = withCorrections(envelope)
  expect(withCorrections(envelope)).toBe(corrected)
  // The first repeat is answered by the identity of the envelope, this one by the kind_corrected
  // notice that it carries. So three calls run the corrector once.
  expect(withCorrections(corrected)).toBe(corrected)
  expect(corrected.root).toMatchObject({
    value: { total: 3 },
    residue: { notices: [{ code: 'kind_corrected', message: 'total' }, { message: 'order' }] },
  })
  expect(corrector).toHaveBeenCalledTimes(1)

  corrector.mockImplementationOnce(() => {
    throw new Error('Bug')
  })
  // It takes a new envelope to reach the corrector that throws, since the first one is already
  // remembered.
  const unchecked = withCorrections(irEnvelopeFromValue({ __kind: 'basket', total: 5 }, 'basket'))
  expect(unchecked.root).toMatchObject({
    value: { total: 5 },
    residue: { notices: [{ message: 'basket could not be checked against its own rules (Bug); shown as written' }] },
  })
  // The map lives in a global slot, so restoring the mocks doesn't empty it.
  kindCorrectors().clear()
})
