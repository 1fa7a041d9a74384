/*
 * Tests tap buttons, their tooltip, the copy button, the search group and the guard in a real
 * browser. Most cases draw an element and judge the page as a user or a style rule meets it: by
 * selectors, roles, focus and measured sizes. Looks that last only a moment are gathered by a
 * mutation observer, and waiting is done by polling. Tests that change something global, such as
 * the root font size, the timers or the guard's switch, put it back when they finish.
 */
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import type { ReactElement } from 'react'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import {
  enableTapTargetGuard,
  TapTargetButtonTransparent as Plain,
  TapSurface,
  TapTargetButton,
  TapTargetButtonSolid,
  TapTargetCloseButton,
  TapTargetCopyButton,
  type TapTargetLinkProps,
  TapTargetMoreButton,
  TapTargetSearchGroup,
  TapWrap,
} from '.'

const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * The anchor leaves out `prefetch`, which is no attribute of a link, and `data-routed` shows that
 * this component drew it.
 */
const HostsLink = ({ prefetch: _, ...props }: TapTargetLinkProps) => <a data-routed="" {...props} />

/**
 * Gives the first box in the container. Without the error, a missing box would only show later as
 * a confusing failure.
 */
async function boxOf(element: ReactElement) {
  const box = (await render(element)).container.querySelector('.orvek-tap-target')
  if (!box) throw new Error('No tap box was drawn.')
  return box
}

