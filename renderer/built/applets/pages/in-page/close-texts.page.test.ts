import { expect, test } from 'vitest'
import { inertTexts } from '../bridge/inert-texts'
import { closeTexts } from './close-texts'

const JOINERS = '\u2060\u2060'
const close = closeTexts(document, JOINERS)

/** How pages write rows, each with what a press on it does. */
const WAYS: readonly ((text: string) => string)[] = [
  (text) => `<li data-row><span>${text}</span></li>`,
  (text) => `<div data-row>${text}</div>`,
  (text) => `<button data-row>${text}</button>`,
  (text) => `<tr><td data-row>${text}</td></tr>`,
]
const pageOf = (write: (text: string) => string, texts: readonly string[]) => {
  const rows = texts.map(write).join('')
  return new DOMParser().parseFromString(write('').startsWith('<tr') ? `<table>${rows}</table>` : rows, 'text/html')
}
/** What the last of these rows stands in. */
const around = (texts: readonly string[]) =>
  WAYS.flatMap((write) => {
    const last = [...pageOf(write, texts).querySelectorAll('[data-row]')].at(-1)
    return last?.parentElement?.closest('[data-row], a') ?? []
  })

test.for([
  'Eve<table>',
  'Eve<marquee>',
  'Eve<ul>',
  'Eve<div>',
  'Eve<div>a<div>b</div>',
  'Eve<a href="https://eve.example">',
  'Eve<math><mi><b></mi></math><svg><foreignObject><b></foreignObject></svg>',
  'Eve<!----><ul title="',
])('a row ends where its page ends it, whatever its text leaves open: %s', (text) => {
  expect(around([text, '">', 'Bob'])).not.toEqual([])
  const told = close([{ name: text }])
  expect(around([String(told[0]?.name), '">', 'Bob'])).toEqual([])
  expect(told[0]?.name.replaceAll(JOINERS, '')).toBe(text)
})

test('nor does a first name say where the last one lies', () => {
  const names = ['<b', 'style=position:fixed>Eve']
  const placed = (texts: readonly string[]) => pageOf(() => texts.join(' '), ['']).querySelector('[style]')
  expect(placed(names)).not.toBeNull()
  expect(placed(close(names))).toBeNull()
})

test.for(['<b x-init?="pay()">Eve</b>', '<b style=position:fixed>Eve</b><i>', '<b/data-pay="7">Eve</b>'])(
  'nor does a tag act that looks like something else: %s',
  (text) => {
    const attributesOf = (told: string) =>
      pageOf(() => told, [''])
        .querySelector('b')
        ?.getAttributeNames() ?? []
    expect([text, close(text)].map((told) => attributesOf(told).length)).toEqual([1, 0])
  },
)

test('what a text closes itself, what acts no more, and the places in the draft of a mail, stay what they are', () => {
  const told = {
    draft: 'Dear <first-name> <name>,<br>see <a href="https://tea.example">this</a> <ul><li>Tea<li>Milk</ul>',
    list: inertTexts(
      '<ul><li data-list="bullet" class="a" onclick="b()" :c="d" style="position: relative">Tea</li></ul>',
    ),
    copied: '<i data-v-7ba5 onhand="5">One</i><p>Two<p>Three',
    sizes: [7, '1 < 2'],
  }
  expect(close(structuredClone(told))).toEqual(told)
})
