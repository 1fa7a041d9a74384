/*
 * Checks the rules behind the writing field as plain functions and classes, with nothing rendered:
 * which controls fold, what a key means, when a send may go out and how a caret follows a changed
 * text. Most tests are tables whose rows give the input and the expected outcome. The rules about
 * time run on a clock the test moves: `guarded` passes its own to the guard, and `dictating` turns
 * on fake timers. In both, the order of the calls is what is tested, since each call stands for an
 * event in the browser.
 */
import { difference, movedPlace } from '@quendal/design-system/difference'
import { ACTION_LOCK_MAX_MS } from '@quendal/design-system/press/phases'
import { expect, test, vi } from 'vitest'
import { composerExpandedMaxHeight } from './composer/frame'
import { composerSendKeyRows } from './composer/send-keys'
import { foldFieldControls, FIELD_CONTROL_SIZES as SIZES } from './layout/fold-controls'
import { splitPlacementClasses } from './layout/placement-classes'
import { type PlainFacts, plainControls } from './layout/plain-controls'
import { type ComposerKey, composerKeyIntent, enterAct } from './sending/composer-keys'
import { SendGuard } from './sending/send-guard'
import { VOICE_SEND_WAIT_MS, type VoiceFacts, VoiceSend } from './sending/voice-send'
import { shownText } from './text/shown-text'
import { micAriaLabel, retryWording } from './voice/labels'

// Each row holds the width, the folded controls and the room the buttons take. Folding the
// microphone at 200 px brings that from 110 down to 76. A width of 0 means no measurement, and
// nothing folds, so the buttons don't flicker on the first drawing.
test.for([
  ['wide', 400, [], 110],
  ['narrow', 200, ['microphone'], 76],
  ['not measured yet', 0, [], 110],
] as const)('a %s field folds what takes the room of its text', ([, fieldWidth, folded, clusterWidth]) => {
  const controls = { send: true, menuItems: true, microphone: true }
  const fold = foldFieldControls({ ...controls, fieldWidth, sizes: SIZES.fine, allowance: 18 })
  expect({ folded: fold.folded, clusterWidth: fold.clusterWidth }).toEqual({ folded, clusterWidth })
})

test('Expand gives way first, then Clear; a menu that only holds folded ones takes a button itself', () => {
  const controls = { send: true, expand: true, clear: true, microphone: true, sizes: SIZES.fine, allowance: 16 }
  // The widths go down, and what has folded stays folded: 320 keeps everything, 300 loses Expand
  // and Clear, 230 the microphone too. Send is in none of the lists.
  const folded = [320, 300, 230].map((fieldWidth) => foldFieldControls({ ...controls, fieldWidth }).folded)
  expect(folded).toEqual([[], ['expand', 'clear'], ['expand', 'clear', 'microphone']])
  const alone = { send: true, microphone: true, sizes: SIZES.fine, allowance: 18 }
  // At 150 px the microphone folds into a menu that wasn't there before. The menu's own button
  // takes its place, so the room goes from 72 to 76 instead of shrinking.
  expect([400, 150].map((fieldWidth) => foldFieldControls({ ...alone, fieldWidth }).clusterWidth)).toEqual([72, 76])
})

/**
 * A wide field at rest with everything on offer. Each test overrides only the facts it is about.
 */
const FACTS: PlainFacts = {
  controls: 'row',
  hasControlsHost: false,
  hasLineEditor: false,
  fieldWidth: 400,
  sizes: SIZES.fine,
  disabled: false,
  sendable: false,
  showsSend: false,
  expandable: true,
  overflows: true,
  enableVoice: true,
  hasAudioSettings: true,
  hasMicrophone: true,
  voiceRuns: false,
  hasMenuActions: true,
  hasMenuItems: true,
  menuFromKeyboard: false,
}

// The limit is 240 px: 239 moves Expand into the menu, 240 leaves it in the corner. A menu opened
// by keys lists it as well, so that it can be reached without a pointer.
test.for([
  ['is narrow', { fieldWidth: 239 }, 'row'],
  ['is wide enough', { fieldWidth: 240 }, 'corner'],
  ['is not measured yet', { fieldWidth: 0 }, 'corner'],
  ['has a short text', { overflows: false }, 'nowhere'],
  ['has its menu opened by keys', { menuFromKeyboard: true }, 'row and corner'],
] as const)('where a field %s, Expand stands in: %s', ([, facts, place]) => {
  const { rows, expand } = plainControls({ ...FACTS, ...facts })
  const places = [rows.expand && 'row', expand.corner && 'corner'].filter(Boolean)
  expect(places.join(' and ') || 'nowhere').toBe(place)
})

