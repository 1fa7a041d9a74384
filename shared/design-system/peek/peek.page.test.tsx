/*
 * Runs the peek card in a real browser, by itself and inside a hover card, popover, window, sheet
 * and a host's pane. The tests work mostly through roles, visible text and measured boxes, so they
 * hold the card to what a user meets and not to its inner structure. Small helpers at the top
 * build a minimal record and look up elements. Before each test the console is recorded and the
 * input is set to a mouse; tests that need a finger, a phone's width or a fake clock arrange that
 * themselves.
 */
import { HoverCard, HoverCardContent, HoverCardTrigger } from '@quendal/design-system/hover-card'
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { FrontLayerMark } from '@quendal/design-system/layers'
import type { CopyControlsProps } from '@quendal/design-system/row-brivel-launcher'
import { OrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { resizePage } from '@quendal/testing/page-size'
import { type ReactNode, useImperativeHandle, useState } from 'react'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import {
  Peek,
  type PeekBlock,
  PeekCard,
  PeekFooter,
  PeekHoverCard,
  PeekInlineProvider,
  PeekPartRendererProvider,
  PeekPopover,
  type PeekProps,
  type PeekRecord,
  PeekWindow,
} from '.'

/**
 * Looked up anew at each use, so one locator survives redraws. The match is exact because a loose
 * search for "Open" would also find "More ways to open".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const dialog = page.getByRole('dialog')
/**
 * The cast hides a possible null: a selector that matches nothing fails at the first property read
 * from it.
 */
const one = (selector: string) => document.querySelector(selector) as HTMLElement
/**
 * Reads the page once, in document order, and prefers an element's label to its text. Where the
 * page still has to settle, call it inside a poll.
 */
const names = (selector: string) =>
  [...document.querySelectorAll(selector)].map((element) => element.ariaLabel ?? element.textContent)
const FOOTER_CONTROLS = '[data-orvek-peek-footer] :is(button, a)'
/**
 * Sends a bare keydown, for cases a real key press cannot stage, such as an input method's Enter
 * or a key with no control in focus. It types no text.
 */
const sendKey = (target: EventTarget, init: KeyboardEventInit) =>
  target.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init }))

/**
 * Splits the props of the card itself from the fields of its record. The fields are spread after
 * the defaults, so a test can replace each default, even with undefined: the Copy door test passes
 * copyData that way to undo the false set here.
 */
function Card({
  size,
  loading,
  orientation,
  onHoldChange,
  ...record
}: Partial<PeekRecord> & Omit<PeekProps, 'record'>) {
  return (
    <Peek
      {...{ size, loading, orientation, onHoldChange }}
      record={{ id: '1', kind: 'Contact', title: 'Mara', copyData: false, ...record }}
    />
  )
}

const phone = (onCommit: (value: string | null) => unknown, value = '123'): PeekBlock[] => [
  { property: 'Phone', value, edit: { kind: 'text', onCommit } },
]

/** Lets a pointer leave the element, and all the time pass that a card could wait before it closes. */
async function leaveForLong(element: Element) {
  // The clock is faked before the pointer leaves, so that a closing delay started by the event
  // runs on it. Only the timeouts are faked; promises and animation frames go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // React derives its pointer-leave events from a bubbling pointerout and its related target; the
  // body as target means that the pointer has left everything in between.
  element.dispatchEvent(
    new PointerEvent('pointerout', { bubbles: true, pointerType: 'mouse', relatedTarget: document.body }),
  )
  await vi.advanceTimersByTimeAsync(2000)
  vi.useRealTimers()
}

let heard: ReturnType<typeof heardConsole>
beforeEach(() => {
  heard = heardConsole()
  pretendMouse()
})