describe('a tap button', () => {
  // Each row holds a name, an element and a selector that the box itself must match, so what lies
  // inside it is reached through `:has` or a child combinator.
  test.for<[string, ReactElement, string]>([
    [
      'an icon is named by ariaLabel',
      <Plain key="" ariaLabel="Edit" />,
      'button[type=button][aria-label=Edit][data-agent-hint=Edit]:not([title])',
    ],
    [
      'a label names itself',
      <Plain key="" label="Save" ariaLabel="Other" />,
      '.orvek-tap-target-inline:not([aria-label])',
    ],
    ['a label that may hide becomes the name', <Plain key="" label="Save" mobileIconOnly />, '[aria-label=Save]'],
    [
      'a reason disables and is told',
      <Plain key="" ariaLabel="Edit" tooltip="Other" disabledReason="Locked" />,
      '[data-agent-hint=Locked] > :disabled[aria-description=Locked]',
    ],
    [
      'no styled tooltip leaves a title',
      <Plain key="" ariaLabel="Search" tooltip={false} shortcut="mod+k" />,
      '[title="Search (Ctrl+K)"][aria-keyshortcuts="Meta+k"]:not([data-state])',
    ],
    ['badge 0 is none', <Plain key="" ariaLabel="Mail" badge={0} />, ':not(:has(.orvek-tap-badge))'],
    ['badge 150 reaches three characters', <Plain key="" ariaLabel="Mail" badge={150} />, ':has([data-reach="3"])'],
    ['a muted dot', <Plain key="" ariaLabel="Mail" badge="muted-dot" />, ':has([data-dot=muted]:empty)'],
    [
      'a disabled link is no anchor',
      <Plain key="" ariaLabel="Site" href="/a" disabled />,
      'span[role=link][aria-disabled=true]:not([href])',
    ],
    [
      'mail opens outside',
      <Plain key="" ariaLabel="Mail" href="MAILTO:a@b.c" linkComponent={HostsLink} />,
      'a[target=_blank][rel="noopener noreferrer"]:not([data-routed])',
    ],
    [
      'an own path goes through the link component',
      <Plain key="" ariaLabel="Home" href="/home" linkComponent={HostsLink} />,
      'a[data-routed][href="/home"]',
    ],
    ['a script is no address', <Plain key="" ariaLabel="Site" href={' java\nscript:alert(1)'} />, 'button:not([href])'],
    [
      'pressed colours glyph and pill',
      <Plain key="" ariaLabel="Star" icon="*" pressed />,
      '[aria-pressed=true]:has(.orvek-tap-pressed > .text-primary-ink)',
    ],
    ['a style is dropped', <Plain key="" ariaLabel="Edit" style={{ width: 3 }} />, ':not([style])'],
    [
      'an unknown solid tone is primary',
      <TapTargetButtonSolid key="" ariaLabel="Send" tone="constructor" />,
      ':has(.bg-primary)',
    ],
    [
      'a wrap drops the neutral fill',
      <TapWrap key="" ariaLabel="Send" variant="solid" tone="neutral" />,
      ':has(.bg-primary)',
    ],
    ['glass is the default', <TapTargetCloseButton key="" />, '[aria-label=Close]:has(.orvek-glass-thin-border)'],
    [
      'but not on a solid surface',
      <TapSurface key="" surface="solid">
        <TapTargetCloseButton />
      </TapSurface>,
      ':not(:has(.orvek-glass-thin-border))',
    ],
  ])('%s', async ([, element, selector]) => {
    const box = await boxOf(element)
    // The markup is passed as the message, so a failing row shows what was drawn instead.
    expect(box.matches(selector), box.outerHTML).toBe(true)
  })

  test('a box is one pill and one gap, at any text size', async () => {
    const box = await boxOf(<Plain ariaLabel="Edit" />)
    const widths = () => [box, box.firstElementChild].map((element) => element?.getBoundingClientRect().width)
    // The pill is 32px wide and the gap adds 6px, which makes a box of 38px.
    expect(widths()).toEqual([38, 32])
    // Doubling the root font size doubles what is given in rem: 64px of pill and 76px of box.
    document.documentElement.style.fontSize = '200%'
    // The root element outlives the test, and a size left on it would change the measurements of
    // later ones.
    onTestFinished(() => void document.documentElement.style.removeProperty('font-size'))
    expect(widths()).toEqual([76, 64])
  })

  test('its shortcut presses it, but not while it is busy; then it shows the check, and calls a reference’s clean-up', async () => {
    // The test holds the press open through this promise and decides when the work is done.
    const work = Promise.withResolvers<void>()
    const [press, cleanUp] = [vi.fn(() => work.promise), vi.fn()]
    const { container, unmount } = await render(
      <Plain ariaLabel="Save" shortcut="mod+e" onClick={press} ref={() => cleanUp} />,
    )
    // The key goes down twice while Control is held. The second press meets a button that is still
    // busy, so `press` is called once.
    await userEvent.keyboard('{Control>}ee{/Control}')
    await expect.element(button('Save')).toHaveAttribute('aria-busy', 'true')
    expect(press).toHaveBeenCalledTimes(1)
    work.resolve()
    // The check is only there for a while, so the test polls for it instead of looking once.
    await expect.poll(() => container.querySelector('[data-action-glyph=done]')).not.toBeNull()
    // Calls from before the unmount don't count; what follows must come from the unmount alone.
    cleanUp.mockClear()
    await unmount()
    expect(cleanUp).toHaveBeenCalledTimes(1)
  })
})