test('a recording keeps its button, also in a field without room for it', () => {
  const narrow = { ...FACTS, controls: 'inline', fieldWidth: 100 } as const
  expect(plainControls(narrow)).toMatchObject({ microphone: false, rows: { voice: true } })
  // Only `voiceRuns` differs from the line before. Folding the button now would hide the way to
  // stop.
  expect(plainControls({ ...narrow, voiceRuns: true }).microphone).toBe(true)
})

test('without menu actions the menu holds the audio settings alone; a field that is off has none', () => {
  const few = { ...FACTS, hasMenuActions: false, expandable: false }
  // The menu button stays for the sake of one row, the audio settings.
  expect(plainControls(few)).toMatchObject({ more: true, ownItems: false, rows: { audio: true, voice: false } })
  expect(plainControls({ ...FACTS, disabled: true }).more).toBe(false)
})

test('classes about a place among others go to the wrapper, whatever their variants', () => {
  // Variants, the important mark, a minus and values in brackets all have to be seen through to
  // find the class itself.
  const placing =
    'flex-1 sm:w-full !mt-2 -ml-1 min-w-0 hidden self-end col-span-2 max-w-[calc(100%-2rem)] grow flex-[2]'
  // Some look much like those above: `flex` is about the field's own content while `flex-1` is
  // about its place, and `max-h-40` stays where `max-w-[…]` goes.
  const others = 'h-full text-sm mono p-2 flex items-center hover:bg-muted max-h-40'
  expect(splitPlacementClasses(`${placing} ${others}`)).toEqual({ placement: placing, own: others })
})

/**
 * Only what differs from a plain Enter is given. Command and Control both count as the modifier.
 */
const KEYS = {
  enter: {},
  'shift enter': { shiftKey: true },
  'mod enter': { metaKey: true },
  'mod shift enter': { ctrlKey: true, shiftKey: true },
  'the end of a composition': { keyCode: 229 },
  'a letter': { key: 'a' },
} satisfies Record<string, Partial<ComposerKey>>

// The four meanings follow the order in which the rules are built below: no run modes, then run
// modes, each first without and then with `submitOnEnter`. With both on, the modifier gives
// "send-other", as Enter alone already sends.
test.for([
  ['enter', 'new-line', 'send', 'new-line', 'send'],
  ['shift enter', 'new-line', 'new-line', 'new-line', 'new-line'],
  ['mod enter', 'send', 'send', 'send', 'send-other'],
  ['mod shift enter', 'send', 'send', 'stop-and-send', 'stop-and-send'],
  ['the end of a composition', undefined, undefined, undefined, undefined],
  ['a letter', undefined, undefined, undefined, undefined],
] as const)('%s means %s, or %s where Enter sends; while an answer runs %s, or %s', ([key, ...meanings]) => {
  const rules = [false, true].flatMap((supportsRunModes) =>
    [false, true].map((submitOnEnter) => ({ supportsRunModes, submitOnEnter })),
  )
  // `KEYS` is spread last, so the letter replaces Enter.
  expect(rules.map((rule) => composerKeyIntent({ key: 'Enter', ...KEYS[key] }, rule))).toEqual(meanings)
})

// A caller who takes Enter comes before sending: with both, the modifier no longer sends. In a
// field of many lines it breaks the line instead, as plain Enter can't.
test.for([
  ['nobody', {}, [undefined, undefined, undefined]],
  ['the caller', { isCallers: true, sends: true }, ['tell-caller', undefined, undefined]],
  ['the caller of many lines', { isCallers: true, hasLines: true }, ['tell-caller', undefined, 'new-line']],
  ['sending, with ⌘', { sends: true }, [undefined, undefined, 'send']],
  ['sending, alone', { sends: true, submitOnEnter: true, submitOnCmdEnter: false }, ['send', undefined, undefined]],
] as const)('Enter that is for %s acts alone, with Shift and with ⌘', ([, rules, acts]) => {
  const keys = [KEYS.enter, KEYS['shift enter'], KEYS['mod enter']]
  // `submitOnCmdEnter` is left out, and the fourth row still sends with ⌘, so it is on unless
  // switched off.
  const plain = { isCallers: false, hasLines: false, sends: false }
  expect(keys.map((key) => enterAct({ key: 'Enter', ...key }, { ...plain, ...rules }))).toEqual(acts)
})