describe('the card', () => {
  test('takes its size from the table and the room, and while it loads its full height with skeletons for a body', async () => {
    // Offset sizes include the border, so these are the card's outer measures.
    const size = () => [one('[data-orvek-peek-card]').offsetWidth, one('[data-orvek-peek-card]').offsetHeight]
    // Every plain object inherits a "constructor", so a careless lookup in a size table would find
    // a function. The unknown size has to end in the default of 340 by 280.
    const { rerender, container } = await render(<Card size={'constructor' as never} />)
    expect([size(), names('[data-orvek-peek-body], [data-orvek-peek-footer], [data-peek-no-drag]')]).toEqual([
      [340, 280],
      [],
    ])
    await rerender(
      <Card size="sm" orientation="landscape" loading body={[{ fact: 'Hidden' }]} primary={{ label: 'Write' }} />,
    )
    // The loading card keeps its title and its button, but four skeletons stand in for the body,
    // so the text "Hidden" must not appear.
    expect([size(), names('[data-slot=skeleton]').length, container.textContent]).toEqual([[440, 260], 4, 'MaraWrite'])
    await expect.element(button('Write')).toBeDisabled()
    // The card inherits this property from the container. With 250 px of room, the default height
    // of 280 is cut to 250 while the width stays.
    container.style.setProperty('--orvek-peek-room', '250px')
    await rerender(<Card />)
    expect(size()).toEqual([340, 250])
  })

  test('draws its blocks, leaves out script addresses, and unfolds a short text that is really cut', async () => {
    // JSON.stringify throws on an object that contains itself, which sends the code block to its
    // plain-text form, "[object Object]".
    const circle: Record<string, unknown> = {}
    circle.self = circle
    const script = 'javascript:alert(1)'
    // The inner renderer answers undefined, so the outer one is asked: it draws "Outer" for the
    // custom part. For the access part it answers false, which leaves "Not available".
    const { container } = await render(
      <PeekPartRendererProvider render={({ part }) => part === 'custom' && <p>Outer</p>}>
        <PeekPartRendererProvider render={() => undefined}>
          <Card
            avatar={{ initials: '👩🏽‍🚀x' }}
            href={script}
            primary={{ label: 'Go', href: script }}
            media={{ alt: 'Shop', src: 'data:image/png,missing' }}
            body={[
              { section: 'Short', text: 'a\nb\nc', breaks: true, clamp: 2, expandable: true },
              { section: 'Whole', text: 'a', clamp: 2, expandable: true },
              { part: 'custom' },
              { part: 'access' },
              { property: 'Site', value: 'Bad', href: script },
              { fact: 'Bad', href: script },
              {
                section: 'Rows',
                limit: 2,
                rows: [{ text: 'Web', href: 'HTTPS://a.example' }, { text: 'Bad', href: script }, { text: 'Cut' }],
              },
              { section: 'Code', code: { json: circle }, choices: { options: [...'abcdefghijk'] } },
            ]}
          />
        </PeekPartRendererProvider>
      </PeekPartRendererProvider>,
    )
    // Polled because the picture fails only after a while, when its alternative text "Shop" takes
    // its place. The rest shows each rule once: the avatar keeps one visible character, only the
    // text that is cut gets "Show more", two of three rows leave "+1 more", and eight of eleven
    // choices leave "+3".
    await expect
      .poll(() => container.textContent)
      .toBe(
        '👩🏽‍🚀MaraShopShorta\nb\ncShow moreWholeaOuterNot availableSiteBadBadRowsWebBad+1 moreCode[object Object]abcdefgh+3Go',
      )
    // Of all the addresses only the web one becomes a link, with its scheme in capitals, and it
    // opens in a new tab. The script addresses leave their text behind, and nothing is logged as
    // an error.
    expect([names('a'), names('a[target=_blank]'), heard.error]).toEqual([['Web'], ['Web'], []])
    await button('Show more').click()
    await expect.element(button('Show less')).toHaveAttribute('aria-expanded', 'true')
  })
})