describe('the tooltip', () => {
  const tooltip = page.getByRole('tooltip')

  test('comes with the keyboard on the very same element, and goes with it', async () => {
    pretendMouse()
    const left = vi.fn()
    await render(
      <>
        <input aria-label="Before" />
        <Plain ariaLabel="Edit" onBlur={left} />
        <Plain ariaLabel="Share" shortcut="mod+e" />
      </>,
    )
    // The node is taken before the tooltip appears, to be compared with the focused one
    // afterwards.
    const element = button('Edit').element()
    await page.getByRole('textbox').click()
    await userEvent.tab()
    await expect.element(tooltip).toHaveTextContent('Edit')
    // The same node still has the focus and no blur was heard, so the tooltip came without
    // replacing the button.
    expect([document.activeElement, left.mock.calls]).toEqual([element, []])
    await expect.element(button('Edit')).toHaveAccessibleDescription('Edit')
    await userEvent.tab()
    // The list must hold exactly one tooltip, which also proves that the first one has gone.
    await expect.poll(() => tooltip.elements().map(({ textContent }) => textContent)).toEqual(['ShareCtrl+E'])
  })

  test('shows a disabled button’s reason under the pointer, and again the second time', async () => {
    pretendMouse()
    await render(
      <div className="flex gap-40 p-20">
        <Plain ariaLabel="Edit" disabledReason="Locked" />
        <p>Away</p>
      </div>,
    )
    // The second round shows that closing the tooltip leaves the button able to open it again.
    for (let time = 0; time < 2; time++) {
      // A disabled button doesn't take the pointer like an enabled one, so the box around it is
      // hovered.
      await userEvent.hover(button('Edit').element().parentElement as HTMLElement)
      await expect.element(tooltip).toHaveTextContent('Locked')
      await page.getByText('Away').hover()
      await expect.element(tooltip).not.toBeInTheDocument()
    }
  })

  test('a failed load is tried again at the next approach, and a press calls off an opening that waits', async () => {
    pretendMouse()
    const body = Reflect.get(globalThis, Symbol.for('@quendal/tap-target:tooltip-body'))
    // The real body is loaded before the spy is set, so that the test can hand it over at a moment
    // of its choosing.
    const loaded = await body.load()
    const late = Promise.withResolvers()
    // The first load fails, the second waits for `late`, and the third falls through to the real
    // one.
    vi.spyOn(body, 'load').mockRejectedValueOnce(new Error('Refused')).mockReturnValueOnce(late.promise)
    const box = await boxOf(<Plain ariaLabel="Edit" />)
    // Only the timeouts are faked, and only after the box is drawn, so that drawing doesn't wait
    // for a clock that stands still.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    onTestFinished(() => void vi.useRealTimers())
    const point = (type: string) => box.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'mouse' }))
    async function rest() {
      point('pointerover')
      // The asynchronous form also lets promise callbacks run between the timers, which the loads
      // depend on.
      await vi.advanceTimersByTimeAsync(150)
    }

    // This approach meets the failed load; the next one asks again and is left waiting.
    await rest()
    await rest()
    // The press comes before the load is done, so the opening that waits must be dropped even
    // though its code arrives.
    point('pointerdown')
    late.resolve(loaded)
    // A whole second gives a wrongly kept opening the time to show itself.
    await vi.advanceTimersByTimeAsync(1000)
    expect(box.getAttribute('data-state')).toBe('closed')
    // A new approach after the press opens the tooltip as usual.
    await rest()
    vi.useRealTimers()
    await expect.poll(() => box.getAttribute('data-state')).toMatch(/open/)
    // One failed load, one late load and one that opened the tooltip.
    expect(body.load).toHaveBeenCalledTimes(3)
  })
})

// Both rows run the same steps; only the promise for the text differs, one resolving and one
// rejecting.
test.for([
  ['Copied', () => Promise.resolve('text'), 'text-success-ink'],
  ['Copy failed', () => Promise.reject(new Error('No text')), 'text-destructive-ink'],
] as const)('the copy button shows and says "%s" by itself', async ([said, value, ink]) => {
  heardConsole()
  const [toasts, onCopied] = [recordToasts(), vi.fn()]
  // The stub keeps the test off the real clipboard and its permissions, and records what would be
  // written.
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const box = await boxOf(<TapTargetCopyButton value={value} onCopied={onCopied} />)
  // Noted as it is drawn: a look that lasts a moment could fall between two looks of the test.
  const [glyphs, announced] = [new Set<string | null | undefined>(), [] as string[]]
  // It starts before the click, so that even the first change is caught.
  new MutationObserver(() => {
    // The glyph shown while the button is busy is left out; only the looks at rest are compared.
    if (!box.ariaBusy) glyphs.add(box.querySelector('svg')?.getAttribute('class'))
    const status = box.nextElementSibling?.textContent ?? ''
    // Only changes are kept. An empty list counts as an empty status, so silence at the start adds
    // nothing.
    if (status !== (announced.at(-1) ?? '')) announced.push(status)
  }).observe(box.parentElement as Element, { subtree: true, attributes: true, childList: true })
  await button('Copy').click()
  // The empty string at the end proves that the message is taken away again.
  await expect.poll(() => announced).toEqual([said, ''])
  // The status element stays in the page after its text has gone.
  await expect.element(page.getByRole('status')).toBeInTheDocument()
  expect(glyphs).toEqual(new Set([`orvek-tap-icon ${ink}`, 'orvek-tap-icon text-foreground']))
  // A failed copy must neither write to the clipboard nor call `onCopied`. Neither outcome may
  // raise a toast.
  const copied = said === 'Copied' ? [['text']] : []
  expect([write.mock.calls, onCopied.mock.calls, toasts]).toEqual([copied, copied, []])
})

