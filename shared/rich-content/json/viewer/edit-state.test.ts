/*
 * Runs the editing steps as a sequence of named events and compares what the user would see
 * afterwards. Every table case starts from a saved `1`; `take` turns each event into one call and
 * passes the resulting state to the next, and `outcome` puts the final state into one line of
 * words. The last tests call the functions directly, for a half-written text and for an owner with
 * a more lenient reader than JSON's.
 */
import { expect, test } from 'vitest'
import { checkEdit } from './check-edit'
import { JsonDocument } from './document'
import * as steps from './edit-state'

/**
 * `type` makes a copy that waits to be applied, while `live` hands the edit to the owner at once.
 * The two `source` events are values arriving from the owner, as a text or as a parsed value.
 */
type Step =
  readonly ['type' | 'live' | 'source' | 'source value', string] | readonly ['apply' | 'saved' | 'refused' | 'reset']

function edit(text: string): steps.JsonEdit {
  const { edit: checked } = checkEdit(text)
  // The steps take only edits that passed the check, so a mistake in a table fails here with its
  // text.
  if (!checked) throw new Error(`${text} is no JSON`)
  return checked
}

/**
 * `source value` goes through the engine's parser first, so number spelling and key order can
 * differ from what was typed.
 */
function take(state: steps.EditState, [name, text = '']: Step): steps.EditState {
  switch (name) {
    case 'type':
      return steps.kept(state, edit(text))
    case 'live':
      return steps.handedOver(state, edit(text))
    case 'source':
      return steps.sourceArrived(state, new JsonDocument(text))
    case 'source value':
      return steps.sourceArrived(state, JsonDocument.ofValue(JSON.parse(text)))
    case 'apply':
      return steps.applyStarted(state)
    case 'saved':
      return steps.applySucceeded(state)
    case 'refused':
      return steps.applyFailed(state, 'Not saved')
    case 'reset':
      return steps.reset(state)
  }
}

/** What shows in the end, and what the header and the field are told. */
function outcome(...all: readonly Step[]) {
  // Flags that are off give false, null or undefined and are filtered out, so an expected `2` also
  // says that there is no copy, no reset and no error.
  const state = all.reduce(take, steps.initialEditState(new JsonDocument('1')))
  return [
    steps.shownDocument(state).text,
    state.copy && 'edited',
    state.changedElsewhere && 'changed elsewhere',
    state.resets > 0 && `${state.resets} reset`,
    state.applyError,
  ]
    .filter(Boolean)
    .join(', ')
}

