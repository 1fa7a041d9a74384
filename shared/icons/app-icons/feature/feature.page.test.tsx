/*
 * Checks the feature marks in a browser, from the decoded drawings to the computed styles and
 * boxes of what is drawn. Drawings are held against APP_ICONS and TILE_FITS, so the encoded rows
 * can't drift from those tables. Marks mostly go through `drawn`, whose fixed wrapper turns
 * relative sizes into known pixels. Tiles are checked as components and as HTML text.
 */
import type { ReactElement } from 'react'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { featureGlyph } from '../../feature-glyph'
import { APP_ICONS } from '..'
import { TILE_FITS } from '../tile-fits.generated'
import * as featureModule from '.'
import { featureDrawing, featureLineDrawing } from './areas'

const { FeatureIcon, FeatureLine, FeatureTile, featureIconPx, featureTileHtml, isAdminIconKey, lineIconSize } =
  featureModule

/**
 * The wrapper makes 1em 10 pixels and 100% 100 pixels, so a width of 10 in the tests below means
 * the mark fell back to 1em.
 */
async function drawn(mark: ReactElement): Promise<HTMLElement> {
  const { container } = await render(<div style={{ fontSize: 10, width: 100 }}>{mark}</div>)
  return container.querySelector('div > div > *') as HTMLElement
}

const sideOf = (element: Element) => element.getBoundingClientRect().width
/**
 * The root may be the svg itself or an element around it; without an aria-label the result is
 * null.
 */
const nameOf = (element: Element) => (element.querySelector('svg') ?? element).getAttribute('aria-label')

test('stored page code finds exactly these names', () => {
  // Types leave no key at run time, so only adding, renaming or dropping a value export breaks
  // this.
  expect(Object.keys(featureModule).sort().join(' ')).toBe(
    'ADMIN_DRAWINGS ADMIN_TILE_COLOR FEATURE_ICON_SIZES FeatureIcon FeatureLine FeatureTile adminDrawing featureIconPx featureLabel featureTileHtml isAdminIconKey lineIconSize',
  )
})

test('every area decodes to the drawing and the fits of its app icon', () => {
  for (const { id, glyph } of APP_ICONS) {
    const { line, ...shared } = glyph
    const [tile, tileSmall] = TILE_FITS[id] ?? []
    // Flags left out of a glyph must come back as false, while `toEqual` treats an undefined fit
    // like an absent one.
    expect(featureDrawing(id)).toEqual({ ring: false, darkInk: false, ...shared, tile, tileSmall })
    expect(featureLineDrawing(id)).toMatchObject(line ? { glyph: { line } } : { placing: expect.any(Array) })
  }
})

test('sizes', () => {
  const sizes = ['md', 18, 28, 10, 47, 60.4, 0, -1, Number.NaN, '2rem', 'toString', undefined]
  // A tie goes to the larger size: 18 is 2 away from both 16 and 20 and becomes 20. Above 48 a
  // number is only rounded, so 60.4 gives 60. 'toString' makes sure that inherited properties are
  // not taken for size names.
  expect(sizes.map(featureIconPx)).toEqual([24, 20, 32, 16, 48, 60, ...Array(6).fill(undefined)])
  expect(sizes.map(lineIconSize)).toEqual([24, 18, 28, 10, 47, 60.4, 16, 16, 16, '2rem', 'toString', 16])
  expect(['chat', 'models', 'Chat', 'toString'].filter(isAdminIconKey)).toEqual(['chat', 'models'])
})

test('a tile of a pixel size keeps its box; any other gives way to the caller', async () => {
  const style = { width: 70, minWidth: 70, margin: 9, opacity: 0.5 }
  const fixed = await drawn(<FeatureTile id="chat" size="lg" style={style} />)
  const { margin, opacity } = getComputedStyle(fixed)
  // The sheet's `!important` beats the inline margin of 9, and the named size beats both widths of
  // 70, while opacity passes through.
  expect({ side: sideOf(fixed), margin, opacity }).toEqual({ side: 32, margin: '0px', opacity: '0.5' })
  expect(sideOf(await drawn(<FeatureTile id="chat" size="100%" style={style} />))).toBe(70)
  expect(sideOf(await drawn(<FeatureTile id="chat" />))).toBe(10)
  expect(getComputedStyle(fixed).backgroundImage).toContain('linear-gradient')
  // Three tiles have been rendered by now, yet they share one style element.
  expect(document.querySelectorAll('style[data-href="qd-feature-icon"]')).toHaveLength(1)
})