test('the check of a copied text comes at once, with no busy glyph before it', async () => {
  vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const box = await boxOf(<TapTargetCopyButton value="text" />)
  const looks = new Set<string>()
  new MutationObserver(() => {
    // The class that the glyphs share is removed, which leaves the colour to compare.
    const glyph = box.querySelector('svg')?.getAttribute('class')?.replace('orvek-tap-icon ', '')
    // A busy box gives a look that starts with "true", as in "true text-foreground".
    looks.add(`${box.ariaBusy ?? 'at rest'} ${glyph}`)
  }).observe(box, { subtree: true, attributes: true, childList: true })
  await button('Copy').click()
  await expect.poll(() => [...looks]).toContain('at rest text-success-ink')
  // The whole record is searched, so a busy look that lasted for a single change would fail the
  // test.
  expect([...looks].filter((look) => look.startsWith('true'))).toEqual([])
})

test('the search group: its key opens it, Enter submits, Escape clears and then closes, leaving it empty closes', async () => {
  const onSubmit = vi.fn()
  await render(
    <>
      <TapTargetSearchGroup shortcut="/" onSubmit={onSubmit} />
      <input aria-label="Other" />
    </>,
  )
  const [group, field, other] = [
    page.getByRole('search'),
    page.getByRole('searchbox'),
    page.getByRole('textbox', { name: 'Other' }),
  ]
  // With the focus in another text field, "/" is typed text and must not open the group.
  await other.click()
  await userEvent.keyboard('/')
  await expect.element(group).not.toHaveAttribute('data-open')

  // Going back from the other field leads to the group's search button, because the closed search
  // field is inert.
  await userEvent.tab({ shift: true })
  await userEvent.keyboard('/')
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('tax')
  for (const key of ['Enter', 'Escape'])
    field.element().dispatchEvent(new KeyboardEvent('keydown', { key, keyCode: 229, bubbles: true }))
  await userEvent.keyboard('{Enter}')
  // One entry means that only the real Enter submitted, and "tax" means that the earlier Escape
  // cleared nothing.
  expect(onSubmit.mock.calls).toEqual([['tax']])

  // The field still holds text, so leaving it keeps the group open and the field can be clicked
  // again.
  await other.click()
  await field.click()
  // The first Escape only clears; the one after it closes the group.
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveValue('')
  await userEvent.keyboard('{Escape}')
  // The focus is back on the search button, so the next Enter presses it and opens the group
  // again.
  await expect.element(button('Search (/)')).toHaveFocus()

  await userEvent.keyboard('{Enter}')
  await expect.element(field).toHaveFocus()
  // This time the field is empty, so moving the focus away closes the group.
  await other.click()
  await expect.element(group).not.toHaveAttribute('data-open')
})

