/*
 * Drives the text fields in a real browser by keys, clicks and dictation, and judges them by what
 * a user would meet: the text, the focus, the caret and the buttons. Tests draw through one
 * provider, which hands the field a pretend recorder and pretend notices. The recorder asks for
 * `speech` through a function, so a test may set its words before or after it draws. `beforeEach`
 * puts the usual words back, and its returned function undoes the spies. Checks that wait use
 * `expect.element` or `expect.poll`, while `value()` reads the text at once.
 */
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { atRest, button, click, named, pressTo, sendKey } from '@quendal/design-system/layers/testing/hands'
import { type WritingFieldAddOns, WritingFieldAddOnsProvider } from '@quendal/design-system/writing-add-ons'
import { heardConsole } from '@quendal/kit/testing/console'
import { type ReactNode, useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ProInput, ProTextarea, type ProTextareaProps } from '.'
import { type PretendSpeech, pretendRecorder } from './testing/pretend-recorder'

let speech: PretendSpeech
const notify = { error: vi.fn(), info: vi.fn(), success: vi.fn() }
const RECORDER: WritingFieldAddOns = { useVoice: pretendRecorder(() => speech), notify }

beforeEach(() => {
  pretendMouse()
  heardConsole()
  speech = { words: 'and more' }
  return () => vi.restoreAllMocks()
})

/**
 * A test that needs other add-ons hands them over whole, as they replace the recorder instead of
 * being merged with it.
 */
const draw = (field: ReactNode, addOns: WritingFieldAddOns = RECORDER) =>
  render(<WritingFieldAddOnsProvider addOns={addOns}>{field}</WritingFieldAddOnsProvider>)

const text = (name = 'Note') => named('textbox', name)
/**
 * This doesn't wait, so it suits changes that must be there by the time the keys have been
 * handled. Words that arrive later need `expect.element`.
 */
const value = (name?: string) => (text(name).element() as HTMLTextAreaElement).value
/**
 * It steps back through the browser's own history of the focused text, so a change that the field
 * makes shows up here only if it went through that history.
 */
const undo = () => document.execCommand('undo')

/**
 * The text is held by the caller, as in most forms. Props come last, so a test can replace the
 * label or any handler set here.
 */
function Note({ sent, ...props }: ProTextareaProps & { sent?: (text: string) => void }) {
  const [written, setWritten] = useState('')
  return (
    <ProTextarea
      aria-label="Note"
      value={written}
      onChange={(event) => setWritten(event.currentTarget.value)}
      {...(sent && {
        // It is spread in only with `sent`, so that a note without it has no `onSubmit` at all,
        // not even an undefined one.
        onSubmit: () => {
          // This is the text of the latest render. A send that ran before dictated words were
          // rendered would pass on the text without them.
          sent(written)
          setWritten('')
        },
      })}
      {...props}
    />
  )
}

test('what is dictated lands behind the text, and undo takes it back', async () => {
  await draw(<Note />)
  await text().click()
  await userEvent.keyboard('Two boxes')
  await click(button('Start voice input'))
  await click(button('Stop recording'))
  // The space between "boxes" and "and" comes from the field, as the recorder gives "and more"
  // without one.
  await expect.element(text()).toHaveValue('Two boxes and more')
  await userEvent.keyboard(' today')
  expect(value()).toBe('Two boxes and more today')
  // The first undo takes back " today", the second the dictated words. Dictation must be a step of
  // its own for that.
  undo()
  undo()
  await expect.element(text()).toHaveValue('Two boxes')
})

test('Enter can belong to the caller: with Ctrl it makes a new line, and typing goes on there', async () => {
  const onEnterKey = vi.fn()
  await draw(<Note onEnterKey={onEnterKey} />)
  await text().click()
  // The caret stands between a and b when the line breaks, so "c" has to land at the start of the
  // second line: "a", then "cb".
  await userEvent.keyboard('ab{ArrowLeft}{Control>}{Enter}{/Control}c')
  expect(value()).toBe('a\ncb')
  // One step for the "c" and one for the line break.
  undo()
  undo()
  expect(value()).toBe('ab')
  await userEvent.keyboard('{Enter}')
  expect([onEnterKey.mock.calls.length, value()]).toEqual([1, 'ab'])
})

