/*
 * Drives the block controls in a browser page, by keyboard, pointer and direct calls, and checks
 * the text that comes out. `Block` keeps the drawn text in state and copies it, with its setter,
 * to module variables; `View` does the same with the controls. A test can so read the text, change
 * it from outside as another writer would, or call the controls without the panel. The variables
 * belong to whatever drew last, so a test renders one `Block` at a time. Writes are drawn later,
 * which is why most texts are polled.
 */
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { button, click, doublePress, named, pressTo, sendKey } from '@quendal/design-system/layers/testing/hands'
import { registerToast } from '@quendal/kit/notify'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { resizePage } from '@quendal/testing/page-size'
import { type ReactNode, useState } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { collectBlockMenuRows } from '../../blocks/menu/rows'
import { BlockMenuScope } from '../../blocks/menu/scope'
import { BLOCK_SAMPLES } from '../editors/testing/samples'
import {
  type BlockControlsModel,
  BlockControlsSlot,
  BlockEditHistoryProvider,
  BlockEditProvider,
  InlineControlField,
  InlineRowPopover,
  useBlockEdit,
} from './'
import { LatePanelButton } from './late-panel'
import { preloadBlockControls, useBlockControlsFor } from './use-block-controls-for'

beforeEach(async () => {
  freshHost()
  pretendMouse()
  registerKindHost({ unifiedBlocks: true })
  // The controls of the samples are loaded before anything is drawn. Some tests call `controls?.`
  // right after rendering, and with no controls yet such a call would do nothing in silence.
  await Promise.all(Object.keys(BLOCK_SAMPLES).map(preloadBlockControls))
})

/** What the notices of the test say, each with its button. */
function heardNotices() {
  const notices: { words: string; copy(): unknown }[] = []
  // A notice is kept as `title: description`. `copy` presses its button, and does nothing for a
  // notice that has none.
  const error = (
    title: unknown,
    { description, action }: { description?: unknown; action?: { onClick(): unknown } } = {},
  ) => void notices.push({ words: `${title}: ${description}`, copy: () => action?.onClick() })
  // What registering returns is run when the test ends, so a later test doesn't fill this list.
  onTestFinished(registerToast({ error }))
  return notices
}

let controls: BlockControlsModel | undefined
let text = ''
let setText: (text: string) => void

function View({ type }: { type: string }) {
  controls = useBlockControlsFor(type, text, useBlockEdit())
  return (
    <>
      <InlineControlField controls={controls} fieldKey="title" value={controls?.model.title}>
        Title
      </InlineControlField>
      <BlockControlsSlot controls={controls} title="Its fields" />
    </>
  )
}

interface BlockProps {
  type: string
  given?: string
  isStreaming?: boolean
  /** Where each new text goes; by default it is drawn. */
  onWrite?(text: string): void
  children?: ReactNode
}

/**
 * Without `replace` the text can't be changed, yet `offered` stays set, so `isStreaming` stands
 * for a block that can be edited later. With `onWrite` the new text goes elsewhere and the drawn
 * one stays old, as if the embedding were slow to draw.
 */
function Block({ type, given = BLOCK_SAMPLES[type] ?? '', isStreaming, onWrite, children }: BlockProps) {
  const [drawn, setDrawn] = useState(given)
  text = drawn
  setText = setDrawn
  return (
    <BlockEditProvider
      source={drawn}
      replace={isStreaming ? undefined : (_, next) => (onWrite ?? setDrawn)(next)}
      offered
    >
      <BlockMenuScope>
        {children ?? <View type={type} />}
        <button type="button" data-place="">
          Outside
        </button>
      </BlockMenuScope>
    </BlockEditProvider>
  )
}

const panel = named('dialog', 'Its fields')
/**
 * The rows are collected from the outside button, which lies in the same menu scope as the block.
 */
const menuRows = () =>
  collectBlockMenuRows(document.querySelector('[data-place]')).map(({ label, disabled, reason }) => ({
    label,
    disabled,
    reason,
  }))
const PEOPLE = 'name,city,born\nAda,London,1815\nBen,Oslo,1990\n'