test('the guard marks what breaks a rule, and nothing else, and tells each finding once', async () => {
  const heard = heardConsole()
  // The guard also passes the element to `console.debug`, which would only clutter the output
  // here.
  vi.spyOn(console, 'debug').mockImplementation(() => {})
  enableTapTargetGuard()
  // The switch is global, so left on it would go on judging the buttons of later tests.
  onTestFinished(() => enableTapTargetGuard(false))
  // Gives a style that can carry custom properties, ready to be spread into an element.
  const tokens = (values: Record<string, string>) => ({ style: values })
  // Each call builds new elements, so that drawing them a second time really renders the buttons
  // again. Every sample but the last breaks one rule, and `fine` holds near misses that must stay
  // unmarked, such as a dense scope without overrides or a gap beside plain text.
  const samples = () =>
    Object.entries({
      nameless: <Plain />,
      classes: <Plain ariaLabel="A" className="p-2 text-primary" />,
      denseGap: (
        <div data-orvek-tap-dense="" {...tokens({ '--orvek-tap-gap': '1px' })}>
          <Plain ariaLabel="B" />
        </div>
      ),
      tall: (
        <div className="*:h-12">
          <Plain ariaLabel="C" />
        </div>
      ),
      wrapped: (
        <div>
          <div className="px-2">
            <Plain ariaLabel="D" />
          </div>
        </div>
      ),
      gap: (
        <div className="flex gap-2">
          <Plain ariaLabel="E" />
          <Plain ariaLabel="E" />
        </div>
      ),
      glass: (
        <div className="fixed">
          <div className="overflow-auto">
            <TapTargetButton ariaLabel="F" />
          </div>
        </div>
      ),
      mixed: (
        <div data-orvek-glass-plane="" className="flex">
          <TapTargetButton ariaLabel="G" />
          <b>Text</b>
        </div>
      ),
      near: (
        <div className="flex items-center">
          <Plain ariaLabel="H" />
          <i className="-ml-px">Text</i>
        </div>
      ),
      offCentre: (
        <button type="button" className="rounded-full bg-muted py-1 pr-2 pl-5">
          Pill
        </button>
      ),
      fine: (
        <>
          <div data-orvek-tap-dense="">
            <Plain ariaLabel="I" className="text-primary" />
          </div>
          <div className="flex items-center gap-2 px-2">
            <TapTargetMoreButton variant="outline" label="More" chevron /> Text
          </div>
          <div className="fixed right-0">
            <TapTargetButton ariaLabel="J" />
            <TapTargetSearchGroup />
          </div>
        </>
      ),
    }).map(([name, sample]) => (
      <section key={name} id={name}>
        {sample}
      </section>
    ))
  const { container, rerender } = await render(samples())
  const MARKS = ['data-orvek-tap-violation', 'data-orvek-tap-warning', 'data-orvek-pill-inset-warning']
  // Findings are keyed by the section's id, so two marked buttons in one sample, as in `gap`, come
  // out as one entry.
  const findings = () =>
    Object.fromEntries(
      MARKS.flatMap((mark) =>
        [...container.querySelectorAll(`[${mark}]`)].map((marked) => [
          marked.closest('section')?.id,
          marked.getAttribute(mark),
        ]),
      ),
    )

  // Checks wait for a frame or a pause, hence the poll. The figures follow from the classes:
  // `h-12` is 48px, `px-2` adds 8px on both sides, and `-ml-px` leaves 2 of the 3px that the box
  // carries. The dense scope allows other sizes but not another gap, and in `glass` the scrolling
  // box inside the fixed one ends the search for something that floats.
  await expect.poll(findings).toEqual({
    nameless: 'every tap button needs a tooltip — pass ariaLabel',
    classes: 'className is the glyph color only — remove "p-2"',
    denseGap: '--orvek-tap-gap overridden to "1px" — tap geometry is not configurable',
    tall: 'button is 48px tall, canon is 38px',
    wrapped: '<div.px-2> adds 16px around a tap button — tap buttons space themselves',
    gap: '<div.flex.gap-2> adds a 8px gap between tap buttons — remove it; tap buttons space themselves',
    glass: expect.stringMatching(/^glass on a solid surface/),
    mixed: 'glass beside non-glass <b> — make the row all glass or none',
    near: '<i.-ml-px> sits 2px from the pill — anything beside a tap button adds its own 3px (the box only carries 3px)',
    offCentre: expect.stringMatching(/^pill ink is off-centre: 20\.0px left vs \d\.\dpx right/),
  })
  // Drawing the samples again must not log any finding a second time.
  await rerender(samples())
  // Both lists are sorted and compared whole, so a finding logged twice would fail. The two
  // buttons of `gap` share a name and a finding, and so a single message.
  expect(heard.error.toSorted()).toEqual(
    Object.values(findings())
      .map((finding) => `[tap-target] ${finding}`)
      .sort(),
  )
})