// A reset is counted when the field must take its text afresh, but not when an arriving value is
// one that was applied or handed over. With live edits 2 and 3, the arrival of 3 settles both, so
// a later 2 counts as new and gives `2, 1 reset`. The engine's value case ends with the key `1`
// first, since integer-like keys are listed before others, and with 1.5 for 1.50.
test.for<[string, Step[], string]>([
  ['an edit is a copy', [['type', '2']], '2, edited'],
  [
    'typing back to what is saved ends it',
    [
      ['type', '2'],
      ['type', ' 1'],
    ],
    '1',
  ],
  [
    'typing a value that came from elsewhere takes it',
    [
      ['type', '2'],
      ['source', '5'],
      ['type', '5'],
    ],
    '5',
  ],
  ['a reset drops it', [['type', '2'], ['reset']], '1, 1 reset'],
  ['a new value is taken', [['source', '5']], '5, 1 reset'],
  [
    'a new value behind an edit is told',
    [
      ['type', '2'],
      ['source', '5'],
    ],
    '2, edited, changed elsewhere',
  ],
  ['and taken by a reset', [['type', '2'], ['source', '5'], ['reset']], '5, 1 reset'],
  ['what was applied stays until it comes back', [['type', '2'], ['apply'], ['saved']], '2'],
  ['and its arrival is nothing new', [['type', '2'], ['apply'], ['saved'], ['source', '2']], '2'],
  ['also when it arrives first', [['type', '2'], ['apply'], ['source', '2'], ['saved']], '2'],
  ['also when one typed on', [['type', '2'], ['apply'], ['type', '3'], ['saved'], ['source', '2']], '3, edited'],
  ['what the owner made of it is taken', [['type', '2'], ['apply'], ['saved'], ['source', '4']], '4, 1 reset'],
  ['a refused one stays an edit', [['type', '2'], ['apply'], ['refused']], '2, edited, Not saved'],
  ['a reset while it is saved', [['type', '2'], ['apply'], ['reset'], ['saved']], '1, 1 reset'],
  ['takes the value when it comes', [['type', '2'], ['apply'], ['reset'], ['saved'], ['source', '2']], '2, 2 reset'],
  [
    'a late owner hands back live edits in turn',
    [
      ['live', '2'],
      ['live', '3'],
      ['source', '2'],
    ],
    '3',
  ],
  [
    'or only the last',
    [
      ['live', '2'],
      ['live', '3'],
      ['source', '3'],
    ],
    '3',
  ],
  [
    'as a text that it laid out anew',
    [
      ['live', '{"a":1}'],
      ['source', '{ "a": 1 }'],
    ],
    '{ "a": 1 }',
  ],
  [
    'or as the engine’s value',
    [
      ['live', '{"b":1.50,"1":2}'],
      ['source value', '{"b":1.50,"1":2}'],
    ],
    '{"1":2,"b":1.5}',
  ],
  [
    'another value is taken in between',
    [
      ['live', '2'],
      ['source', '7'],
    ],
    '7, 1 reset',
  ],
  [
    'and an older one, once all have come back',
    [
      ['live', '2'],
      ['live', '3'],
      ['source', '3'],
      ['source', '2'],
    ],
    '2, 1 reset',
  ],
])('%s', ([, all, expected]) => {
  expect(outcome(...all)).toBe(expected)
})

test('a text that is half written is never replaced', () => {
  // There is no copy yet, so the unfinished flag alone holds the new value back; without it the
  // same arrival would be taken and counted as a reset.
  const writing = { ...steps.initialEditState(new JsonDocument('1')), isUnfinished: true }
  expect(steps.sourceArrived(writing, new JsonDocument('2'))).toMatchObject({ resets: 0, changedElsewhere: true })
})

test('typing back to a text that only the owner’s reader takes ends the edit', () => {
  const lenient = (text: string) => JSON.parse(text.replace(/,\s*]/, ']'))
  const read = (text: string) => checkEdit(text, lenient).edit as steps.JsonEdit
  const source = steps.initialEditState(new JsonDocument('[1,]'))
  // The third argument reads the saved text with the owner's reader too. `[1,]` and `[1]` then
  // both mean what is saved and leave no copy, while `[1,2]` does.
  const copies = ['[1,2]', '[1,]', '[1]'].map(
    (text) => steps.kept(source, read(text), ({ text: saved }) => read(saved).document).copy?.text,
  )
  expect(copies).toEqual(['[1,2]', undefined, undefined])
})

test('the owner’s own reader decides, and the text keeps its digits where both mean the same', () => {
  const lenient = (text: string) => (text === '' ? null : JSON.parse(text.replace(/,\s*]/, ']')))
  const written = ['', '[1.50]', '[1.50,]', '[1'].map((text) => {
    const { edit: taken, error } = checkEdit(text, lenient)
    return taken ? [taken.document.text, steps.editedValue(taken)] : typeof error
  })
  // `[1.50]` is JSON and means the same to both readers, so its text stays. `[1.50,]` is read by
  // the lenient one alone, so its text is written from the value and becomes `[1.5]`. The empty
  // text becomes `null` by that reader's choice, and `[1` fails in both and gives a message.
  expect(written).toEqual([['null', null], ['[1.50]', [1.5]], ['[1.5]', [1.5]], 'string'])
  // With no reader of the owner's, a blank text is an error, not a value.
  expect(checkEdit(' ')).toEqual({ error: 'Empty' })
})