test('a message goes out once, however long Enter is held, and never from within a composition', async () => {
  const sent = vi.fn()
  await draw(<ProTextarea aria-label="Note" defaultValue="Hello" onSubmit={sent} submitOnEnter />)
  await text().click()
  // Browsers report key code 229 for keys that an input method is handling. That Enter picks a
  // word and must not send.
  sendKey({ key: 'Enter', keyCode: 229 })
  expect(sent).not.toHaveBeenCalled()
  sendKey({ key: 'Enter' })
  // A held key arrives as further keydown events with `repeat` set.
  for (let times = 0; times < 5; times++) sendKey({ key: 'Enter', repeat: true })
  expect(sent).toHaveBeenCalledTimes(1)
  // Two tests may click so soon after each other that the word is selected.
  await userEvent.keyboard('{End}{Shift>}{Enter}{/Shift}')
  expect([sent.mock.calls.length, value()]).toEqual([1, 'Hello\n'])
})

test('a double press sends once, also while the text still stands there', async () => {
  // The promise never settles, so the first send stays under way for the whole test.
  const sent = vi.fn(() => new Promise(() => {}))
  await draw(<ProTextarea aria-label="Note" defaultValue="Hello" onSubmit={sent} />)
  await userEvent.dblClick(button('Send'))
  expect(sent).toHaveBeenCalledOnce()
  await text().click()
  // The exclamation mark makes it another message, which may go out although the first is still
  // under way.
  await userEvent.keyboard('{End}!{Control>}{Enter}{/Control}')
  expect(sent).toHaveBeenCalledTimes(2)
})

test('by keyboard alone: three lines, the menu, the large dialog, the message, and its text again', async () => {
  const sent = vi.fn()
  await draw(<Note expandable rows={2} sent={sent} maxHeight={90} />)
  await text().click()
  await userEvent.keyboard('One{Enter}Two{Enter}Three')
  // A menu opened by keys has a row for Expand even while the corner of the field shows one too,
  // hence the last of them.
  await pressTo('{Control>}.{/Control}', button('Expand').last())
  // Escape leads back to the text first, so the second opening also shows that the menu can be
  // used again.
  await pressTo('{Escape}', text())
  await pressTo('{Control>}.{/Control}', button('Expand').last())
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('dialog').getByRole('textbox')).toHaveFocus()
  // The caret comes along into the dialog: it stood at 13, behind "Three", moves to 12, and the
  // mark goes in before the last "e".
  await userEvent.keyboard('{ArrowLeft}!')
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => page.getByRole('dialog').query()).toBeNull()
  // Text and caret both come back from the dialog. The mark went in at 12, which leaves the caret
  // at 13 of 14 characters.
  expect([value(), (text().element() as HTMLTextAreaElement).selectionStart]).toEqual(['One\nTwo\nThre!e', 13])
  await expect.element(text()).toHaveFocus()
  await userEvent.keyboard('{Control>}{Enter}{/Control}')
  expect([sent.mock.calls, value()]).toEqual([[['One\nTwo\nThre!e']], ''])
  // The caller has emptied the text by now, so this undo must bring back a message that was
  // already sent.
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.element(text()).toHaveValue('One\nTwo\nThre!e')

  // Whoever has been elsewhere may be in another chat.
  await userEvent.keyboard('{Control>}{Enter}{/Control}')
  ;(document.activeElement as HTMLElement).blur()
  await text().click()
  await userEvent.keyboard('{Control>}z{/Control}')
  // The same keys restored the message above. Here the focus had left the field after the send,
  // and the text stays empty.
  expect(value()).toBe('')
})

test('the menu of the pointer leaves the caret in the text, and copies what is written', async () => {
  // The spy keeps the test off the real clipboard, which a browser may refuse to a page.
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  await draw(<Note />)
  await text().click()
  await userEvent.keyboard('Copy me')
  await click(button('More options'))
  await atRest(button('Copy'))
  // This is the difference from a menu opened by keys, which takes the focus into its rows.
  await expect.element(text()).toHaveFocus()
  await expect.element(button('Audio settings')).toBeDisabled()
  await click(button('Copy'))
  expect(write).toHaveBeenCalledWith('Copy me')
})

test('the menu of the keys gives the keyboard back, unless a press has taken it elsewhere', async () => {
  await draw(
    <>
      <Note />
      <input aria-label="Other" />
    </>,
  )
  // A locator looks its element up at each use, so it can be made before the menu is open.
  const row = button('Voice input')
  await text().click()
  await click(button('More options'))
  await expect.element(button('Copy')).toBeVisible()
  // The pointer has already opened the menu here. The keys must still lead into it, not merely
  // close it.
  await pressTo('{Control>}.{/Control}', row)
  await pressTo('{Escape}', text())
  await pressTo('{Control>}.{/Control}', row)
  await text('Other').click()
  await expect.poll(() => row.query()).toBeNull()
  // It is checked once the menu has gone, because closing is the moment at which the focus could
  // be pulled back to the note.
  await expect.element(text('Other')).toHaveFocus()
})