describe('the footer', () => {
  const doors = [{ kind: 'peek' }, { kind: 'chat' }, { kind: 'edit' }]

  test('moves doors under More as it narrows, and keeps every button inside the card', async () => {
    const strip = (width: number, props: Parameters<typeof PeekFooter>[0]) => (
      <PeekCard style={{ width: width + 34 }}>
        <PeekFooter doors={doors} {...props} />
      </PeekCard>
    )
    // The Copy door is there only because the footer is given something to copy.
    const withPrimary = { primary: { label: 'Write' }, copy: { data: 1, dataType: 'a', label: 'a' } }
    const { rerender } = await render(strip(316, withPrimary))
    expect(names(FOOTER_CONTROLS)).toEqual(['Write', 'Sneak peek', 'Open in chat', 'Edit', 'Copy'])
    await rerender(strip(176, withPrimary))
    // With 140 px less, chat and edit have gone under More, while the peek door still has room.
    // More stands before it in document order.
    await expect.poll(() => names(FOOTER_CONTROLS)).toEqual(['Write', 'More', 'Sneak peek', 'Copy'])

    // A decision takes the place of the primary button, and the peek door leaves the row as well.
    // Only one of the two answers is busy, yet the other is expected to be disabled with it.
    const decide = { yes: { label: 'Merge' }, no: { label: 'Dismiss', busy: true }, reviewHref: '/review' }
    await rerender(strip(176, { ...withPrimary, decide, at: 'top', onClose() {} }))
    await expect.poll(() => names(FOOTER_CONTROLS)).toEqual(['More', 'Copy', 'Review', 'Dismiss', 'Merge', 'Close'])
    // Measured only after the poll has seen the final set of buttons; earlier boxes could belong
    // to a layout still on its way.
    const card = one('[data-orvek-peek-card]').getBoundingClientRect()
    const boxes = [...document.querySelectorAll(FOOTER_CONTROLS)].map((control) => control.getBoundingClientRect())
    expect(boxes.filter(({ left, right }) => left < card.left || right > card.right)).toEqual([])
    await expect.element(button('Merge')).toBeDisabled()
  })

  test('a busy door is no link, and under More a cancelled choice does not follow its address', async () => {
    const assigned: string[] = []
    // Records the address in place of opening a tab. It returns an object because window.open
    // answers null when no window could be opened.
    vi.spyOn(window, 'open').mockImplementation((address) => {
      assigned.push(String(address))
      return {} as Window
    })
    // Read at the time of the click, so the same door cancels in the first round and lets its
    // address be followed in the second.
    let cancels = true
    const duplicate = {
      kind: 'duplicate',
      href: '/copy',
      newTab: true,
      onClick: (event: { preventDefault(): void }) => cancels && event.preventDefault(),
    }
    // React events bubble through the component tree even when a menu is drawn elsewhere in the
    // page, so a click in the menu could reach this handler unless it is stopped.
    const behind = vi.fn()
    await render(
      // biome-ignore lint/a11y: it stands for a table row.
      <div onClick={behind}>
        <Card doors={[{ kind: 'download', href: '/file', busy: true }, duplicate]} />
      </div>,
    )
    await expect.element(button('Download…')).toBeDisabled()
    // The first round expects no address. The flag is then cleared, and the second expects "/copy"
    // exactly once.
    for (const followed of [[], ['/copy']]) {
      await button('More').click()
      await page.getByRole('menuitem', { name: 'Duplicate' }).click()
      await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
      expect(assigned).toEqual(followed)
      cancels = false
    }
    expect(behind).not.toHaveBeenCalled()
  })

  test('Open runs the best way, and its chevron loads the menu of all', async () => {
    const onSelect = vi.fn()
    await render(<Card primary={{ label: 'Open', onSelect }} href="/mara" />)
    expect(names(FOOTER_CONTROLS)).toEqual(['Open', 'More ways to open'])
    await button('Open').click()
    // Tab moves from Open to its chevron, and the arrow key opens the menu there. The entries are
    // polled because the menu is loaded on demand.
    await userEvent.keyboard('{Tab}{ArrowDown}')
    await expect.poll(() => names('[role=menuitem]')).toEqual(['Open window', 'Open in new tab'])
    await userEvent.keyboard('{Escape}')
    await expect.element(button('More ways to open')).toHaveFocus()
    // The count is still one after the menu was opened and closed, so neither step ran the best
    // way again.
    expect(onSelect).toHaveBeenCalledTimes(1)
  })

  test('the Copy door hands its palette and the record’s data to the host, and takes the palette back', async () => {
    const calls: unknown[] = []
    // Stands for the host's copy controls. It draws nothing; the card reaches it through the
    // handle alone.
    function CopyControls({ data, label, controllerRef }: CopyControlsProps) {
      // Without a list of dependencies the handle is made anew on every render, so it uses the
      // current data and label.
      useImperativeHandle(controllerRef, () => ({
        // The card passes its palette element to hand it over, and null to take it back. The data
        // arrives as a function, called only at this moment.
        mountPalette: (element) => void calls.push(element && [element.ariaLabel, label, (data as () => unknown)()]),
      }))
      return null
    }
    await render(
      <OrvekDataTableHost value={{ CopyControls }}>
        <Card title={<b>Mara</b>} copyData={undefined} />
      </OrvekDataTableHost>,
    )
    await button('Copy').click()
    // The title is an element, yet the label and the copied name are its plain text.
    await expect.poll(() => calls).toEqual([['Copy options', 'Mara', { kind: 'Contact', id: '1', name: 'Mara' }]])
    await userEvent.keyboard('{Escape}')
    await expect.element(button('Copy')).toHaveFocus()
    expect(calls.at(-1)).toBeNull()
  })
})

