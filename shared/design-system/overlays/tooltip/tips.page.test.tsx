/*
 * Runs tooltips, title tips, hints, popovers and deferred faces in a real browser, with real keys
 * and pointer moves where it can and hand-made events where it must. Many tests begin at the same
 * "Start" field: a click there makes the mouse the last input, Tab from it arrives by keyboard,
 * and hovering it takes the pointer off a trigger. What shows is then read as a list of tip texts,
 * so an empty list means that no tip is open. Whatever a test sets up outside the rendered tree,
 * such as a layer, a title hold or a spy, is undone through onTestFinished.
 */
import { createDeferredFace, createDeferredLoader } from '@quendal/design-system/deferred-face'
import { DeferredTooltipBody } from '@quendal/design-system/deferred-face/tooltip-body'
import { FirstUseHint, FirstUseHintProvider, InfoHint } from '@quendal/design-system/hints'
import { isKeyboardFocus } from '@quendal/design-system/input-mode/keyboard-focus'
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { pushEscapeLayer } from '@quendal/design-system/layers'
import { atRest, boxOf, button, click, named, pressTo, sendPointer } from '@quendal/design-system/layers/testing/hands'
import * as popoverModule from '@quendal/design-system/popover'
import { acquireTitleTooltips } from '@quendal/design-system/title-tooltips'
import { heardConsole } from '@quendal/kit/testing/console'
import { resizePage } from '@quendal/testing/page-size'
import { useState } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { SimpleTooltip, Tooltip, TooltipContent, TooltipProvider, TooltipTrigger } from '.'

const { Popover, PopoverAnchor, PopoverCascade, PopoverContent, usePopoverCascadeItem } = popoverModule

/**
 * Reads the page at the moment of the call. Hand the function itself to expect.poll to wait for a
 * change; call it directly to claim that the change has already happened.
 */
const tips = () =>
  page
    .getByRole('tooltip')
    .elements()
    .map(({ textContent }) => textContent)
const start = <input aria-label="Start" className="mb-20 block" />

/**
 * A single Tab has to get there, so the heir must be the next focusable element after the Start
 * field in the rendered markup.
 */
async function tabFromStart(heir: ReturnType<typeof button>) {
  await click(named('textbox', 'Start'))
  await pressTo('{Tab}', heir)
}

beforeEach(pretendMouse)

const tipped = (name: string) => (
  <SimpleTooltip key={name} text={`${name} the file`}>
    <button type="button" className="block h-8 w-40">
      {name}
    </button>
  </SimpleTooltip>
)

test('in a column the tip stands beside its row, and the next follows without the long delay', async () => {
  // With a delay of a minute, a hover that had to wait it out would fail the poll below. That the
  // tip of Move appears in time shows that a tip already open shortens the wait.
  await render(
    <TooltipProvider delayDuration={60_000}>
      {start}
      {['Copy', 'Move', 'Share'].map(tipped)}
    </TooltipProvider>,
  )
  await tabFromStart(button('Copy'))
  await expect.element(button('Copy')).toHaveAccessibleDescription('Copy the file')
  await button('Move').hover()
  await expect.poll(tips).toEqual(['Move the file'])
  await expect.element(button('Move')).toHaveAttribute('data-agent-hint', 'Move the file')
  // A left edge 4 px past the button's right edge proves that the tip stands beside the row; a tip
  // above or below would cover a neighbour in the column.
  expect(boxOf(await atRest(page.getByRole('tooltip'))).left).toBe(boxOf(button('Move')).right + 4)
  await named('textbox', 'Start').hover()
  await expect.poll(tips).toEqual([])
})

test('Escape closes a tip along, and goes on to the layer beneath', async () => {
  const beneath = vi.fn()
  // Pushed before any tip is open, so that it lies beneath the tip. The release keeps the layer
  // from hearing the Escape of later tests.
  onTestFinished(pushEscapeLayer(beneath).release)
  await render(
    <>
      {start}
      {tipped('Copy')}
    </>,
  )
  await tabFromStart(button('Copy'))
  await expect.poll(tips).toEqual(['Copy the file'])
  await userEvent.keyboard('{Escape}')
  await expect.poll(tips).toEqual([])
  // Exactly one call: the tip closed on the same key press without using it up, and did not pass
  // it on twice.
  expect(beneath).toHaveBeenCalledOnce()
})

