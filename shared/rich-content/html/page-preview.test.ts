import { settings } from '@quendal/settings'
import { expect, test } from 'vitest'
import { kindValueOfHtmlBody } from './html-artifact'
import { safeWebViewUrl } from './iframe-artifact'
import { analyzeHtmlPreview, downloadNameOf, pageTitleOf } from './page-preview'
import { pageSandboxFor, webPageAddress } from './page-sandbox'

const PAGE = '<!DOCTYPE html><html><head></head><body></body></html>'
const player = (size = '') => `<iframe src="https://WWW.YouTube.com/embed/a" ${size}></iframe>`

test.for([
  [PAGE, 'document'],
  ['<div>Soup</div>', 'nothing'],
  [player(), 'embed'],
  ['<video src="a.mp4"></video>', 'embed'],
  ['<iframe src="https://elsewhere.example"></iframe>', 'nothing'],
  [player() + player(), 'nothing'],
  [`${player()}<video src="a.mp4"></video>`, 'nothing'],
  ['<video></video><video></video>', 'nothing'],
] as const)('%s shows as %s', ([html, shown]) => {
  const { previewable, isDocument, isMediaEmbed } = analyzeHtmlPreview(html)
  expect([previewable, isDocument, isMediaEmbed]).toEqual([
    shown !== 'nothing',
    shown === 'document',
    shown === 'embed',
  ])
})

test.for([
  ['width=560 height="315"', { width: 560, height: 315, aspectRatio: 560 / 315 }],
  ['width="100%" height=0', { width: 100, height: 0, aspectRatio: undefined }],
] as const)('a player with %s has its size', ([size, embed]) => {
  expect(analyzeHtmlPreview(player(size)).embed).toEqual(embed)
})

test('a piece of a page counts when any markup does', () => {
  const { previewable, html } = analyzeHtmlPreview('<b>Soup</b>', { anyMarkup: true })
  expect([previewable, html.startsWith('<!DOCTYPE html>')]).toEqual([true, true])
})

test.for([
  [
    '<H1 class="a">Soup &amp;\n <b>Stew</b><!-- <b>no</b> --><script>"no"</script> &#39;26 &#x41;&copy;</h1>',
    "Soup & Stew '26 A&copy;",
  ],
  ['<h1> </h1><h2>Menu</h2>', 'Menu'],
  ['<script>"<h1>No</h1>"</script><p>', ''],
  ['Soup', ''],
  [null, ''],
] as const)('%s calls itself %s', ([html, title]) => {
  expect(pageTitleOf(html)).toBe(title)
})

test.for([
  ['Café Menu  2024', 'caf-menu-2024.html'],
  ['スープ', 'page.html'],
  ['../a_b', 'a_b.html'],
] as const)('%s downloads as %s', ([title, name]) => {
  expect(downloadNameOf(title)).toBe(name)
})

const FLAGS = 'allow-scripts allow-same-origin'
test.for([
  ['https://elsewhere.example/a', 'https://app.example', FLAGS],
  ['//elsewhere.example/a', 'https://app.example', FLAGS],
  ['https://app.example/a', 'https://app.example', 'allow-scripts'],
  ['https://elsewhere.example/a', 'orvek-own://files', 'allow-scripts'],
  ['https://elsewhere.example/a', 'null', 'allow-scripts'],
  ['/a', 'https://app.example', 'allow-scripts'],
  [undefined, 'https://app.example', 'allow-scripts'],
] as const)('%s in %s may %s', ([address, own, flags]) => {
  expect(pageSandboxFor(address, FLAGS, own)).toBe(flags)
})

test.for([
  ['/p/menu', `${settings.web}/p/menu`],
  ['?a=1', `${settings.web}/?a=1`],
  ['http://elsewhere.example/a', 'https://elsewhere.example/a'],
  ['//elsewhere.example', 'https://elsewhere.example/'],
  ['javascript:run()', undefined],
  ['data:text/html,a', undefined],
] as const)('%s is framed as %s', ([address, framed]) => {
  expect(webPageAddress(address)).toBe(framed)
})

test.for([
  [' https://a.example/b ', 'https://a.example/b'],
  ['../b', '../b'],
  ['#b', '#b'],
  ['https://a.example/<b>', null],
  ['javascript:run()', null],
  ['a.example', null],
  ['', null],
] as const)('%j is the address %s', ([value, address]) => {
  expect(safeWebViewUrl(value)).toBe(address)
})

test.for([
  [' {"__kind":"note","a":1}', { __kind: 'note', a: 1 }],
  ['[{"__kind":"note"}]', null],
  ['{"__kind":1}', null],
  ['{"__kind":"note"', null],
] as const)('%s is the value %j', ([text, value]) => {
  expect(kindValueOfHtmlBody(text)).toEqual(value)
})