test('the large dialog takes no dictation where the field takes none', async () => {
  await draw(<ProTextarea aria-label="Note" expandable rows={2} defaultValue={'a\nb\nc\nd'} enableVoice={false} />)
  await click(button('Expand'))
  await expect.element(page.getByRole('dialog').getByRole('textbox')).toBeVisible()
  // The query covers the whole page, the field as well as the dialog, and doesn't wait. The
  // dialog's text is therefore awaited first.
  expect(button('Start voice input').query()).toBeNull()
})

test('closing the large dialog asks before it throws a recording away', async () => {
  await draw(<ProTextarea aria-label="Note" expandable rows={2} maxHeight={110} defaultValue={'a\nb\nc\nd\ne'} />)
  await click(button('Expand'))
  const dialog = page.getByRole('dialog')
  // The search is kept to the dialog, since the field behind it can have a button of the same
  // name.
  await click(dialog.getByRole('button', { name: 'Start voice input' }))
  await expect.element(dialog.getByRole('button', { name: 'Stop recording' })).toBeVisible()
  // With a recording under way, Escape brings up a question instead of closing the dialog.
  await userEvent.keyboard('{Escape}')
  await click(button('Cancel & Wait'))
  await expect.element(dialog.getByRole('textbox')).toBeVisible()
  await click(dialog.getByRole('button', { name: 'Stop recording' }))
  await expect.element(dialog.getByRole('textbox')).toHaveValue('a\nb\nc\nd\ne and more')
  // The recording is over, so this Escape closes without asking, and the dictated words reach the
  // field.
  await userEvent.keyboard('{Escape}')
  await expect.element(text()).toHaveValue('a\nb\nc\nd\ne and more')
})

test('a field that is switched off while it records can still be stopped', async () => {
  const { rerender } = await draw(<Note />)
  // It has the same shape as what `draw` rendered, so React updates the note in place. A different
  // tree would mount a new one and lose the recording.
  const off = (
    <WritingFieldAddOnsProvider addOns={RECORDER}>
      <Note disabled />
    </WritingFieldAddOnsProvider>
  )
  await text().hover()
  await click(button('Start voice input'))
  await expect.element(button('Stop recording')).toBeVisible()
  await rerender(off)
  await click(button('Stop recording'))
  // The words still land in the disabled field, and without a space in front, as there was no
  // text.
  await expect.element(text()).toHaveValue('and more')
  expect(button('Stop recording').query()).toBeNull()
})

test('nothing of the field changes a text that its caller made read-only', async () => {
  await draw(
    <>
      <ProTextarea aria-label="Note" readOnly defaultValue="Signed" />
      <ProInput aria-label="Name" readOnly clearable defaultValue="Ada" />
    </>,
  )
  // Both fields are hovered first, so that buttons which a pointer brings out would be counted as
  // well.
  await text().hover()
  await text('Name').hover()
  const names = [...document.querySelectorAll('button')].map((element) => element.getAttribute('aria-label'))
  // One menu for each field is all that remains: no Clear in spite of `clearable`, and no
  // microphone.
  expect(names).toEqual(['More options', 'More options'])
})

test('a message card keeps its text element in every shape, and one long enough can be enlarged', async () => {
  await draw(
    <div style={{ width: 300 }}>
      <Note appearance="chat" composerOneRow sent={vi.fn()} />
    </div>,
  )
  // Kept for the comparison at the end. A text element mounted anew on a change of shape would
  // lose its focus, caret and undo history.
  const element = text().element()
  await text().click()
  await userEvent.keyboard('A message that is too long for the pill it began in')
  await expect
    .poll(() => document.querySelector('[data-adaptive-sizing]')?.getAttribute('data-adaptive-sizing'))
    .toBe('stacked')
  // Enter breaks the line here, as the note isn't told to send on it. The added lines make the
  // text long enough for the button.
  await userEvent.keyboard('{Enter}and{Enter}on')
  await click(button('Expand input'))
  await expect.element(text()).toHaveFocus()
  expect(text().element().clientHeight).toBeGreaterThan(200)
  await click(named('button', 'Send'))
  await expect.element(text()).toHaveValue('')
  expect([text().element() === element, document.activeElement === element]).toEqual([true, true])
})