test('a focus that no key moved opens no tip, unless the body takes it over from the keyboard', async () => {
  const body = (focusOnMount: boolean) => (
    <>
      {start}
      <DeferredTooltipBody
        trigger={<button type="button">Copy</button>}
        content="Copy it"
        focusOnMount={focusOnMount}
      />
    </>
  )
  const { rerender } = await render(body(false))
  // The click makes the mouse the last input, so the focus() that follows is one that no key has
  // caused.
  await click(named('textbox', 'Start'))
  button('Copy').element().focus()
  // Drawing the same body again gives a wrongly opened tip a chance to show before the closed
  // state is claimed.
  await rerender(body(false))
  await expect.element(button('Copy')).toHaveAttribute('data-state', 'closed')
  // Focus is dropped first, so that the tip below can only come from the body taking focus itself
  // once focusOnMount turns true.
  button('Copy').element().blur()
  await rerender(body(true))
  await expect.poll(tips).toEqual(['Copy it'])
})

test('on a touch host no tip opens, not even when told to', async () => {
  // vi.mocked only changes the type, so matchMedia must already be a mock when this runs. The
  // answer is true for the coarse pointer query and false for every other.
  vi.mocked(window.matchMedia).mockImplementation(
    (query) => ({ matches: query === '(pointer: coarse)' }) as MediaQueryList,
  )
  await render(
    <Tooltip open>
      <TooltipTrigger>Copy</TooltipTrigger>
      <TooltipContent>Copy it</TooltipContent>
    </Tooltip>,
  )
  // The open prop stays true throughout, so a closed state here means that the touch host
  // overrules even a controlled tip.
  await expect.element(button('Copy')).toHaveAttribute('data-state', 'closed')
})

test('a title that is away still names its button, the titles around go with it, and all come back', async () => {
  const release = acquireTitleTooltips()
  // A second hold is taken and given back at once. The rest of the test then shows that this did
  // not end the first one.
  acquireTitleTooltips()()
  onTestFinished(release)
  const { container } = await render(
    <>
      {start}
      <div title="Row 7">
        Ada
        <button type="button" title="Delete">
          <svg aria-hidden="true" className="size-6" />
        </button>
      </div>
    </>,
  )
  // A deep copy from before any tip, compared further down with isEqualNode, which looks at
  // attributes and children alike. A leftover description or marker attribute would fail it.
  const before = container.querySelector('div')?.cloneNode(true)
  await tabFromStart(button('Delete'))
  await expect.poll(tips).toEqual(['Delete'])
  // The row's title has to go as well as the button's: the browser would otherwise fall back to
  // the nearest title around the pointer and show a native tip next to ours.
  expect(container.querySelector('[title]')).toBeNull()
  await expect.element(page.getByText('Ada')).toHaveAttribute('aria-description', 'Row 7')
  await userEvent.keyboard('{Escape}')
  // Read at once, without polling: when the key press resolves, the tip is closed and the
  // attributes are back.
  expect([tips(), before?.isEqualNode(container.querySelector('div'))]).toEqual([[], true])

  // The pointer is on the icon, not on the button itself.
  await button('Delete').hover()
  await expect.poll(tips).toEqual(['Delete'])
  // The title is changed while it is away. The open tip takes over the new text, and the button is
  // found by its new name from here on.
  button('Delete').element().setAttribute('title', 'Deleted')
  await expect.poll(tips).toEqual(['Deleted'])
  await button('Deleted').click()
  expect(tips()).toEqual([])
  await named('textbox', 'Start').hover()
  // What comes back is the changed title, not the "Delete" that was taken away when the tip
  // opened.
  await expect.element(button('Deleted')).toHaveAttribute('title', 'Deleted')
})