test('a property keeps what was typed through a running and a refused commit; only the newest commit counts', async () => {
  // Keeps every commit open until the test resolves it, so answers can come late or in the wrong
  // order. Resolving with a string refuses the commit; resolving with nothing accepts it.
  const answers: { value: string | null; resolve(answer?: string): void }[] = []
  const toasts = recordToasts()
  const onCommit = (value: string | null) => new Promise((resolve) => answers.push({ value, resolve }))
  const { rerender } = await render(<Card body={phone(onCommit)} />)
  const field = page.getByRole('textbox', { name: 'Phone' })
  async function enter(keys: string) {
    await field.click()
    await userEvent.keyboard(`{End}${keys}{Enter}`)
  }

  // Enter on an unchanged value must not commit.
  await enter('')
  await field.click()
  await userEvent.keyboard('{End}4')
  // Key code 229 marks a key that an input method is handling. This Enter belongs to the
  // composition, so the 4 stays uncommitted until the 5 has joined it: 123 becomes 12345 in one
  // commit.
  sendKey(field.element(), { key: 'Enter', keyCode: 229 })
  await enter('5')
  await enter('6')
  expect(answers.map(({ value }) => value)).toEqual(['12345', '123456'])
  // The newer commit is refused while the older one still runs. When the older one then succeeds,
  // it must neither clear the alert nor bring back 12345.
  answers[1]?.resolve('That number is taken.')
  await expect.element(page.getByRole('alert')).toHaveTextContent('That number is taken.')
  answers[0]?.resolve()
  await field.click()
  await expect.element(field).toHaveValue('123456')
  await expect.element(page.getByRole('alert')).toBeVisible()

  // Six backspaces empty 123456, and an emptied field commits null instead of an empty string.
  await enter('{Backspace}'.repeat(6))
  expect(answers[2]?.value).toBeNull()
  // The card moves to another record while the clearing still runs. Its late refusal no longer has
  // a field to appear at, so it is told in a toast and 999 stays untouched.
  await rerender(<Card id="2" body={phone(onCommit, '999')} />)
  await expect.element(field).toHaveValue('999')
  answers[2]?.resolve('Too late.')
  await expect
    .poll(() => toasts)
    .toEqual([['error', "That didn't go through", expect.objectContaining({ description: 'Too late.' })]])
})

