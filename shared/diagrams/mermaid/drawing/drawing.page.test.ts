import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { rasterizeSvgToPng, standaloneSvg } from '../files'
import { cleanDrawing } from './clean'
import { redrawByHand } from './hand-drawn'
import { withOwnIds } from './own-ids'

beforeEach(() => freshHost())

const inSvg = (inner: string) => `<svg id="mmd-1" viewBox="0 0 10 10">${inner}</svg>`

const elementOf = (markup: string) => {
  const holder = document.createElement('div')
  holder.innerHTML = markup
  return holder.querySelector('svg') as SVGSVGElement
}

test.each([
  ['<image href="https://elsewhere.example/a.png" width="4"/>', '<image width="4"></image>'],
  ['<image xlink:href="//elsewhere.example/a.png"/>', '<image></image>'],
  ['<image href="data:image/png;base64,AA"/>', '<image href="data:image/png;base64,AA"></image>'],
  ['<use href="https://elsewhere.example/a.svg#a"/><path d="M0 0" onclick="a()"/>', '<path d="M0 0"></path>'],
  ['<script>a()</script><foreignObject><p>b</p></foreignObject><text>c</text>', '<text>c</text>'],
  ['<a href="javascript:a()"><text>a</text></a>', '<a><text>a</text></a>'],
  ['<a href="/notes" target="_top"><text>a</text></a>', '<a href="/notes"><text>a</text></a>'],
  ['<rect fill="url(#a)" style="fill: url(https://elsewhere.example)"/>', '<rect fill="url(#a)"></rect>'],
  [
    String.raw`<rect fill="\75rl(https://elsewhere.example)" filter="drop-shadow(1px 1px 0 red)"/>`,
    '<rect filter="drop-shadow(1px 1px 0 red)"></rect>',
  ],
  [
    '<style>@import "https://elsewhere.example"; text { fill: url(https://elsewhere.example/a) }</style>',
    '<style></style>',
  ],
])('%s is cleaned', (dirty, clean) => {
  expect(elementOf(cleanDrawing(inSvg(dirty))).innerHTML).toBe(clean)
})

test('the styles of a drawing reach nothing else, and know its ids', () => {
  const style = elementOf(cleanDrawing(inSvg('<style>body, #a { fill: url(#b) } text { fill: red }</style>')))
  expect(style.textContent.replace(/\s+/g, ' ').trim()).toBe(
    '#mmd-1, #mmd-1 #a { fill:url(#b); } #mmd-1 text { fill:red; }',
  )
})

test('a picture from a place of our own stays', () => {
  registerKindHost({ ownOrigins: ['https://files.northwind.example'] })
  const image = '<image href="https://files.northwind.example/a.png"></image>'
  expect(cleanDrawing(inSvg(image))).toContain(image)
})

test('two drawings of one text have ids of their own, and so their own arrowheads', () => {
  const svg = elementOf(
    inSvg(
      '<marker id="head"></marker><path marker-end="url(#head)"></path><use href="#head"></use><a href="#other"></a>',
    ),
  )
  withOwnIds(svg, 'second')
  expect(svg.outerHTML).toBe(
    '<svg id="second-mmd-1" viewBox="0 0 10 10"><marker id="second-head"></marker><path marker-end="url(#second-head)"></path><use href="#second-head"></use><a href="#other"></a></svg>',
  )
})

test('a drawing by hand keeps its words and fills, and never wobbles', () => {
  const svg = inSvg('<rect x="1" y="1" width="8" height="4" fill="red" stroke="blue"/><text>a</text>')
  const redrawn = elementOf(redrawByHand(svg))
  expect(redrawn.querySelector('rect')?.outerHTML).toContain('fill="red" stroke="none"')
  expect(redrawn.querySelector('path')?.getAttribute('stroke')).toBe('blue')
  expect(redrawByHand(svg)).toBe(redrawByHand(svg))
})

const readXml = (text: string) => new DOMParser().parseFromString(text, 'image/svg+xml').documentElement

test('a saved drawing is whole by itself: well-formed, in its natural size, with its font', () => {
  const shown = elementOf(inSvg('<a xlink:href="#a"></a><text>a\u0001\u00a0b</text>'))
  shown.style.cssText = 'display: block; max-width: none; width: 800px; font-family: inherit'
  const saved = readXml(standaloneSvg(shown.outerHTML))
  expect(saved.nodeName).toBe('svg')
  expect(['width', 'height'].map((name) => saved.getAttribute(name))).toEqual(['10', '10'])
  expect(saved.getAttribute('font-family')).toMatch(/sans-serif/)
  expect(saved.textContent).toBe('a\u00a0b')
  expect(standaloneSvg('no drawing')).toBe('no drawing')
})

test('a picture has twice the natural size, and stays within what an engine can encode', async () => {
  const sizeOf = async (markup: string) => {
    const { width, height } = await createImageBitmap(await rasterizeSvgToPng(markup))
    return [width, height]
  }
  expect(await sizeOf('<svg viewBox="0 0 400 300"><text>a<br></text></svg>')).toEqual([800, 600])
  const [width = 0, height = 0] = await sizeOf('<svg viewBox="0 0 30000 4000"><text>a</text></svg>')
  expect(width).toBeLessThanOrEqual(16_384)
  expect(width * height).toBeLessThanOrEqual(50_000_000)
  expect(Math.round((width / height) * 10)).toBe(75)
})