test('a tip goes with its screen, and after scrolling the engine shows none of its own', async () => {
  onTestFinished(acquireTitleTooltips())
  const { rerender } = await render(
    <>
      {start}
      <button type="button" title="Delete">
        X
      </button>
    </>,
  )
  await button('X').hover()
  await expect.poll(tips).toEqual(['Delete'])
  document.dispatchEvent(new Event('scroll'))
  // Both are read in the same tick as the scroll event. The tip is gone, yet the title stays away,
  // because the pointer still rests on the button and the browser would show the title natively.
  expect([tips(), button('X').element().hasAttribute('title')]).toEqual([[], false])
  await named('textbox', 'Start').hover()
  await expect.element(button('X')).toHaveAttribute('title', 'Delete')

  await button('X').hover()
  await expect.poll(tips).toEqual(['Delete'])
  // The button is removed under a resting pointer, so the tip has to close without waiting for the
  // pointer to leave.
  await rerender(start)
  await expect.poll(tips).toEqual([])
})

test('a tip goes when a key opens something at its button, which keeps the keyboard', async () => {
  onTestFinished(acquireTitleTooltips())
  // The opened paragraph takes no focus. The button therefore never blurs, and the tip must close
  // for what the press opened, not for a lost focus.
  function Place() {
    const [isOpen, setIsOpen] = useState(false)
    return (
      <>
        {start}
        <button
          type="button"
          title="Bergen"
          aria-haspopup="dialog"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(true)}
        >
          <svg />
        </button>
        {isOpen && <p>Open until six</p>}
      </>
    )
  }
  await render(<Place />)
  await tabFromStart(button('Bergen'))
  await expect.poll(tips).toEqual(['Bergen'])
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Open until six')).toBeVisible()
  await expect.poll(tips).toEqual([])
})

test('a title shows only when the text is cut off, and not where the page keeps it native', async () => {
  onTestFinished(acquireTitleTooltips())
  // The box is 80 px wide, so the first text is cut and gets a tip. "Save" fits, and its title
  // differs from the text only in case, so a tip would add nothing.
  await render(
    <div className="mt-20 w-20">
      <p title="A name that is cut" className="truncate">
        A name that is cut
      </p>
      <p title="save">Save</p>
      <p title="Native" data-native-title="">
        Kept
      </p>
    </div>,
  )
  await page.getByText('A name that is cut').hover()
  await expect.poll(tips).toEqual(['A name that is cut'])
  await page.getByText('Save').hover()
  // Waiting for the marker proves that the hover has been handled. Without it, the empty list on
  // the next line could merely have been read too early.
  await expect.element(page.getByText('Save')).toHaveAttribute('data-orvek-title', 'save')
  expect(tips()).toEqual([])
  await page.getByText('Kept').hover()
  // The title returning to Save shows that the move to the next paragraph was handled, so the
  // native title found there was left alone on purpose.
  await expect.element(page.getByText('Save')).toHaveAttribute('title', 'save')
  await expect.element(page.getByText('Kept')).toHaveAttribute('title', 'Native')
})