test('arrow keys step one card: the one with the focus, else the newest, and only when the key is free', async () => {
  const steps: string[] = []
  // Only records the step. The index stays 0, so there is never a previous record to go to.
  const stepper = (name: string) => ({ index: 0, count: 3, onStep: (by: number) => steps.push(`${name} ${by}`) })
  const cards = (above?: ReactNode) => (
    <>
      <Card stepper={stepper('old')} primary={{ label: 'Old' }} tabs={[{ id: 'a', label: 'Tab', blocks: [] }]} />
      <Card stepper={stepper('new')} />
      <input aria-label="Other" />
      <button type="button" onKeyDown={(event) => event.preventDefault()}>
        Uses keys
      </button>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: as in a chart, whose values the arrows walk through. */}
      <svg role="application" aria-label="Chart" tabIndex={0} width={90} height={30} />
      {above}
    </>
  )
  const { rerender } = await render(cards())
  // This heading belongs to the newer card, and clicking it puts the focus on no control. Left has
  // nowhere to go from index 0 and Shift makes the key another one, so just the last press counts:
  // "new 1".
  await page.getByRole('heading').last().click()
  await userEvent.keyboard('{ArrowLeft}{Shift>}{ArrowRight}{/Shift}{ArrowRight}')
  // The button in the older card makes that card step. The others need the arrow themselves: the
  // tab, the text field, the button that cancels the key, and the chart with its application role.
  for (const control of [
    button('Old'),
    page.getByRole('tab'),
    page.getByRole('textbox'),
    button('Uses keys'),
    page.getByLabelText('Chart'),
  ]) {
    await control.click()
    await userEvent.keyboard('{ArrowRight}')
  }
  // With a layer in front, the same key on the body must step neither card.
  await rerender(cards(<FrontLayerMark />))
  sendKey(document.body, { key: 'ArrowRight' })
  expect(steps).toEqual(['new 1', 'old 1'])
})

test('arrow keys step a card in a sheet, which is no layer above it', async () => {
  const onStep = vi.fn()
  // The sheet is itself a layer, so this fails if the card counts the layer it lies in as one that
  // covers it.
  await render(
    <PeekPopover open presentation="sheet">
      <Card stepper={{ index: 0, count: 3, onStep }} />
    </PeekPopover>,
  )
  await page.getByRole('heading', { name: 'Mara' }).click()
  await userEvent.keyboard('{ArrowRight}')
  expect(onStep.mock.calls).toEqual([[1]])
})