test('by keyboard: a new row takes it, a moved row keeps it, and Escape gives back first the text, then the page', async () => {
  await render(<Block type="csv" given={PEOPLE} />)
  button('Controls').element().focus()
  await pressTo('{Enter}', panel)
  button('Add row').element().focus()
  await pressTo('{Enter}', named('textbox', 'name').last())
  await userEvent.keyboard('Cleo{Enter}')
  // The new row is filled up to the three columns, with the typed name in the first.
  expect(text).toBe(`${PEOPLE}Cleo,,\n`)

  const up = button('Move up')
  up.last().element().focus()
  await userEvent.keyboard('{Enter}')
  // The keyboard went along with the row, so the next Enter moves Cleo again and not the row that
  // took her place.
  await expect.poll(() => text).toBe('name,city,born\nAda,London,1815\nCleo,,\nBen,Oslo,1990\n')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => text).toBe('name,city,born\nCleo,,\nAda,London,1815\nBen,Oslo,1990\n')
  // It can't go further. One press too many must not bring it back.
  await expect.element(up.nth(3)).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  expect(text).toBe('name,city,born\nCleo,,\nAda,London,1815\nBen,Oslo,1990\n')

  const city = named('textbox', 'city').first()
  city.element().focus()
  await userEvent.keyboard('Rome')
  // While an input method is composing, Escape belongs to it, and the field must keep what was
  // typed.
  sendKey({ key: 'Escape', isComposing: true })
  await expect.element(city).toHaveValue('Rome')
  // The first real Escape gives back the city as it was, which is empty for Cleo. The panel stays
  // open until the next one, and that returns the keyboard to the button.
  await userEvent.keyboard('{Escape}')
  await expect.element(city).toHaveValue('')
  await expect.element(panel).toBeVisible()
  await pressTo('{Escape}', button('Controls'))
  expect(panel.query()).toBeNull()
})

test('when a row goes, its neighbour has the keyboard', async () => {
  await render(<Block type="csv" given={PEOPLE} />)
  await click(button('Controls'))
  const remove = button('Remove row')
  remove.last().element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => text).toBe('name,city,born\nAda,London,1815\n')
  // The press removed Ben, so the last button is now Ada's. After the second press no person is
  // left, and `Add row` takes the keyboard.
  await expect.element(remove.last()).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Add row')).toHaveFocus()
})

test('a double press is for one row, and so is a key that is held on what removes them', async () => {
  const given = `${PEOPLE}Cleo,Rome,1970\nDan,Bergen,1980\n`
  await render(<Block type="csv" given={given} />)
  await click(button('Controls'))
  // Buttons of the same name for the three columns come before those of the rows, so place 4 is
  // the second row: first Ben, and Cleo once he is gone.
  const ofRows = (name: string) => named('button', name).nth(4)
  // If both presses counted, the second would fall on the row that moved up, and Cleo would go
  // with Ben.
  await doublePress(ofRows('Remove row'))
  await expect.poll(() => text).toBe(given.replace('Ben,Oslo,1990\n', ''))
  // A second press would fall on Dan, who now stands in that place, and put the two back in their
  // old order.
  await doublePress(ofRows('Move down'))
  const moved = 'name,city,born\nAda,London,1815\nDan,Bergen,1980\nCleo,Rome,1970\n'
  await expect.poll(() => text).toBe(moved)
  // It has to be cancelable: `dispatchEvent` returns false just when a handler has prevented the
  // default.
  const held = new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true, cancelable: true })
  // The engine would press the button again.
  expect(ofRows('Remove row').element().dispatchEvent(held)).toBe(false)
})

test('the last block of a page opens its panel where all of it can be reached', async () => {
  await render(
    <>
      <div style={{ height: '100vh' }} />
      <Block type="tasks" />
    </>,
  )
  // At the very end of the page there is no more room below the block, so a panel that simply
  // opened downwards would be cut off.
  window.scrollTo(0, document.documentElement.scrollHeight)
  await click(button('Controls'))
  await expect.element(panel).toBeVisible()
  // The ratio of 1 asks for the whole button; one that is partly cut off fails.
  await expect.element(button('Add row')).toBeInViewport({ ratio: 1 })
})