test('an info hint opens for the keyboard and the mouse, and a click pins it', async () => {
  await render(
    <>
      {start}
      <InfoHint text="Sent, and not yet paid." side="bottom" />
    </>,
  )
  const hint = page.getByText('Sent, and not yet paid.')
  await tabFromStart(button('More info'))
  await expect.element(hint).toBeVisible()
  // Opening the hint must not move focus into it, or Tab would lose its place.
  await expect.element(button('More info')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(hint).not.toBeInTheDocument()

  await button('More info').hover()
  await expect.element(hint).toBeVisible()
  await named('textbox', 'Start').hover()
  await expect.element(hint).not.toBeInTheDocument()
  await button('More info').click()
  // The same move closed the hint a moment ago, when it was merely hovered. After the click it
  // stays, until a press elsewhere closes it.
  await named('textbox', 'Start').hover()
  await expect.element(hint).toBeVisible()
  await named('textbox', 'Start').click()
  await expect.element(hint).not.toBeInTheDocument()
})

test('a trigger whose code comes long after Tab has reached it still counts as reached by the keyboard', async () => {
  // Settled by hand, so that Tab reaches the trigger while its code is still loading.
  const load = Promise.withResolvers<typeof popoverModule>()
  const face = createDeferredFace({
    name: 'colours',
    loader: createDeferredLoader(() => load.promise),
    root: (module) => module.Popover,
    trigger: (module) => module.PopoverTrigger,
    haspopup: 'dialog',
    press: 'click',
  })
  // Gets one entry for each focus event: the first when Tab arrives, the second when the loaded
  // trigger takes over the focus. Both must count as keyboard focus.
  const reached: boolean[] = []
  await render(
    <face.Root>
      {start}
      <face.Trigger onFocus={() => reached.push(isKeyboardFocus())}>Colours</face.Trigger>
    </face.Root>,
  )
  await tabFromStart(button('Colours'))
  // Bound before the spy is in place; otherwise the mock would call itself without end. The added
  // 10 seconds make the Tab press look old by the time the code arrives.
  const now = performance.now.bind(performance)
  const later = vi.spyOn(performance, 'now').mockImplementation(() => now() + 10_000)
  onTestFinished(() => later.mockRestore())
  load.resolve(popoverModule)
  await expect.poll(() => reached).toEqual([true, true])
  await expect.element(button('Colours')).toHaveFocus()
})

test('a face whose load fails closes, and the next press loads again', async () => {
  const heard = heardConsole()
  // Each load pushes its own promise. push returns the new length, so the first load reads index 1
  // - 1 = 0 and the second index 1, and the test can fail one and fulfil the other.
  const loads: PromiseWithResolvers<typeof popoverModule>[] = []
  const face = createDeferredFace({
    name: 'colours',
    loader: createDeferredLoader(() => loads[loads.push(Promise.withResolvers()) - 1]?.promise ?? Promise.reject()),
    root: (module) => module.Popover,
    trigger: (module) => module.PopoverTrigger,
    haspopup: 'dialog',
    press: 'click',
  })
  const Content = face.Part('PopoverContent', 'Content')
  await render(
    <face.Root>
      <face.Trigger className="mt-60">Colours</face.Trigger>
      <Content aria-label="Palette" />
    </face.Root>,
  )
  // Focus stays on this trigger through the failed load, so the second Enter needs no new focus.
  button('Colours').element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Colours')).toHaveAttribute('aria-busy', 'true')
  expect(loads).toHaveLength(1)
  loads[0]?.reject(new Error('offline'))
  await expect.element(button('Colours')).toHaveAttribute('aria-expanded', 'false')
  expect(heard.error).toEqual(['[design-system/colours] the colours could not load; the next press tries again.'])

  await userEvent.keyboard('{Enter}')
  await expect.poll(() => loads.length).toBe(2)
  loads[1]?.resolve(popoverModule)
  await expect.element(named('dialog', 'Palette')).toBeVisible()
  await pressTo('{Escape}', button('Colours'))
})

test('a first-use hint stays through other presses, and is learned by using its control', async () => {
  function Page() {
    // The store lives in the page's state, so learning draws the provider again with the new list,
    // and that is what takes the hint away.
    const [learned, setLearned] = useState<string[]>([])
    return (
      <FirstUseHintProvider store={{ learned, ready: true, learn: (id) => setLearned([id]) }}>
        {start}
        <FirstUseHint id="share" title="Invite others" side="bottom" delayMs={0}>
          <button type="button">Share</button>
        </FirstUseHint>
        <p>Learned: {learned.join()}</p>
      </FirstUseHintProvider>
    )
  }
  await render(<Page />)
  await atRest(page.getByRole('status'))
  // A press anywhere but on the hinted control must neither close the hint nor count as having
  // learned it.
  await click(named('textbox', 'Start'))
  await expect.element(page.getByRole('status')).toHaveTextContent('Invite others')
  await click(button('Share'))
  await expect.element(page.getByText('Learned: share')).toBeVisible()
  await expect.element(page.getByRole('status')).not.toBeInTheDocument()
})

// The limit is inclusive: at 6 px the click still presses the button, at 7 px it no longer does.
test.for([
  [6, 1],
  [7, 0],
] as const)(
  "in a popover, a click that lands on the pressed button's parent %i px away presses it %i times",
  async ([clientX, times]) => {
    const onClick = vi.fn()
    await render(
      <Popover open>
        <PopoverAnchor />
        <PopoverContent>
          <button type="button" onClick={onClick}>
            Red
          </button>
        </PopoverContent>
      </Popover>,
    )
    // When a press and its release land on different elements, browsers send the click to their
    // common ancestor. The pointerdown on the button and the click made by hand on the dialog
    // imitate that.
    sendPointer(await atRest(button('Red')), 'pointerdown')
    page
      .getByRole('dialog')
      .element()
      .dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX }))
    expect(onClick).toHaveBeenCalledTimes(times)
  },
)

