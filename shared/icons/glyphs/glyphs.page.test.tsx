import { Minus } from 'lucide-react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { withGlyphAir } from '../air/with-glyph-air'
import { asSetGlyph } from '../icon-set/as-set-glyph'
import { CheckIcon15 } from '../icons-15'
import { createGlyph, PencilGlyph, XGlyph } from '.'

test('a glyph is hidden and carries its own class first, unless the caller names it', async () => {
  const { container } = await render(
    <>
      <PencilGlyph className="size-4" />
      <XGlyph size={20} aria-hidden={false} role="img" aria-label="Closed" />
      <CheckIcon15 width={24} />
    </>,
  )
  const glyphs = [...container.children].map((svg) =>
    ['class', 'aria-hidden', 'width'].map((name) => svg.getAttribute(name)),
  )
  expect(glyphs).toEqual([
    ['glyph-pencil size-4', 'true', null],
    ['glyph-x', 'false', '20'],
    [null, 'true', '24'],
  ])
  await expect.element(page.getByRole('img', { name: 'Closed' })).toBeVisible()
})

test('an own glyph has its air before the set is loaded; a variant sets its own, zero too', async () => {
  const Flush = withGlyphAir(XGlyph, { width: 24, style: { color: 'blue' } }, { air: [0, 3] })
  const { container } = await render(
    <>
      <XGlyph />
      <Flush width={30} style={{ color: 'red' }} />
    </>,
  )
  const [own, variant] = [...container.children].map((svg) => {
    const style = getComputedStyle(svg)
    const [left, right] = ['l', 'r'].map((side) => style.getPropertyValue(`--orvek-glyph-air-${side}`))
    return { left, right, color: style.color, width: style.width }
  })
  expect(own).toMatchObject({ left: '5', right: '5' })
  expect(variant).toEqual({ left: '0', right: '3', color: 'rgb(255, 0, 0)', width: '30px' })
})

test('on an enlarged page the lines of icons are as thin as drawn', async () => {
  const [OwnLine, SetLine] = [createGlyph('line', [['path', { d: 'M5 12h14' }]]), asSetGlyph(Minus)]
  const { container } = await render(
    <div style={{ zoom: 2 }}>
      <OwnLine />
      <OwnLine strokeWidth={1.5} />
      <SetLine />
    </div>,
  )
  const halfWidths = [...container.querySelectorAll('path')].map((line) =>
    [0.5, 0.7, 0.9, 1.1, 1.3, 1.5, 1.7, 1.9].findLast((away) => line.isPointInStroke(new DOMPoint(12, 12 + away))),
  )
  expect(halfWidths).toEqual([0.9, 0.7, 0.9])
})
