// Chips, and the small controls that would each cost a page of their own to test.

import { ACCENT_PRESETS, accentStyle } from '@quendal/design-system/accents'
import { Input } from '@quendal/design-system/control-input'
import { Switch } from '@quendal/design-system/control-switch'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { TouchBoxScopeContext } from '@quendal/design-system/touch-box'
import { contrastOf } from '@quendal/kit/color'
import { type ReactElement, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import { CHIP_TONES, Chip, ChipSet } from '.'

// Each row renders one element and names a selector that its outermost node must match. The first
// two rows differ only in `pressed`: false still makes a toggle, with `aria-pressed`, while
// leaving it out gives a neutral chip that has no pressed state at all.
test.for<[ReactElement, string]>([
  [<Chip key="" label="A" pressed={false} />, '[data-tone=primary][data-pressed=false][aria-pressed=false]'],
  [<Chip key="" label="A" />, '[data-tone=neutral][title=A]:not([aria-pressed])'],
  [
    <Chip key="" label="A" variant="add" tone="rose" icon={<i />} />,
    '[data-glyph=both]:not([data-tone]):has(.glyph-plus + i)',
  ],
  [<Chip key="" label="A" variant="text" tone="rose" />, ':has(.orvek-control-chip-text-dot)'],
  [<Chip key="" label="A" variant="text" tone="neutral" />, ':not(:has(.orvek-control-chip-text-dot))'],
  [
    <Chip key="" label="A" asChild onRemove={() => {}}>
      <a href="/a">Own</a>
    </Chip>,
    'a.orvek-control-chip:has(.orvek-control-chip-label):not(:has(button))',
  ],
  [<Input key="" numeric variant="field" value={null} readOnly />, '[data-align=end][value=""]:not([data-variant])'],
  [
    <Input key="" numeric align="start" fieldWidth="md" data-orvek-control="own" />,
    '.w-14[data-align=start][data-orvek-control=own]',
  ],
  [
    <TouchBoxScopeContext key="" value>
      <Input />
    </TouchBoxScopeContext>,
    '[data-touch-box]',
  ],
  [
    <Switch key="" defaultChecked />,
    '[role=switch][aria-checked=true]:has(.orvek-control-switch-track > .orvek-control-switch-thumb)',
  ],
  [<CopiedCheck key="" copies={2} />, '[data-copied-check]:has(+ [role=status][data-copied-announce])'],
])('row %#', async ([element, selector]) => {
  // Only the first node is matched, so a selector reaches what follows it through `+`, as the last
  // row does. The markup serves as the message when a row fails.
  const { container } = await render(element)
  expect(container.firstElementChild?.matches(selector), container.innerHTML).toBe(true)
})

// Both chips write to one list, so a removal that also reached the chip's own `onClick` would show
// up as an extra "apples".
test('a chip is pressed by key, and removing one does not press it', async () => {
  const presses: string[] = []
  await render(
    <>
      <Chip label="Apples" onClick={() => presses.push('apples')} onRemove={() => presses.push('removed')} />
      <Chip label="Pears" onClick={() => presses.push('pears')} />
    </>,
  )
  await page.getByRole('button', { name: 'Remove Apples' }).click()
  // The handler leaves Apples in place, so Tab goes on from its remove button to Pears.
  await userEvent.keyboard('{Tab}{Enter}')
  expect(presses).toEqual(['removed', 'pears'])
})

test('who removes a chip by key goes on with the next one', async () => {
  function Fruit() {
    const [fruit, setFruit] = useState(['Apples', 'Pears', 'Plums'])
    // The key is the name, so the chips that stay keep their elements, and with them the focus,
    // when one between them goes.
    const chip = (name: string) => (
      <Chip key={name} label={name} onRemove={() => setFruit(fruit.filter((other) => other !== name))} />
    )
    return <ChipSet>{fruit.map(chip)}</ChipSet>
  }
  await render(<Fruit />)
  const remove = (name: string) => page.getByRole('button', { name: `Remove ${name}` })
  ;(remove('Pears').element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  // Pears stood in the middle, so the focus goes to Plums after it. Plums is then the last, and
  // its removal falls back to Apples before it.
  await expect.element(remove('Plums')).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(remove('Apples')).toHaveFocus()
})

test.for(['light', 'dark'])('a solid chip is readable in the %s, in each tone and with each accent', async (theme) => {
  document.documentElement.className = theme
  // Registered before the render, so the theme class also goes when the test fails and cannot
  // colour the tests after it.
  onTestFinished(() => document.documentElement.removeAttribute('class'))
  const { container } = await render(
    <>
      {CHIP_TONES.map((tone) => (
        <Chip key={tone} label={tone} tone={tone} pressed pressedFill="solid" />
      ))}
      {ACCENT_PRESETS.map(({ id }) => (
        <p key={id} {...accentStyle({ id })}>
          <Chip label={id} pressed pressedFill="solid" />
        </p>
      ))}
    </>,
  )
  // Takes the numbers out of a computed colour: "rgb(12, 34, 56)" becomes [12, 34, 56].
  const channelsOf = (color: string) => color.match(/[\d.]+/g)?.map(Number) as [number, number, number]
  // An empty array vanishes in `flatMap`, so only chips that fail are left, each with its title
  // and contrast.
  const unreadable = [...container.querySelectorAll<HTMLElement>('.orvek-control-chip')].flatMap((chip) => {
    const { color, backgroundColor } = getComputedStyle(chip)
    const contrast = contrastOf(channelsOf(color), channelsOf(backgroundColor))
    // 4.5 is the WCAG AA minimum for normal text. The comparison uses the unrounded value, so a
    // contrast of 4.46 fails although it prints as 4.5.
    return contrast < 4.5 ? `${chip.title}: ${contrast.toFixed(1)}` : []
  })
  expect(unreadable).toEqual([])
})

test('a scrolling set knows how much follows its last whole chip', async () => {
  const { container } = await render(
    <ChipSet layout="scroll" style={{ width: 137.4 }}>
      <Chip label="A" style={{ width: 100 }} />
      <Chip label="B" style={{ width: 100 }} />
    </ChipSet>,
  )
  // A fills 100 of the 137.4 pixels and B does not fit whole, which leaves 37.4, expected as 37
  // whole pixels. It is polled because the attribute may come after the first render; until then
  // the chain gives undefined.
  await expect
    .poll(() => container.querySelector<HTMLElement>('[data-more-end]')?.style.getPropertyValue('--orvek-chip-set-cut'))
    .toBe('37px')
})

test('a second flash starts the time anew', async () => {
  const { result, act } = await renderHook(() => useCopyFlash())
  // Only the two timeout functions are faked; everything else that React and the test runner wait
  // for stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  // The second flash comes at 1000 ms. A timer left over from the first would fire at 1500 ms,
  // well within the second wait, and clear `copied` too early.
  for (const waitMs of [1000, 1499]) {
    await act(() => result.current.flash())
    await act(() => void vi.advanceTimersByTime(waitMs))
  }
  expect(result.current).toMatchObject({ copied: true, copies: 2 })
  // This makes 1500 ms since the second flash, the moment at which it ends.
  await act(() => void vi.advanceTimersByTime(1))
  expect(result.current.copied).toBe(false)
})
