/*
 * Checks the design tokens in a real browser. The first test compares the raw text of the sheet
 * with the class merger's scales; the others render small pieces of markup and read back computed
 * colours, character positions and stroke widths.
 */
import { TOKEN_GROUPS } from '@quendal/design-system/class-merger'
import { afterEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import sheet from './tokens.css?raw'

const root = document.documentElement

// The theme is set on the document's root, which outlives a rendered tree, so a test that left it
// there would colour the next.
afterEach(() => {
  root.removeAttribute('class')
  root.removeAttribute('data-theme')
})

test('the sheet and the class merger know the same scales', () => {
  for (const [scale, names] of Object.entries(TOKEN_GROUPS)) {
    // A name may not contain a double hyphen: for the scale "text", "--text-sm:" yields "sm", but
    // "--text-sm--line-height:" yields nothing. The line must be indented by exactly two spaces.
    const declared = [...sheet.matchAll(new RegExp(`^ {2}--${scale}-((?:(?!--)[\\w-])+):`, 'gm'))].map(
      ([, name]) => name,
    )
    expect(declared.sort(), scale).toEqual([...names].sort())
  }
})

test('a choice on the root sets the theme, and an accent holds inside its element', async () => {
  const accent = { '--orvek-accent-primary': '0 100% 50%', '--orvek-accent-dark-primary': '120 100% 50%' }
  const { container } = await render(
    <p className="bg-content">
      <span data-orvek-accent="custom" style={accent as object} className="bg-tint" />
    </p>,
  )
  const colours = () => [...container.querySelectorAll('*')].map((element) => getComputedStyle(element).backgroundColor)

  root.className = 'light'
  expect(colours()).toEqual(['rgb(255, 255, 255)', 'rgb(255, 0, 0)'])
  root.className = 'dark'
  const dark = colours()
  // The first colour is the paragraph's, which may have no channel at 255; the second is the
  // span's dark accent, hue 120, pure green.
  expect(dark).toEqual([expect.not.stringContaining('255'), 'rgb(0, 255, 0)'])
  root.className = ''
  root.dataset.theme = 'dark'
  expect(colours()).toEqual(dark)
})

/** Where each character of the element's text begins. */
const leftsIn = ({ firstChild: text }: Element) =>
  Array.from(text?.textContent ?? '', (_, index) => {
    const character = document.createRange()
    character.setStart(text as Text, index)
    character.setEnd(text as Text, index + 1)
    return character.getBoundingClientRect().left
  })

test('code keeps its order on a right-to-left page', async () => {
  const { container } = await render(
    <div dir="rtl">
      <pre>{'{ "order": 1042 },'}</pre>
      <p>
        שלום <code>(a)/b/</code>
      </p>
    </div>,
  )
  for (const code of container.querySelectorAll('pre, code')) {
    const lefts = leftsIn(code)
    // Sorting changes nothing if each character begins no further left than the one before it. A
    // bracket moved to the other end would break that.
    expect(lefts).toEqual(lefts.toSorted((a, b) => a - b))
  }
})

test('on a right-to-left page, a text of its own direction begins beside its icon and loses only its end', async () => {
  const { container } = await render(
    <div dir="rtl" className="w-40">
      <p dir="auto" className="truncate">
        7 invoices
      </p>
      <p dir="auto" className="truncate">
        Head of purchasing, Northwind
      </p>
    </div>,
  )
  const { left, right } = (container.firstElementChild as Element).getBoundingClientRect()
  const [short = [], long = []] = [...container.querySelectorAll('p')].map(leftsIn)
  // The first character is the leftmost, so the words run left to right, yet the last begins
  // within 20 pixels of the right edge, where the line starts on this page.
  expect([short[0] === Math.min(...short), Math.max(...short) > right - 20]).toEqual([true, true])
  expect(long[0]).toBeCloseTo(left)
})

test('the lines of an icon have the width of its class, else of its attribute', async () => {
  const { container } = await render(
    ['', 'text-primary stroke-1', 'stroke-current', 'stroke-[1.5]'].map((className) => (
      <svg key={className} aria-hidden strokeWidth="2" className={className}>
        <path />
      </svg>
    )),
  )
  const widths = [...container.querySelectorAll('path')].map((path) => getComputedStyle(path).strokeWidth)
  // The class stroke-current sets a colour and no width, so the attribute's 2 still holds there.
  expect(widths).toEqual(['2px', '1px', '2px', '1.5px'])
})
