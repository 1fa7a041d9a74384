/*
 * Renders the control button, the basic button and the icon button in a real browser and checks
 * what only a browser can tell: focus order, measured sizes, computed colours and which element a
 * point hits. Buttons are found by role and name, driven by click or key, and then read from the
 * DOM. Where both kinds of button share a behaviour, one test puts them side by side or runs once
 * for each.
 */
import { AtRestSlot, Button as BasicButton } from '@quendal/design-system/button'
import { IconButton } from '@quendal/design-system/icon-button'
import { HostLink } from '@quendal/design-system/links'
import { useReloadKey } from '@quendal/design-system/reload'
import { CopyGlyph } from '@quendal/icons/glyphs'
import { createRef, StrictMode, useEffect } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Button, CONTROLS_CONTAINER_CLASS, ControlRow, RovingGroupContext } from '.'

/**
 * The match is exact because names contain one another: "primary" would otherwise also find "toned
 * primary", and a locator that finds two elements fails.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * Never settles, so a button that runs it stays busy for as long as the test looks at it.
 */
const never = () => new Promise(() => {})

test('a busy button keeps its name and its size, and shows the glyph where its icon stood', async () => {
  await render(
    <ControlRow>
      <Button onClick={never}>Save</Button>
      <Button onClick={never} icon={<CopyGlyph />}>
        Copy
      </Button>
      <BasicButton onClick={never}>Send</BasicButton>
      <BasicButton onClick={never}>
        <CopyGlyph /> Print
      </BasicButton>
    </ControlRow>,
  )
  // The control button tells where its glyph goes: "over" the label without an icon, "start" in
  // place of a leading icon. The basic button is expected to set no such attribute.
  for (const [name, slot] of [
    ['Save', 'over'],
    ['Copy', 'start'],
    ['Send', undefined],
    ['Print', undefined],
  ] as const) {
    // The width is copied out as a number before the press, so the later comparison is with the
    // button at rest.
    const { clientWidth } = button(name).element()
    await button(name).click()
    // This waits for the busy state. The plain reads below do not retry, so they have to come
    // after it.
    await expect.element(button(name)).toHaveAttribute('aria-busy', 'true')
    const element = button(name).element()
    expect(element.dataset.actionSlot).toBe(slot)
    // An icon may stay in the markup while it is not displayed. Leaving those out shows that the
    // spinner is the one glyph to be seen, also where the icon was given as a child.
    const glyphs = [...element.querySelectorAll('svg')].filter((glyph) => glyph.checkVisibility())
    expect(glyphs.map(({ dataset }) => dataset.slot)).toEqual(['busy-spinner'])
    expect(element.clientWidth).toBe(clientWidth)
  }
})

test('a button whose owner is busy looks like one that works by itself', async () => {
  const { rerender } = await render(<Button>Approve</Button>)
  const { clientWidth } = button('Approve').element()
  await rerender(
    <Button busy disabled>
      Approve
    </Button>,
  )
  // `busy` sets the phase without any press, and `disabled` does not hide it. There is no icon, so
  // the glyph lies over the label and the width stays.
  await expect.element(button('Approve')).toHaveAttribute('data-action-slot', 'over')
  expect(button('Approve').element().clientWidth).toBe(clientWidth)
})