test('a press on the empty room of a message card goes into its text, and one on what stands there does not', async () => {
  const said = <i data-testid="said">In answer to Ada</i>
  await draw(<Note appearance="chat" composerOneRow sent={vi.fn()} header={said} />)
  const card = page.elementLocator(document.querySelector('[data-composer-card]') as Element)
  await page.getByTestId('said').click()
  await expect.element(text()).not.toHaveFocus()
  const { height } = card.element().getBoundingClientRect()
  // The point lies on the left edge, slightly above the middle, where the card has neither text
  // nor header.
  await card.click({ x: 0, y: height / 2 - 4 })
  await expect.element(text()).toHaveFocus()
})

test.for(['ltr', 'rtl'])('the strip of a recording stands behind what leads the field: %s', async (dir) => {
  await draw(
    <div dir={dir} style={{ width: 400 }}>
      <Note rows={3} leading={<i data-leading="" style={{ width: 60, height: 20 }} />} />
    </div>,
  )
  await text().hover()
  await click(button('Start voice input'))
  await expect.element(page.getByRole('status')).toBeVisible()
  // A missing element counts as an empty box, so the width check below fails with a plain number
  // instead of an exception.
  const boxOf = (selector: string) => document.querySelector(selector)?.getBoundingClientRect() ?? new DOMRect()
  const [strip, leading] = [boxOf('[data-voice-strip]'), boxOf('[data-leading]')]
  expect(strip.width).toBeGreaterThan(100)
  // In a right-to-left field the strip stands to the left of the leading part, so the gap is
  // measured the other way round. Zero digits allow less than half a pixel of difference from 4.
  expect(dir === 'ltr' ? strip.left - leading.right : leading.left - strip.right).toBeCloseTo(4, 0)
})

test('a send during a recording waits for its words', async () => {
  const sent = vi.fn()
  // The words take 50 ms, long enough for a send that didn't wait to go out as "Lunch" alone.
  speech = { words: 'is ready', transcribeMs: 50 }
  await draw(<Note sent={sent} />)
  await text().click()
  await userEvent.keyboard('Lunch')
  await click(button('Start voice input'))
  await click(button('Stop recording and send'))
  // The whole list of calls is compared, so an early send without the words would fail this too.
  await expect.poll(() => sent.mock.calls).toEqual([['Lunch is ready']])
  await expect.element(text()).toHaveValue('')
})

test('words can belong elsewhere: to a message that has gone out, or to the chat where they were spoken', async () => {
  // `elsewhere` answers true, and the field then adds nothing to its own text.
  const [late, elsewhere] = [vi.fn(), vi.fn(() => true)]
  const placeRule = () => ({ away: false, write: elsewhere, afterLeave: () => false, press() {} })
  await draw(
    <>
      <Note aria-label="Sent" voiceWritesAway onLateTranscript={late} />
      <Note aria-label="Left" voicePlaceRule={placeRule} />
    </>,
  )
  for (const name of ['Sent', 'Left']) {
    await text(name).hover()
    // Both fields show a start button, in the order they are drawn, so the index picks the field.
    await click(button('Start voice input').nth(name === 'Sent' ? 0 : 1))
    await click(button('Stop recording'))
  }
  // The callbacks get the bare words, with no space for joining them to a text.
  await expect.poll(() => [late.mock.calls, elsewhere.mock.calls]).toEqual([[['and more']], [['and more']]])
  expect([value('Sent'), value('Left')]).toEqual(['', ''])
})

test('a dictation that cannot start says why', async () => {
  await draw(<Note disabled />)
  // The field puts this method on its text element, where code outside React can call it.
  const field = text().element() as HTMLTextAreaElement & { startDictation(): Promise<unknown> }
  const message = 'This field is disabled, so it cannot start dictating.'
  // A refusal is an ordinary result, not a rejected promise, and its message is the one that is
  // also shown as a notice.
  expect(await field.startDictation()).toEqual({ started: false, reason: 'field-disabled', message })
  expect(notify.error).toHaveBeenCalledWith(message)
})

test('what a host brings may fail: its part is left out, and the text stays', async () => {
  const Broken = () => {
    throw new Error('Bug')
  }
  // The three parts throw as they render. Without a boundary around each, React would unmount the
  // whole tree, text included.
  await draw(<Note defaultValue="" />, { ...RECORDER, MicButton: Broken, Menu: Broken, ContextMenu: Broken })
  await text().click()
  await userEvent.keyboard('Still here')
  await click(button('More options'))
  await expect.element(button('Audio settings')).toBeVisible()
  await expect.element(button('Start voice input')).toBeVisible()
  expect(value()).toBe('Still here')
})