describe('the hover card', () => {
  // The controls before and after the trigger give Tab a place to come from and to go to.
  const hoverCard = (card: ReactNode, trigger = <button type="button">Name</button>) => (
    <div className="flex flex-col items-start gap-2">
      <input aria-label="Before" />
      <PeekHoverCard trigger={trigger}>{card}</PeekHoverCard>
      <button type="button">After</button>
    </div>
  )

  test('Tab leads into it and through its doors to what follows; Escape leads back', async () => {
    await render(hoverCard(<Card primary={{ label: 'Write' }} doors={[{ kind: 'edit' }]} />))
    await page.getByRole('textbox').click()
    await userEvent.tab()
    await expect.element(dialog).toBeVisible()
    // The third Tab leaves the card for the button that follows the trigger in the page, and with
    // the focus gone the card closes.
    for (const name of ['Write', 'Edit', 'After']) {
      await userEvent.tab()
      await expect.element(button(name)).toHaveFocus()
    }
    await expect.element(dialog).not.toBeInTheDocument()

    await userEvent.tab({ shift: true })
    await expect.element(dialog).toBeVisible()
    await userEvent.tab()
    // The focus inside has to hold the card open although the pointer has been away longer than
    // any closing delay.
    await leaveForLong(dialog.element())
    await expect.element(button('Write')).toHaveFocus()
    await userEvent.keyboard('{Escape}')
    await expect.element(dialog).not.toBeInTheDocument()
    await expect.element(button('Name')).toHaveFocus()
  })

  test('a list and a field in use hold it, also across 768 px; a press outside closes it', async () => {
    const [held, onCommit] = [vi.fn(), vi.fn()]
    // The current value is not among the options; the list is expected to offer it all the same,
    // ahead of "Won".
    const stage: PeekBlock = { property: 'Stage', value: 'Old', edit: { kind: 'choice', options: ['Won'], onCommit } }
    await render(hoverCard(<Card body={[...phone(onCommit), stage]} onHoldChange={held} />))
    await button('Name').hover()
    await page.getByRole('combobox', { name: 'Stage' }).click()
    await expect.poll(() => names('[role=menuitemradio]')).toEqual(['Old', 'Won'])
    await leaveForLong(one('[data-orvek-peek-host]'))
    // The card reports false at first and true once the list is open, which is what kept it from
    // closing.
    expect(held.mock.calls).toEqual([[false], [true]])
    await page.getByRole('menuitemradio', { name: 'Won' }).click()
    expect(onCommit.mock.calls).toEqual([['Won']])

    await button('After').hover()
    await expect.element(dialog).not.toBeInTheDocument()
    await button('Name').hover()
    await page.getByRole('textbox', { name: 'Phone' }).click()
    await userEvent.keyboard('{End}4')
    await leaveForLong(dialog.element())
    // Passing 768 px changes how the card is presented. The typed 4 is not committed yet, so it
    // would be lost if the field were built anew.
    await resizePage(700)
    await expect.element(page.getByRole('textbox', { name: 'Phone' })).toHaveValue('1234')
    // The press outside both closes the card and commits what was typed.
    await button('After').click()
    await expect.element(dialog).not.toBeInTheDocument()
    expect(onCommit).toHaveBeenLastCalledWith('1234')
  })

  test('a finger opens it with a tap, and it stays until the next tap elsewhere', async () => {
    const { matchMedia } = window
    // Taken before the mock is replaced: asking matchMedia from inside its own replacement would
    // never end.
    const answer = vi.mocked(matchMedia).getMockImplementation() ?? matchMedia
    // The query "all" matches on every device, so the question about a coarse pointer is answered
    // with yes and others go through as before.
    vi.mocked(matchMedia).mockImplementation((query) => answer(query === '(pointer: coarse)' ? 'all' : query))
    await render(hoverCard(<Card />, <a href="#record">Name</a>))
    await userEvent.click(one('a'))
    await expect.element(dialog).toBeVisible()
    await page.getByRole('heading').click()
    await leaveForLong(dialog.element())
    await expect.element(dialog).toBeVisible()
    // The tap on the link opened the card and did not follow the address.
    expect(location.hash).toBe('')
    await button('After').click()
    await expect.element(dialog).not.toBeInTheDocument()
  })

  test('on a phone it is a sheet with the footer outside what scrolls', async () => {
    // One pixel below the 768 px at which the presentation changes.
    await resizePage(767)
    await render(hoverCard(<Card body={[{ fact: 'Fact' }]} primary={{ label: 'Write' }} />))
    await button('Name').click()
    await expect.element(page.getByRole('dialog', { name: 'Details' })).toHaveAttribute('data-fit')
    expect([
      one('[data-orvek-peek-scroller]').textContent,
      one('[data-presentation=sheet] > [data-orvek-peek-footer]').textContent,
    ]).toEqual(['MaraFact', 'Write'])
    await userEvent.keyboard('{Escape}')
    await expect.element(dialog).not.toBeInTheDocument()
  })

  // Each pair is the delay asked for and the delay expected: 200 is raised to 500, while 900 is
  // long enough to stay.
  test.for([
    [200, 500],
    [900, 900],
  ] as const)('a plain one asked to wait %i ms waits %i', async ([openDelay, waits]) => {
    const onOpenChange = vi.fn()
    await render(
      <HoverCard openDelay={openDelay} onOpenChange={onOpenChange}>
        <HoverCardTrigger className="fixed right-0 bottom-0">Name</HoverCardTrigger>
        <HoverCardContent>Card</HoverCardContent>
      </HoverCard>,
    )
    // Faked after the render and before the hover, so the opening delay starts on this clock. It
    // is restored even if the test fails.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    one('a').dispatchEvent(new PointerEvent('pointerover', { bubbles: true, pointerType: 'mouse' }))
    // One millisecond early nothing may have opened; the next one must open it, which pins the
    // delay exactly.
    vi.advanceTimersByTime(waits - 1)
    expect(onOpenChange).not.toHaveBeenCalled()
    vi.advanceTimersByTime(1)
    expect(onOpenChange.mock.calls).toEqual([[true]])
  })
})