test.for([
  ['control', Button],
  ['basic', BasicButton],
] as const)('a disabled link of the %s button has no address and runs nothing', async ([, Any]) => {
  const pressed = vi.fn()
  // The links carry handlers of their own, which must be silenced along with the button's. All of
  // them share one mock, so a single check covers every way in.
  const handlers = { onClick: pressed, onAuxClick: pressed, onPointerDown: pressed, onKeyDown: pressed }
  // Plan is off for a reason and leaves the tab order. Team is only `aria-disabled` and stays in
  // it. Help is a working link, there to show that `asChild` alone keeps the address.
  await render(
    <>
      <Any asChild disabledReason=" Not yours " onClick={pressed}>
        <a href="#plan" {...handlers}>
          Plan
        </a>
      </Any>
      <Any asChild aria-disabled onClick={pressed}>
        <HostLink href="/team" {...handlers}>
          Team
        </HostLink>
      </Any>
      <Any asChild>
        <a href="#help">Help</a>
      </Any>
    </>,
  )
  const plan = page.getByRole('link', { name: 'Plan' })
  const team = page.getByRole('link', { name: 'Team' })
  // One Tab passes over Plan and lands on Team. An anchor without an address takes focus only if
  // it has a tabindex, so this also shows that Team was given one.
  await userEvent.keyboard('{Tab}')
  await expect.element(team).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await plan.click()
  await team.click()
  expect(pressed).not.toHaveBeenCalled()
  expect([...document.querySelectorAll('a')].map((link) => link.getAttribute('href'))).toEqual([null, null, '#help'])
  await expect.element(plan).toHaveAttribute('aria-disabled', 'true')
  await expect.element(plan).toHaveAccessibleDescription('Not yours')
})

test('in a form only the basic button submits, and an inert one says that it was pressed', async () => {
  // Preventing the default keeps a real submission from navigating the test page away.
  const [submitted, action, onInertPress] = [vi.fn((event) => event.preventDefault()), vi.fn(), vi.fn()]
  await render(
    <form onSubmit={submitted}>
      <Button>Control</Button>
      <Button type="submit" aria-disabled onClick={action} onInertPress={onInertPress}>
        Inert
      </Button>
      <BasicButton>Basic</BasicButton>
    </form>,
  )
  // Each Tab and Enter presses the next button. Control has the type "button" and submits nothing.
  // Inert would submit by its type, but its press is swallowed and only reported. So the one
  // submission comes from Basic.
  await userEvent.keyboard('{Tab}{Enter}{Tab}{Enter}{Tab}{Enter}')
  expect([submitted, action, onInertPress].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 1])
})

// The buttons have an icon and no label, and therefore join the roving group without being asked
// to.
test('Tab reaches a toolbar without an active item, and then only the active one', async () => {
  const toolbar = (active: string | null) => (
    <RovingGroupContext value={{ mode: 'arrows', active }}>
      <Button icon={<CopyGlyph />} aria-label="One" />
      <Button icon={<CopyGlyph />} aria-label="Two" />
    </RovingGroupContext>
  )
  const tabIndexes = () => ['One', 'Two'].map((name) => button(name).element().tabIndex)
  const { rerender } = await render(toolbar(null))
  expect(tabIndexes()).toEqual([0, 0])
  // The id comes from `useId`, so it can only be read from the drawn button. It survives the
  // rerender because the button keeps its place in the tree.
  await rerender(toolbar(button('Two').element().dataset.rovingId ?? ''))
  expect(tabIndexes()).toEqual([-1, 0])
})

test('a folded button is a square that keeps its name; glyphs among the children are found', async () => {
  // At a root size of 16 pixels the container folds its buttons below 48rem, or 768 pixels, so 400
  // is narrow enough. The second button has no icon to fold to and must keep its label.
  await render(
    <div className={CONTROLS_CONTAINER_CLASS} style={{ width: 400 }}>
      <Button icon={<CopyGlyph />} collapse="container">
        Copy
      </Button>
      <Button collapse="container">Label alone</Button>
      <Button badge={3}>
        <CopyGlyph /> <span className="sr-only">Glyph alone</span>
      </Button>
    </div>,
  )
  expect(button('Copy').element().getBoundingClientRect()).toMatchObject({ width: 28, height: 28 })
  await expect.element(button('Copy')).toHaveAttribute('title', 'Copy')
  await expect.element(button('Label alone')).not.toHaveAttribute('data-collapse')
  // The space, the `sr-only` text and the badge take no room in the row, so the glyph counts as
  // standing alone.
  await expect.element(button('Glyph alone')).toHaveAttribute('data-glyph', 'only')
})