test('the hints name the keys that send', () => {
  const hints = (running: boolean, enter: 'queue' | 'send-now') =>
    composerSendKeyRows({ submitOnEnter: true, running, enter, mod: '⌘' }).map(({ label, keys }) =>
      [label, ...keys].join(' '),
    )
  expect(hints(false, 'queue')).toEqual(['Send ↵', 'New line ⇧ ↵'])
  expect(hints(true, 'queue')).toEqual(['Queue ↵', 'Steer in now ⌘ ↵', 'Stop and send ⌘ ⇧ ↵'])
  // The setting swaps Enter with ⌘ Enter. Stop and send keeps its keys.
  expect(hints(true, 'send-now')).toEqual(['Steer in now ↵', 'Queue ⌘ ↵', 'Stop and send ⌘ ⇧ ↵'])
  expect([900, 400].map(composerExpandedMaxHeight)).toEqual([460, 200])
})

function guarded() {
  let now = 0
  const guard = new SendGuard('Send', () => now)
  const press = (clicks = 1) => {
    guard.pointerDown()
    guard.mouseDown(clicks)
  }
  // As in a button's handler, the guard is asked first and told of a send only if it allowed one.
  // `clicks` is the browser's click count, which is 0 for a click without a pointer.
  const click = (clicks = 1) => {
    const allowed = guard.allows(clicks)
    if (allowed) guard.sent()
    return allowed
  }
  return { guard, press, click, later: (ms: number) => (now += ms) }
}

test('the second click of a double click does not act under a label that came meanwhile', () => {
  const { guard, press, click, later } = guarded()
  press()
  expect(click()).toBe(true)
  // The label changes after the first click, so the second click of the pair would stop what the
  // first one started.
  guard.setJob('Stop')
  later(100)
  press(2)
  expect(click(2)).toBe(false)
  // The clock stands at 399 ms, where even a fresh single press is refused. One more millisecond
  // lets it through.
  later(299)
  press()
  expect(click()).toBe(false)
  later(1)
  press()
  expect(click()).toBe(true)
})

test('a press that began under another label sends nothing; a screen reader needs no press', () => {
  const { guard, press, click } = guarded()
  press()
  guard.setJob('Stop')
  expect(click()).toBe(false)
  // This key press begins under "Stop" and its click comes under "Send", so it is refused. That
  // uses the press up, and the next click, with none before it, is allowed.
  guard.keyDown(' ', false)
  guard.setJob('Send')
  expect([click(0), click(0)]).toEqual([false, true])
})

test('a text that is on its way does not go out again, unless it is changed or takes too long', async () => {
  const { guard, later } = guarded()
  const { promise, resolve } = Promise.withResolvers<void>()
  // Follows the promise afresh each time, so every case starts from a text that is on its way.
  const repeats = (change: () => unknown) => {
    guard.follow(promise)
    const before = guard.repeats
    change()
    return [before, guard.repeats]
  }
  expect(repeats(() => guard.textChanged())).toEqual([true, false])
  expect(repeats(() => guard.setJob('Stop'))).toEqual([true, false])
  // The promise is still pending here. The time limit alone ends the lock, so a send that never
  // settles can't block the field for good.
  expect(repeats(() => later(ACTION_LOCK_MAX_MS))).toEqual([true, false])
  guard.follow(promise)
  resolve()
  // Handlers put on the promise earlier run before this line goes on, so the guard has heard of
  // the end.
  await promise
  expect(guard.repeats).toBe(false)
})

function dictating({ text = 'Hello' } = {}) {
  vi.useFakeTimers()
  const heard: string[] = []
  const host = { text, stops: true }
  // The host is asked for through a function and reads `host.text` when called, so words added
  // later are part of what is sent.
  const send = new VoiceSend(() => ({
    submit: () => void heard.push(`sent ${host.text}`),
    canStillSend: () => host.text !== '',
    stopDictation: () => void heard.push('stopped'),
    onLateTranscriptDone: () => void heard.push('late words came'),
  }))
  const idle = { recording: false, transcribing: false, starting: false, place: 'A', away: false }
  // Each update states all the facts. Without arguments it reports a recorder at rest.
  const now = (facts: Partial<VoiceFacts> = {}) => send.update({ ...idle, ...facts })
  return { send, host, heard, now }
}