test('a long table draws the rows that are near, and a new one wherever it is', async () => {
  const rows = [...Array(300).keys()].map((number) => `Ada ${number},${number}\n`)
  await render(<Block type="csv" given={`name,born\n${rows.join('')}`} />)
  await click(button('Controls'))
  const names = named('textbox', 'name')
  await expect.element(names.first()).toBeVisible()
  // Of the 300 rows fewer than 100 are in the document. The limit is checked again after a row is
  // added at the far end, so reaching it must not draw the rows between.
  expect(names.elements().length).toBeLessThan(100)
  button('Add row').element().focus()
  await userEvent.keyboard('{Enter}')
  // The new row is number 301, far from those drawn first, and must be drawn before it can take
  // the keyboard.
  await expect.element(names.last()).toHaveFocus()
  await userEvent.keyboard('Cleo{Enter}')
  await expect.poll(() => text.endsWith('Ada 299,299\nCleo,\n')).toBe(true)
  expect(names.elements().length).toBeLessThan(100)
})

test('changes that are not drawn yet are built on, and never undone', async () => {
  const written: string[] = []
  const notices = heardNotices()
  // The new texts are just collected, so the block goes on drawing `PEOPLE` while five changes
  // follow one another. Each has to start from the latest written text, or the earlier ones would
  // be lost.
  await render(<Block type="csv" given={PEOPLE} onWrite={(next) => written.push(next)} />)
  controls?.setCell('rows', 0, 'c1', 'Paris')
  controls?.setCell('rows', 0, 'c2', '1816')
  controls?.setCell('rows', 0, 'c2', '1817')
  controls?.shiftRow(['rows'], 0, 1)
  // Places count in the rows as they are drawn. Ada was moved below Ben in the written text, but
  // place 1 still means Ben, so Ada is the one who stays.
  controls?.removeRow(['rows'], 1)
  expect(written.at(-1)).toBe('name,city,born\nAda,Paris,1817\n')
  expect(notices).toEqual([])
})

test('of a text with line breaks only the typed letter changes, and none is lost', async () => {
  // The address is one quoted cell with a line break inside. A text field shows that break as a
  // line feed alone, so writing the field's value back as it is would change the first break too.
  const given = 'name,address\r\nAda,"12 High St\r\nLondon"\r\n'
  await render(<Block type="csv" given={given} />)
  await click(button('Controls'))
  const address = named('textbox', 'address')
  await click(address)
  // The caret goes to the very end of the field first, and Enter then commits the value.
  await userEvent.keyboard('{Control>}{End}{/Control}!{Enter}')
  await expect.poll(() => text).toBe(given.replace('London', 'London!'))
  // Shift with Enter breaks the line instead of committing. The break is a line feed in the field
  // and becomes `\r\n` in the text, like the others.
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}UK')
  await expect.element(address).toHaveValue('12 High St\nLondon!\nUK')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => text).toBe(given.replace('London', 'London!\r\nUK'))
  await expect.element(address).toHaveFocus()
})

test('a drawing that is emptied stays until there is another, and keeps its kind of line breaks', async () => {
  const notices = heardNotices()
  const given = '<svg>\r\n</svg>'
  const written: string[] = []
  await render(<Block type="svg" given={given} onWrite={(next) => written.push(next)} />)
  await click(button('Controls'))
  const source = named('textbox', /./)
  await click(source)
  // Control with Enter commits this field, as Enter alone is a line break in it. The emptied value
  // stays in the field, but no empty text is handed on.
  await userEvent.keyboard('{Control>}a{/Control}{Delete}{Control>}{Enter}{/Control}')
  await expect.element(source).toHaveValue('')
  await userEvent.keyboard('<svg>{Enter}<g/></svg>{Control>}{Enter}{/Control}')
  // The line feed that was typed takes the kind of line end that the given drawing has.
  await expect.poll(() => written.at(-1)).toBe('<svg>\r\n<g/></svg>')
  expect(written).not.toContain('')
  expect(notices).toEqual([])
})