test('a popover stays where its anchor was when that leaves the page', async () => {
  const row = document.body.appendChild(
    Object.assign(document.createElement('div'), { className: 'fixed top-20 left-40 size-10' }),
  )
  await render(
    <PeekPopover open anchor={row}>
      <Card />
    </PeekPopover>,
  )
  const place = () => (({ x, y }) => [x, y])(dialog.element().getBoundingClientRect())
  // The row starts at 160 across and 80 down and is 40 high, so its lower edge lies at 120; the
  // card opens 8 px below it, at 128.
  await expect.poll(place).toEqual([160, 128])
  // An element outside the page measures as zero everywhere, so the placement forced by the resize
  // would jump to the corner if it trusted the anchor.
  row.remove()
  window.dispatchEvent(new Event('resize'))
  // Waits out the frames in which the card could move. A poll would not do, since it would pass at
  // once on the old place.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
  expect(place()).toEqual([160, 128])
})

describe('the window', () => {
  // Holds the open state as a host would; the window can only ask to be closed.
  function Owner() {
    const [open, setOpen] = useState(false)
    return (
      <>
        <button type="button" onClick={() => setOpen(true)}>
          Show
        </button>
        <PeekWindow open={open} onClose={() => setOpen(false)}>
          <Card doors={[{ kind: 'duplicate' }]} />
        </PeekWindow>
      </>
    )
  }

  test('opens a third of the way down, is dragged by its header, and each Escape closes one thing', async () => {
    await render(<Owner />)
    const place = () => (({ x, y }) => [x, y])(dialog.element().getBoundingClientRect())
    function drag(from: Element, x: number) {
      // The height never changes during a drag, so the window may move sideways only.
      const pointer = { bubbles: true, pointerId: 1, isPrimary: true, pointerType: 'mouse', buttons: 1, clientY: 150 }
      from.dispatchEvent(new PointerEvent('pointerdown', { ...pointer, clientX: 500 }))
      from.dispatchEvent(new PointerEvent('pointermove', { ...pointer, clientX: x }))
      from.dispatchEvent(new PointerEvent('pointerup', { ...pointer, clientX: x, buttons: 0 }))
    }
    await button('Show').click()
    await expect.element(page.getByRole('dialog', { name: 'Mara' })).toBeVisible()
    expect(place()).toEqual([330, 140])
    // A drag that begins on a button must not move the window.
    drag(button('Close').element(), 600)
    expect(place()).toEqual([330, 140])
    drag(one('[data-draggable]'), 0)
    // The pointer moves 500 px to the left, which would put the window at -170; it stops 8 px from
    // the edge.
    await expect.poll(place).toEqual([8, 140])

    await button('More').click()
    await expect.element(page.getByRole('menu')).toHaveFocus()
    // This Escape closes just the menu and returns the focus to More. The next one closes the
    // window.
    await userEvent.keyboard('{Escape}')
    await expect.element(button('More')).toHaveFocus()
    await userEvent.keyboard('{Escape}')
    await expect.element(button('Show')).toHaveFocus()
    await userEvent.keyboard('{Enter}')
    await expect.element(dialog).toHaveFocus()
    // Opened again, the window is where it was dragged to and not at its first place.
    expect(place()).toEqual([8, 140])
  })

  test('in a host’s pane it is the card alone, at the pane’s width', async () => {
    const { container } = await render(
      <PeekInlineProvider>
        <Owner />
      </PeekInlineProvider>,
    )
    await button('Show').click()
    // The same owner now draws the card without a dialog around it, as wide as its container.
    expect([one('[data-peek-inline] > [data-orvek-peek-card]').offsetWidth, dialog.query()]).toEqual([
      container.offsetWidth,
      null,
    ])
  })
})