test('a small tile has the small drawing with thicker lines, a larger one the bold drawing', async () => {
  const lineOf = async (mark: ReactElement) => {
    const path = (await drawn(mark)).querySelector('path')
    return [path?.getAttribute('d'), Number(path?.getAttribute('stroke-width'))]
  }
  const voice = featureDrawing('voice')
  // Index 3 of a fit is the stroke width. At 16 pixels it is multiplied by 1.3, at 24 it is used
  // as it is.
  const boosted = expect.closeTo((voice?.tileSmall?.[3] ?? 0) * 1.3, 1)
  expect(await lineOf(<FeatureTile id="voice" size="xs" />)).toEqual([voice?.small?.s, boosted])
  expect(await lineOf(<FeatureTile id="voice" size="md" />)).toEqual([voice?.s, voice?.tile?.[3]])
  expect(await lineOf(<FeatureTile id="analytics" size="md" />)).toEqual([featureDrawing('analytics')?.bold?.s, 0.8])
})

// The admin look wins over the field variant. 'models' is drawn only with that look; without it
// the missing mark appears, and keeps its name even when decorative.
test.each<[featureModule.FeatureIconProps, classes: string, name: string | null]>([
  [{ id: 'chat', className: 'own' }, 'qd-fi own', 'Chat'],
  [{ id: 'chat', variant: 'field', label: '"><b>' }, 'qd-fi qd-fi-field', '"><b>'],
  [{ id: 'chat', decorative: true }, 'qd-fi', null],
  [{ id: 'models', look: 'admin', variant: 'field' }, 'qd-fi qd-fi-admin', 'Models'],
  [{ id: 'models', decorative: true }, 'qd-fi qd-fi-missing', 'Missing icon: models'],
  [{ id: 'agents', look: 'line', label: 'Agent', className: 'own' }, 'own', 'Agent'],
  [{ id: 'nope', look: 'line' }, '', 'Missing icon: nope'],
  [{ id: 'chat', variant: 'flat' }, '', 'Chat'],
  [{ id: 'nope', variant: 'flatInk' }, '', 'Missing icon: nope'],
])('%j', async (props, classes, name) => {
  const mark = await drawn(<FeatureIcon {...props} />)
  expect({ classes: mark.classList.value, name: nameOf(mark) }).toEqual({ classes, name })
})

test('every line icon stays inside its box', async () => {
  const { container } = await render(
    APP_ICONS.map(({ id }) => <FeatureLine key={id} id={id} label={id} strokeWidth={-1} />),
  )
  const outside = [...container.querySelectorAll('svg')].filter((svg) => {
    const { x, y, width, height } = svg.getBBox()
    // `getBBox` leaves out the stroke, so half the width of 2 is allowed for here: 0.95 - 1 and
    // 23.05 + 1 keep the ink within 0 to 24, give or take 0.05. The -1 passed in must have been
    // replaced by 2.
    return Math.min(x, y) < 0.95 || Math.max(x + width, y + height) > 23.05 || svg.getAttribute('stroke-width') !== '2'
  })
  expect(outside.map(nameOf)).toEqual([])
})

test('a tile as HTML paints itself where no style sheet reaches', async () => {
  const html = featureTileHtml({ id: 'decisions', size: '3em"><b' })
  expect(html).toMatch(
    /^<span class="qd-fi" style="--fi-c:#4846D3;--fi-g:[^"]*;--fi-n:#514FD5;[^"]*;height:3em&quot;>&lt;b"><svg/,
  )

  // Page style sheets don't reach into a shadow root, so the size and the hole's colour must come
  // from the markup itself.
  const shadow = (await drawn(<div />)).attachShadow({ mode: 'open' })
  shadow.innerHTML = featureTileHtml({ id: 'drive', size: 40 })
  const [body, hole] = [...shadow.querySelectorAll('path')].map((path) => getComputedStyle(path).fill)
  expect(shadow.querySelector('svg')?.getBoundingClientRect().width).toBe(40)
  expect(hole).not.toBe(body)
})

test.each([{ id: 'drive', field: true }, { id: 'models', admin: true }, { id: 'nope' }])(
  'beside the style sheet, the HTML of %j looks as the component does',
  async (options) => {
    const lookOf = (tile: Element) => {
      const { color, background } = getComputedStyle(tile)
      return [color, background, getComputedStyle(tile).getPropertyValue('--fi-k')]
    }
    const tile = await drawn(<FeatureTile {...options} />)
    const holder = await drawn(<div />)
    holder.innerHTML = featureTileHtml(options)
    // Comparing arrays also proves that the HTML has exactly one root element.
    expect([...holder.children].map(lookOf)).toEqual([lookOf(tile)])
  },
)

test.each([
  [{ size: '24px' }, 24],
  [{ width: 20 }, 20],
  [{ size: 0, width: 20 }, 10],
  [{ size: 'wide', className: 'max-w-full' }, 10],
  [{ className: 'sm:size-5' }, 20],
  [{ style: { width: 30, height: 30 } }, 30],
])('a feature glyph with %j is %d px wide', async (props, side) => {
  const Glyph = featureGlyph('chat')
  const svg = (await drawn(<Glyph {...props} />)).querySelector('svg[aria-hidden]')
  expect(svg && sideOf(svg)).toBe(side)
  // A new component type on each call would make React remount the glyph.
  expect(featureGlyph('chat')).toBe(Glyph)
})