test('a value that has changed under a field is not overwritten, and what was typed can be copied', async () => {
  const notices = heardNotices()
  // The clipboard is replaced by a spy, so the test needs no permission and can see what was
  // copied.
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  await render(<Block type="csv" given={PEOPLE} />)
  await click(button('Controls'))
  const city = named('textbox', 'city')
  await city.first().fill('Rome')
  // This changes the name in the row that is being edited, but not its city, so `Rome` can still
  // be written.
  setText(PEOPLE.replace('Ada', 'Ada L.'))
  await expect.poll(() => text).toContain('Ada L.')
  // Going to the other field commits `Rome`, and the new name above it is kept.
  await city.last().fill('Bergen')
  await expect.poll(() => text).toBe('name,city,born\nAda L.,Rome,1815\nBen,Oslo,1990\n')
  // Now the very value under the typed `Bergen` changes. Committing would overwrite `Lima` unseen,
  // so it is refused and told instead.
  setText(text.replace('Oslo', 'Lima'))
  await expect.poll(() => text).toContain('Lima')
  await userEvent.keyboard('{Enter}')
  expect(notices.map(({ words }) => words)).toEqual(['Not saved: The block changed while you edited'])
  await notices[0]?.copy()
  // The copy is the whole text as the edit would have made it, with `Bergen` in place of `Lima`;
  // the block itself keeps `Lima`.
  expect(copied).toHaveBeenLastCalledWith('name,city,born\nAda L.,Rome,1815\nBen,Bergen,1990\n')
  expect(text).toBe('name,city,born\nAda L.,Rome,1815\nBen,Lima,1990\n')
})

test('a field that is typed into stays beside its row when somebody adds one above', async () => {
  await render(<Block type="csv" given={PEOPLE} />)
  await click(button('Controls'))
  const city = named('textbox', 'city')
  await city.last().fill('17')
  const typed = city.last().element()
  // Ben's row goes from second to third. The typed `17` has to go with it, and not stay in the
  // second place, which is Ada's now.
  setText(PEOPLE.replace('Ada', 'Cleo,Rome,1901\nAda'))
  await expect.element(city.nth(2)).toHaveValue('17')
  // It must be the same element and not a new one with the same value, since a new one would lose
  // the keyboard and the caret.
  expect(city.last().element()).toBe(typed)
  expect(document.activeElement).toBe(typed)
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => text).toBe('name,city,born\nCleo,Rome,1901\nAda,London,1815\nBen,17,1990\n')
})

test('a value that the text can’t hold is told, and can be copied', async () => {
  const notices = heardNotices()
  const copied = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  await render(<Block type="progress_tracker" />)
  // The first value is refused and told. The second, which has spaces around it, adds no notice,
  // so one is expected in all.
  controls?.set('phase0', 'Before * after')
  controls?.set('phase0', ' Before ')
  expect(notices.map(({ words }) => words)).toEqual(["Not saved: This block can't hold that value"])
  await notices[0]?.copy()
  // What is copied is the value alone, since there is no text that could hold it.
  expect(copied).toHaveBeenLastCalledWith('Before * after')
})

test('a field for numbers takes nothing else, and what is typed when the fields go isn’t lost', async () => {
  const notices = heardNotices()
  await render(<Block type="chart" />)
  await click(button('Controls'))
  // The first is the column's colour.
  const sales = named('textbox', 'Sales').nth(1)
  // Each pair is what is typed and the number in the text after it. Words and a blank leave the
  // number before them, 12.50 and then 1000; `1e3` and `0x10` are written out as 1000 and 16.
  for (const [typed, member] of [
    ['many', '12.50'],
    ['1e3', '1000'],
    [' ', '1000'],
    ['0x10', '16'],
  ] as const) {
    await sales.fill(typed)
    await userEvent.keyboard('{Enter}')
    await expect.poll(() => text).toContain(`"sales": ${member},`)
  }
  await sales.fill('6')
  // As in a panel with a single field, which the Tab key never leaves.
  sendKey({ key: 'Tab' })
  await expect.poll(() => text).toContain('"sales": 6,')
  await sales.fill('7')
  // A press outside takes the focus from the field, and that commits it as well.
  await click(button('Outside'))
  await expect.poll(() => text).toContain('"sales": 7,')
  await click(button('Controls'))
  await sales.fill('8')
  expect(notices).toEqual([])
  // The new text has no chart, so the fields vanish with `8` still uncommitted. It can't be
  // written any more: one notice tells of it, and the new text is left alone.
  setText('No chart any more')
  await expect.poll(() => notices.length).toBe(1)
  expect(text).toBe('No chart any more')
  // What changes nothing is no loss.
  controls?.set('title', controls.model.title)
  expect(notices.length).toBe(1)
})

