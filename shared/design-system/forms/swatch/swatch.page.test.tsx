/*
 * Tests the colour row, the opacity slider and the single swatch in a real browser. Small stateful
 * parents pass each reported value back in, as a page would, so the checks see the whole round
 * from press to redraw. Spies record what was reported on the way, and how often.
 */
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ColorSwatchRow, type ColorSwatchRowProps, OpacitySlider, Swatch } from '.'

/**
 * Written in capitals, so that a value in small letters has to be matched without regard to case.
 */
const COLORS = [
  { value: '#FF0000', label: 'Red' },
  { value: '#00FF00', label: 'Green' },
]

/**
 * A value that is passed in only starts the state; later ones come from the row itself.
 */
function Colors({ value: first = '', onChange, ...props }: Partial<ColorSwatchRowProps>) {
  const [value, setValue] = useState(first)
  return (
    <ColorSwatchRow
      colors={COLORS}
      {...props}
      value={value}
      onChange={(next, color) => {
        setValue(next)
        onChange?.(next, color)
      }}
    />
  )
}

const color = (name: string) => named('radio', name)
const checked = () =>
  page
    .getByRole('radio', { checked: true })
    .elements()
    .map((swatch) => swatch.getAttribute('aria-label'))
/**
 * A radio group should have one stop for Tab, so the lists compared below hold a single name.
 */
const tabStops = () =>
  page
    .getByRole('radio')
    .elements()
    .filter((swatch) => (swatch as HTMLElement).tabIndex === 0)
    .map((swatch) => swatch.getAttribute('aria-label'))

// The first value is Red in small letters, the second is no preset but a full hex colour and so
// belongs to the custom swatch. The third is neither: nothing is chosen, and the first swatch
// takes the stop.
test.for([
  ['#ff0000', ['Red'], 'Red'],
  ['#123abc', ['Custom color #123abc'], 'Custom color #123abc'],
  ['teal', [], 'Red'],
] as const)('with %s, %j is chosen, and Tab leads to %s', async ([value, chosen, stop]) => {
  await render(<Colors custom value={value} />)
  expect([checked(), tabStops()]).toEqual([chosen, [stop]])
})

test.for(['ltr', 'rtl'])(
  'the arrows go with the eye, %s, and round the ends; a colour of one’s own is only reached',
  async (dir) => {
    const onChange = vi.fn()
    await render(
      <div dir={dir}>
        <Colors custom onChange={onChange} />
      </div>,
    )
    // Only the sideways arrows turn round with the direction; ArrowDown leads on in both.
    const [forward, back] = dir === 'rtl' ? ['{ArrowLeft}', '{ArrowRight}'] : ['{ArrowRight}', '{ArrowLeft}']
    await pressTo('{Tab}', color('Red'))
    await pressTo('{End}', color('Custom color'))
    // The custom swatch has no colour to report until one has been picked.
    expect(onChange).not.toHaveBeenCalled()
    // From the last of three places, (2 + 1) % 3 leads back to 0.
    await pressTo(forward, color('Red'))
    await pressTo('{ArrowDown}', color('Green'))
    await pressTo(back, color('Red'))
    // One report for each preset reached by an arrow. Coming to Red by Tab reported nothing.
    expect(onChange.mock.calls.map(([value]) => value)).toEqual(['#FF0000', '#00FF00', '#FF0000'])
  },
)

test('the system picker tells each colour on the way, and the last one once more', async () => {
  const onChange = vi.fn()
  const { container } = await render(<Colors custom={{ label: 'Own' }} onChange={onChange} />)
  const picker = container.querySelector<HTMLInputElement>('input[type=color]')
  expect(picker?.value).toBe('#c9a24a')
  const opened = vi.fn()
  // Properties of the element itself hide the browser's methods. The refusal sends the row to its
  // second way, a click, which is only recorded here so that no real picker opens.
  Object.assign(picker ?? {}, {
    showPicker() {
      throw new Error('Not allowed')
    },
    click: opened,
  })
  await click(color('Own'))
  expect(opened).toHaveBeenCalledOnce()
  // They arrive by two ways: input through React, change through a listener on the element.
  for (const type of ['input', 'change']) {
    if (picker) picker.value = '#123456'
    picker?.dispatchEvent(new Event(type, { bubbles: true }))
    // Waits until the colour has come back as the value before the next event is sent.
    await expect.element(color('Own #123456')).toBeChecked()
  }
  // The input handler passes over a colour that is already the value, but the final change reports
  // it regardless, hence two equal calls.
  expect(onChange.mock.calls).toEqual(Array(2).fill(['#123456', { value: '#123456', label: 'Own' }]))
})

test('in a menu the colour dialog waits for the menu to go, and its answer still arrives', async () => {
  const onChange = vi.fn()
  await render(
    <DropdownMenu>
      <DropdownMenuTrigger>Style</DropdownMenuTrigger>
      <DropdownMenuContent>
        <DropdownMenuItem>Bold</DropdownMenuItem>
        <Colors custom={{ dialog: { title: 'Ink', okLabel: 'Take it' } }} value="#123456" onChange={onChange} inset />
      </DropdownMenuContent>
    </DropdownMenu>,
  )
  await click(button('Style'))
  // The press closes the menu, and the row that asked goes with it.
  await click(color('Custom color #123456'))
  await click(button('Take it'))
  // Polled, because the dialog's answer comes through a promise. The colour was confirmed as it
  // stood, so it is the one passed in.
  await expect.poll(() => onChange.mock.calls).toEqual([['#123456', { value: '#123456', label: 'Custom color' }]])
  expect(page.getByRole('menu').query()).toBeNull()
  // The lock that an open menu puts on the page must not outlast the dialog.
  expect(document.body.style.pointerEvents).not.toBe('none')
})

test('an opacity is typed as a percentage; Escape drops what was typed', async () => {
  const onChange = vi.fn()
  function Opacity() {
    const [value, setValue] = useState(0.456)
    // Records each value rendered, the first one included, and not only the changes.
    onChange(value)
    return <OpacitySlider value={value} onChange={setValue} />
  }
  await render(<Opacity />)
  const field = page.getByRole('textbox', { name: 'Opacity percent' })
  await expect.element(field).toHaveValue('46')
  await click(field)
  // Coming into the field selects the 46, so the digits replace it; the letter is dropped.
  await userEvent.keyboard('12a5')
  await expect.element(field).toHaveValue('125')
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveValue('46')
  await userEvent.keyboard('{Control>}a{/Control}125{Enter}')
  // 125 percent is held to the upper bound of 1.
  await expect.element(page.getByRole('slider', { name: 'Opacity' })).toHaveAttribute('aria-valuenow', '100')
  // A set, as a repeated render records the same value again. Neither 12 nor 1.25 may have come
  // through while typing.
  expect(new Set(onChange.mock.calls.flat())).toEqual(new Set([0.456, 1]))
})

test("a picture's address cannot end its place in the style", async () => {
  // The quote and the bracket would close the address if they were put in as they are, and a
  // declaration of the text colour would follow.
  await render(<Swatch label="Photo" image={'data:,")/**/;color:red;"'} fill="#fff" />)
  const { style } = button('Photo').element() as HTMLElement
  // An empty colour shows that the text stayed inside the address, and the white that the fill
  // still arrived.
  expect([style.color, style.backgroundColor]).toEqual(['', 'rgb(255, 255, 255)'])
})