test("the basic button's words look like the control button's, and a caller's class wins", async () => {
  // Each key is expected to look like the word beside it. "constructor" stands for an unknown word
  // that every object inherits: a careless lookup would find a function instead of falling back to
  // the outline.
  const looks = {
    default: 'primary',
    destructive: 'danger',
    secondary: 'outline',
    ghost: 'quiet',
    constructor: 'outline',
  }
  // "outline" occurs twice among the values. Without the set, two buttons would share a key and a
  // name.
  const words = [...new Set(Object.entries(looks).flat())]
  await render([
    ...words.map((word) => (
      <Button key={word} variant={word}>
        {word}
      </Button>
    )),
    <Button key="own" className="bg-black">
      own
    </Button>,
    ...['default', 'primary'].map((word) => (
      <Button key={`toned ${word}`} variant={word} tone="destructive">
        toned {word}
      </Button>
    )),
  ])
  const fill = (name: string) => getComputedStyle(button(name).element()).backgroundColor
  expect(Object.keys(looks).map(fill)).toEqual(Object.values(looks).map(fill))
  // Guards the comparison above, which would also hold if no button had any style. Five values
  // with one repeated give four different fills.
  expect(new Set(Object.values(looks).map(fill)).size).toBe(4)
  expect([fill('toned default'), fill('toned primary')]).toEqual([fill('danger'), fill('danger')])
  expect(fill('own')).toBe('rgb(0, 0, 0)')
})

test('a small button can be hit a little outside its box', async () => {
  await render(<Button className="m-4" size="xs" icon={<CopyGlyph />} aria-label="Small" />)
  const { left, top, width } = button('Small').element().getBoundingClientRect()
  expect(width).toBe(20)
  // The margin keeps this point inside the viewport, outside of which `elementFromPoint` finds
  // nothing.
  expect(document.elementFromPoint(left - 1, top - 1)).toBe(button('Small').element())
})

test("a slot runs its child's handler first, and both get the element", async () => {
  const order: string[] = []
  const [outer, inner] = [createRef<HTMLElement>(), createRef<HTMLButtonElement>()]
  await render(
    <AtRestSlot ref={outer} className="a" title="Slot" style={{ top: 1, left: 1 }} onClick={() => order.push('slot')}>
      <button
        type="button"
        ref={inner}
        className="b"
        title={undefined}
        style={{ top: 2 }}
        onClick={() => order.push('child')}
      >
        Both
      </button>
    </AtRestSlot>,
  )
  await button('Both').click()
  expect(order).toEqual(['child', 'slot'])
  expect(outer.current).toBe(inner.current)
  // Classes are joined and styles merged by property, so the child's `top` of 2 wins and the
  // slot's `left` stays. A title of undefined on the child does not erase the slot's.
  expect(inner.current).toMatchObject({ className: 'a b', title: 'Slot', style: { top: '2px', left: '1px' } })
})

test('an icon button is named by the text of its tooltip', async () => {
  await render(
    <>
      <IconButton
        icon={CopyGlyph}
        tooltip={
          <span>
            Copy <b>all</b>
          </span>
        }
      />
      <IconButton icon={CopyGlyph} variant="secondary" />
    </>,
  )
  // The name joins the text across the nested tags. Without a tooltip, the second button falls
  // back to "Action".
  await expect.element(button('Copy all')).toHaveAttribute('data-variant', 'quiet')
  await expect.element(button('Action')).toHaveAttribute('data-variant', 'outline')
})

test('a reload is busy until its reader reports back', async () => {
  const read = Promise.withResolvers<void>()
  function Reader() {
    const { key, reload, settle } = useReloadKey()
    // The effect runs again for a new key, and Strict Mode runs it twice on mount, so `settle` can
    // be called several times. None of these calls comes before the test resolves `read`.
    useEffect(() => void read.promise.then(() => settle(key)), [key, settle])
    return <Button onClick={reload}>Reload</Button>
  }
  await render(
    <StrictMode>
      <Reader />
    </StrictMode>,
  )
  await button('Reload').click()
  await expect.element(button('Reload')).toHaveAttribute('data-action', 'busy')
  read.resolve()
  await expect.element(button('Reload')).toHaveAttribute('data-action', 'done')
})