test('while an answer arrives the place is held, and then it is used or says why not', async () => {
  // The block is drawn without a way to write but with `offered` set, so the button is there,
  // disabled and with its reason, and does not appear later with a jump.
  const { rerender } = await render(<Block type="csv" given={PEOPLE} isStreaming />)
  const slot = button('Controls')
  const reason = 'Controls open when the answer finishes'
  await expect.element(slot).toBeDisabled()
  await expect.element(slot).toHaveAttribute('title', reason)
  expect(menuRows()).toEqual([{ label: 'Controls', disabled: true, reason }])
  // The same block is drawn again with a way to write, as when the answer has ended.
  await rerender(<Block type="csv" given={PEOPLE} />)
  await expect.element(slot).toBeEnabled()
  expect(menuRows()).toEqual([{ label: 'Controls' }])
  // A lone quote can't be read as a table. The button stays with another reason, while the menu
  // drops its row.
  setText('"')
  await expect.element(slot).toHaveAttribute('title', 'Nothing here to change')
  expect(menuRows()).toEqual([])
})

test('the menu’s row opens the panel, and moving a row to another parent leaves it open', async () => {
  await render(<Block type="math_problem" />)
  // The row is run directly, without a menu on the page, so the panel has to open without a press
  // on its own button.
  collectBlockMenuRows(document.querySelector('[data-place]'))[0]?.run()
  await expect.element(panel).toBeVisible()
  await click(button('Move to…').first())
  await userEvent.keyboard('{ArrowDown}{Enter}')
  // The step is now found after the text `Try 2`, which means that it lies under the other parent.
  await expect.poll(() => text.indexOf('Take 1 away') > text.indexOf('Try 2')).toBe(true)
  await expect.element(panel).toBeVisible()
  // The button that was pressed moved away with its row. The keyboard must end on something in the
  // panel, and not on the panel as a whole.
  await expect.poll(() => panel.element().contains(document.activeElement)).toBe(true)
  expect(document.activeElement).not.toBe(panel.element())
})

test('a title is changed in place', async () => {
  await render(<Block type="chart" />)
  const inPlace = named('button', 'Title')
  await expect.element(inPlace).toHaveAttribute('title', 'Edit title')
  inPlace.element().focus()
  // Space opens the field as Enter does, and Tab commits it and goes on.
  await pressTo(' ', named('textbox', 'Title'))
  await userEvent.keyboard('Income{Tab}')
  await expect.poll(() => text).toContain('"title": "Income"')
  await expect.element(inPlace).toBeVisible()
  // Tab has left the title, so Shift with Tab goes back to it before Enter opens it again.
  await pressTo('{Shift>}{Tab}{/Shift}{Enter}', named('textbox', 'Title'))
  await pressTo('Costs{Enter}', inPlace)
  await expect.poll(() => text).toContain('"title": "Costs"')
  await pressTo('{Enter}', named('textbox', 'Title'))
  // An Enter that is still held from opening the field must not commit and close it at once.
  sendKey({ key: 'Enter', repeat: true })
  await expect.element(named('textbox', 'Title')).toHaveFocus()
  // The first Escape gives back the text and the second closes the field, so `Sales` is never
  // written.
  await pressTo('Sales{Escape}{Escape}', inPlace)
  expect(text).toContain('"title": "Costs"')
})