test('a send waits for the words that are being dictated', () => {
  const { send, host, heard, now } = dictating()
  now({ recording: true })
  send.send()
  // A second send while the first one waits adds neither another stop nor another message.
  send.send()
  now({ transcribing: true })
  host.text = 'Hello there'
  now()
  // Rest alone doesn't send at once. The message goes out on a timer, which has to run first.
  vi.runAllTimers()
  expect([heard, send.isWaiting()]).toEqual([['stopped', 'sent Hello there'], false])
})

test('a recorder that rests between its recording and its words does not let the message go without them', () => {
  const { send, host, heard, now } = dictating()
  now({ recording: true })
  send.send()
  // The recorder looks finished for a moment. Sending here would let "Hello" go without its last
  // word.
  now()
  now({ transcribing: true })
  // The timer that the short rest started must not fire while the words are still being worked
  // out.
  vi.advanceTimersByTime(100)
  host.text = 'Hello there'
  now()
  vi.advanceTimersByTime(100)
  expect(heard).toEqual(['stopped', 'sent Hello there'])
})

test('a recording that has yet to begin is stopped as it does', () => {
  const { send, heard, now } = dictating()
  now({ starting: true })
  send.send()
  // There is nothing to stop yet, so the request is kept until the recording begins.
  expect(heard).toEqual([])
  now({ recording: true })
  expect(heard).toEqual(['stopped'])
})

test.for([
  ['the person opens another chat', { place: 'B' }],
  ['the dictation is left behind', { away: true }],
] as const)('when %s, a waiting send ends unsent', ([, elsewhere]) => {
  const { send, heard, now } = dictating()
  now({ recording: true })
  send.send()
  now({ transcribing: true, ...elsewhere })
  // The recorder comes to rest, which would otherwise let the message go, but into the wrong chat.
  now(elsewhere)
  vi.runAllTimers()
  expect([heard, send.isWaiting()]).toEqual([['stopped'], false])
})

// After the limit "Hello" goes out without its words, and these are reported once they come. An
// empty text can't be sent, so the wait just ends and nothing counts as late.
test.for([
  ['Hello', true, ['sent Hello', 'late words came']],
  ['', false, []],
] as const)(
  'a message of %j does not wait for ever, and only one that went out has late words',
  ([text, isLate, then]) => {
    const { send, heard, now } = dictating({ text })
    now({ transcribing: true })
    send.send()
    vi.advanceTimersByTime(VOICE_SEND_WAIT_MS)
    expect([send.isLate, send.isWaiting()]).toEqual([isLate, false])
    now()
    expect(heard).toEqual(then)
  },
)

// The expected places are those of the start, the end of the change and the end of the text. In
// the first row 4 characters go in at 4, so 4 becomes 8 and 7 becomes 11. The two faces share
// their first half in UTF-16, yet the change covers both halves, as cutting between them would
// leave a broken character.
test.for([
  ['one two', 'one and two', { start: 4, end: 4, inserted: 'and ' }, [0, 8, 11]],
  ['aaa', 'aa', { start: 2, end: 3, inserted: '' }, [0, 2, 2]],
  ['😀', '😁', { start: 0, end: 2, inserted: '😁' }, [0, 2, 2]],
  ['', 'new', { start: 0, end: 0, inserted: 'new' }, [3, 3, 3]],
] as const)('%j becomes %j by one piece, and a caret stays with its word', ([before, after, change, places]) => {
  const found = difference(before, after)
  expect(found).toEqual(change)
  expect([0, found.end, before.length].map((place) => movedPlace(place, found))).toEqual(places)
})

test('any value shows as a text', () => {
  const circle: Record<string, unknown> = {}
  circle.self = circle
  // An object is written as indented JSON. One that contains itself can't be, and gives an empty
  // text instead of an exception.
  expect([null, undefined, 7, 'a', { a: 1 }, circle].map(shownText)).toEqual(['', '', '7', 'a', '{\n  "a": 1\n}', ''])
})

test('the microphone says what it does, and what to do after an error', () => {
  const names = [true, false].flatMap((isRecording) =>
    [{ isRecording }, { isRecording, label: 'Note' }].map(micAriaLabel),
  )
  expect(names).toEqual([
    'Stop recording',
    'Stop recording for Note',
    'Start voice input',
    'Start voice input for Note',
  ])
  // A closing full stop gives way to the hint. A message that already says to try again, in
  // whatever case, is only trimmed.
  expect(['No sound.', ' Please Try again. ', 'Too short'].map(retryWording)).toEqual([
    'No sound — try again',
    'Please Try again.',
    'Too short — try again',
  ])
})