// Each row holds the type, the value given, what the browser puts back, and what is shown. Tidying
// "5 Main St" and "Lisbon" into one line, or trimming an address, is no change by the user and
// isn't reported.
test.for([
  ['text', '5 Main St\nLisbon', undefined, '5 Main St Lisbon'],
  ['url', ' https://orvek.test ', undefined, 'https://orvek.test'],
  ['text', 'Ada', 'Ada Lovelace', 'Ada'],
])(
  'a line of type %s with %j reports only what the browser brought back: %s',
  async ([type, given, restored, shown]) => {
    const heard = vi.fn()
    await draw(
      <ProInput
        aria-label="Name"
        type={type}
        value={given}
        ref={(element) => {
          // The ref writes into the element as it is attached, as a browser does when it restores
          // a form. `onChange` hears "Ada Lovelace" once, and since the caller keeps its value,
          // "Ada" is shown.
          if (element && restored) element.value = restored
        }}
        onChange={(event) => heard(event.currentTarget.value)}
      />,
    )
    expect([heard.mock.calls, value('Name')]).toEqual([restored ? [[restored]] : [], shown])
  },
)

function Name(props: { onSubmit?: () => void; clearable?: boolean }) {
  const [name, setName] = useState('')
  return <ProInput aria-label="Name" value={name} onChange={(event) => setName(event.target.value)} {...props} />
}

test('one line takes dictated lines as words, without a space before the first', async () => {
  await draw(<Name clearable />)
  speech = { words: 'Ada\nLovelace' }
  // The same button is used twice: once on an empty text, where no space may lead, and once behind
  // "Ada Lovelace", where one must.
  for (const start of ['Start voice input', 'Start voice input']) {
    await text('Name').hover()
    await click(button(start))
    await click(button('Stop recording'))
  }
  await expect.element(text('Name')).toHaveValue('Ada Lovelace Ada Lovelace')
  await pressTo('{Tab}', button('Clear'))
})

test('Clear hands the keyboard to the text it has emptied, and undo brings that back', async () => {
  await draw(<Name clearable />)
  await text('Name').click()
  await userEvent.keyboard('Ada')
  await click(button('Clear'))
  await expect.element(text('Name')).toHaveValue('')
  // No click comes before this. Undo acts on the focused text, so it works only if Clear has
  // handed the focus back.
  undo()
  await expect.element(text('Name')).toHaveValue('Ada')
  await pressTo('{Tab}', button('Clear'))
  await pressTo('{Enter}', text('Name'))
  await expect.element(text('Name')).toHaveValue('')
})

test('Enter in a field of the same form saves it, and opens no menu', async () => {
  // Without `preventDefault` the browser would submit the form and leave the page of the test.
  const saved = vi.fn((event: { preventDefault(): void }) => event.preventDefault())
  await draw(
    <form onSubmit={saved}>
      <Note />
      <Name />
      <input aria-label="Title" />
      <button type="submit">Save</button>
    </form>,
  )
  await text('Title').click()
  // Enter in a plain input clicks the form's first submit button. A button of the fields without
  // `type="button"` stands before Save and would be that one.
  await userEvent.keyboard('Lunch{Enter}')
  expect(saved).toHaveBeenCalledOnce()
  expect(document.querySelector('[aria-expanded="true"]')).toBeNull()
})

test.for([200, 280, 300])('a line that is %d px wide comes to rest while it is written in', async (width) => {
  await draw(
    <div style={{ width }}>
      <ProInput aria-label="Name" clearable defaultValue="Ada Lovelace" />
    </div>,
  )
  await text('Name').click()
  const drawn = () => document.querySelector('label')?.parentElement?.innerHTML
  let last: string | undefined
  let framesAtRest = 0
  // Counts the frames in a row that drew the same markup. A line that folds and unfolds a button
  // by turns starts again from 0 and never gets to 10.
  const watch = () => {
    framesAtRest = drawn() === last ? framesAtRest + 1 : 0
    last = drawn()
    if (framesAtRest < 10) requestAnimationFrame(watch)
  }
  watch()
  // The loop stops itself at 10, so the count stays there for the poll to find.
  await expect.poll(() => framesAtRest).toBe(10)
})

test('after a press on Clear, what is typed lands in the field', async () => {
  await draw(<ProInput aria-label="Name" clearable defaultValue="Ada" />)
  await text('Name').hover()
  await click(button('Clear'))
  // The keys follow at once, with no press on the field. "AdaBen" would mean the text wasn't
  // emptied, and an empty field that the focus was lost.
  await userEvent.keyboard('Ben')
  await expect.element(text('Name')).toHaveValue('Ben')
})