test('undo and redo are the embedding’s, but for a field that is typed into', async () => {
  const history = { undo: vi.fn(), redo: vi.fn() }
  await render(
    <BlockEditHistoryProvider value={history}>
      <Block type="chart" />
    </BlockEditHistoryProvider>,
  )
  await click(button('Controls'))
  // Undo comes first in the pair, then redo.
  const counts = () => [history.undo.mock.calls.length, history.redo.mock.calls.length]
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(counts()).toEqual([1, 0])
  sendKey({ key: 'y', metaKey: true })
  // Of these last three presses, two are counted as redo.
  await userEvent.keyboard('{Control>}y{Shift>}z{/Shift}{/Control}')
  expect(counts()).toEqual([1, 2])
  await click(named('textbox', 'Title'))
  // In a field the keys undo the typing there, so the embedding's counts stay as they were.
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(counts()).toEqual([1, 2])
})

test('when the panel can’t load, that is told, and only the next press tries again', async () => {
  const notices = heardNotices()
  vi.spyOn(LatePanelButton, 'isLoaded').mockReturnValue(false)
  // The promise is settled by hand, so the button can be seen busy before the loading fails.
  const loading = Promise.withResolvers<never>()
  vi.spyOn(LatePanelButton, 'preload').mockReturnValue(loading.promise)
  await render(<Block type="chart" />)
  const told = 'Controls did not load: Check the connection and try again'
  await click(button('Controls'))
  await expect.element(button('Controls')).toHaveAttribute('aria-busy', 'true')
  loading.reject(new Error('Offline'))
  await expect.poll(() => notices.map(({ words }) => words)).toEqual([told])
  // The mocked promise is already rejected, so this press fails at once and is told a second time.
  await click(button('Controls'))
  await expect.poll(() => notices.length).toBe(2)
  vi.restoreAllMocks()
  // By now another block has loaded the panel.
  setText(text.replace('"title"', '"title" '))
  await expect.poll(() => text).toContain('"title" ')
  // The panel could be shown by now, but a press that failed earlier must not open it without
  // being asked; it takes another press.
  expect(panel.query()).toBeNull()
  await click(button('Controls'))
  await expect.element(panel).toBeVisible()
})

test('one row is changed where the block shows it', async () => {
  const onClose = vi.fn()
  // It is a component so that `controls` is read when it is drawn, after `View` beside it has set
  // them. An element made here would hold the value from before the first draw.
  const Row = () => (
    <InlineRowPopover controls={controls} rowsKey="rows" index={1} at={{ x: 20, y: 40 }} onClose={onClose} />
  )
  await render(
    <Block type="stats">
      <View type="stats" />
      <div className="relative">
        <Row />
      </div>
    </Block>,
  )
  await expect.element(named('textbox', 'Label')).toHaveFocus()
  await userEvent.keyboard('Orders{Enter}')
  // The two spaces before `value` come from the sample and show that the rest of the row was not
  // laid out again.
  await expect.poll(() => text).toContain('"label": "Orders",  "value": "31"')
  await userEvent.keyboard('{Escape}')
  expect(onClose).toHaveBeenCalledTimes(1)
})

test('on a phone the panel is a sheet, and a text is written when its writer pauses', async () => {
  // At this width the panel is drawn as a sheet instead of a popover.
  await resizePage(320)
  const [undo, onKeyDown] = [vi.fn(), vi.fn()]
  await render(
    <BlockEditHistoryProvider value={{ undo, redo: vi.fn() }}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it stands for a card that answers to keys. */}
      <div onKeyDown={onKeyDown}>
        <Block type="svg" />
      </div>
    </BlockEditHistoryProvider>,
  )
  await click(button('Controls'))
  await expect.element(panel).toBeVisible()
  // The keyboard goes to the sheet itself and not to its text field, so the next undo is the
  // embedding's.
  await expect.element(panel).toHaveFocus()
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(undo).toHaveBeenCalledTimes(1)
  // React passes events on to the component's parents even from a layer drawn elsewhere in the
  // page. The surrounding card must not hear keys that are meant for the panel.
  expect(onKeyDown).not.toHaveBeenCalled()
  expect(panel.element().querySelector('[data-block-controls-sheet] textarea')).not.toBeNull()
  await click(named('textbox', /./))
  // Nothing commits the text here, neither a key nor leaving the field; the pause alone writes it,
  // and the field keeps the keyboard.
  await userEvent.keyboard('<!-- a circle -->')
  await expect.poll(() => text).toContain('<!-- a circle -->')
  await expect.element(named('textbox', /./)).toHaveFocus()
})