test.for(['left', 'right'] as const)('a popover asked for %s lies inside a narrow window', async (side) => {
  await resizePage(320)
  await render(
    <Popover defaultOpen>
      <PopoverAnchor className="mx-auto h-8 w-20" />
      <PopoverContent side={side}>Owner</PopoverContent>
    </Popover>,
  )
  const panel = await atRest(page.getByRole('dialog'))
  // Both edges keep 16 px, as 320 - 16 = 304. The panel is thus 288 px wide, while the centred 80
  // px anchor leaves only 120 px on either side, so it cannot simply stand beside it.
  expect(boxOf(panel)).toMatchObject({ left: 16, right: 304 })
})

test('a tip asked for beside its button lies inside a narrow window', async () => {
  await resizePage(320)
  await render(
    <Tooltip defaultOpen>
      <TooltipTrigger className="mx-20 my-40 h-8 w-40">Sync</TooltipTrigger>
      <TooltipContent side="right">Sends what was changed offline</TooltipContent>
    </Tooltip>,
  )
  // Undefined until the bubble is in the page. The comparison then fails and the poll tries again,
  // so no separate wait is needed.
  const bubble = () => document.querySelector('[data-slot=tooltip-content]')?.getBoundingClientRect()
  await expect.poll(() => bubble()?.left).toBeGreaterThanOrEqual(0)
  await expect.poll(() => bubble()?.right).toBeLessThanOrEqual(320)
})

test('a cascade follows a resting mouse, but not a passing one, a finger, or while something is typed', async () => {
  // The input exists only while its row is open, so text in it is lost as soon as the cascade
  // moves to another row.
  function Row({ name }: { name: string }) {
    const { open, rowProps, panelProps } = usePopoverCascadeItem()
    return (
      <>
        <p {...rowProps}>{name}</p>
        {open && <input aria-label={name} {...panelProps} />}
      </>
    )
  }
  await render(
    <PopoverCascade>
      <div className="mt-96">
        <Row name="Owner" />
        <Row name="Status" />
      </div>
    </PopoverCascade>,
  )
  // Only the timeouts are faked. requestAnimationFrame stays real, since stayOn waits for a frame.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  // Rests on a row for the given time, leaves it, and lets another second pass, so that a timer
  // left running by the visit would fire before the next step.
  async function stayOn(name: string, ms: number, pointerType = 'mouse') {
    sendPointer(page.getByText(name), 'pointerover', { pointerType })
    await vi.advanceTimersByTimeAsync(ms)
    sendPointer(page.getByText(name), 'pointerout', { pointerType })
    await vi.advanceTimersByTimeAsync(1000)
    await new Promise(requestAnimationFrame)
  }
  // 120 ms is just enough to open a row, and the 119 ms on Status below are just too few.
  await stayOn('Owner', 120)
  await expect.element(named('textbox', 'Owner')).toBeVisible()
  await stayOn('Status', 119)
  await stayOn('Status', 500, 'touch')
  // Sets the value on the element directly, past React, and focuses it. Had the panel been closed
  // and opened again, "Mara" would be missing at the end.
  Object.assign(named('textbox', 'Owner').element(), { value: 'Mara' }).focus()
  await stayOn('Status', 500)
  await expect.element(named('textbox', 'Owner')).toHaveValue('Mara')
})
