import { JOINERS } from '@quendal/kit/unseen-text'
import { expect, onTestFinished, test } from 'vitest'
import { inert, phrases } from '../testing/inert'
import { keepWordsInPlace } from './words-over-others'

keepWordsInPlace(document, JOINERS, phrases)

/** What hears a press on the first button of this list, or else below all of its rows. */
function heardIn(rows: readonly string[], style: string): unknown {
  const list = document.createElement('ul')
  list.innerHTML = rows.map((row) => `<li style="${style}">${row}</li>`).join('')
  document.body.append(list)
  onTestFinished(() => list.remove())
  const { x = 0, bottom = innerHeight } = list.querySelector('button')?.getBoundingClientRect() ?? {}
  const place = { clientX: x + 5, clientY: bottom - 3 }
  let heard: unknown
  list.onclick = ({ target }) => {
    heard = (target as Element).localName
  }
  const press = new MouseEvent('click', { ...place, detail: 1, bubbles: true, cancelable: true })
  document.elementFromPoint(place.clientX, place.clientY)?.dispatchEvent(press)
  return heard
}
const ROW = '<button>Pay</button> Ann'
const HIGH = 'height: 40px; line-height: 40px; display: flex; align-items: center'

test.for([
  ['large', '<b style="font-size: 3000px; color: transparent">.</b>'],
  ['high', '<img width="900" height="3000" src="data:,">'],
  ['high, in a note', '<img class="ql-image" width="900" height="3000" src="data:,">'],
  ['high, as a button', '<img role="button" width="900" height="3000" src="data:,">'],
  ['high, above more', '<details><summary><img width="900" height="3000" src="data:,"></summary></details>'],
])('a word or picture that is too %s for its row takes no press on another one', ([, word]) => {
  expect(heardIn([ROW, `<span>${word}</span>`], HIGH)).toBeUndefined()
})

test.for<[string, string, string]>([
  ['on another one', ROW, 'Urgent fixed inset-0'],
  ['beside all', 'Ann', 'Urgent fixed inset-0'],
  ['on another one, in the longest way,', ROW, `Late fixed inset-0 ${'x'.repeat(999)}`],
  ['on another one, beside a tag,', ROW, 'Old fixed inset-0 <b id=pay>'],
])('nor does a word take one %s by the names that its row gives it', ([, first, tag]) => {
  const looks = '<style>.fixed { position: fixed } .inset-0 { inset: 0 }</style>'
  expect(heardIn([first, `${looks}<i class="tag ${inert(tag)}"></i>`], HIGH)).toBeUndefined()
})

test('nor by a style that one name of its row begins in a title, and the next one ends', () => {
  const names = inert(['Eve" width="900" height="3000" style', '=position:fixed;inset:0'])
  expect(heardIn([`<img src="data:," alt="${names.join(' ')}">`, ROW], HIGH)).toBeUndefined()
})

test.for([
  ['alone', [ROW, 'Bob'], 'button'],
  [
    'over the next row',
    ['</li><li>Ann <button style="float: right; height: 60px">Pay</button></li><li>Bob</li><li>Eve'],
    'button',
  ],
  [
    'below the menu of another row',
    [ROW, '<i style="position: relative"><u style="position: absolute; inset: -99px">'],
    'u',
  ],
  [
    'below a plain choice in a menu, where another row says “5 m”,',
    [
      ROW,
      `<i style="position: relative">Menu<u class="mt-5 mb-2" style="position: absolute; inset: -99px"><s style="display: block; height: 100%">`,
    ],
    's',
  ],
  [
    'below a link that takes all of its card',
    [
      '<style>a::after { content: ""; position: absolute; inset: 0 }</style><p style="position: relative"><button>Pay</button> <a href="#">Tea</a></p>',
    ],
    'a',
  ],
] as const)('what stands %s is pressed as the page shows it', ([, rows, heard]) => {
  inert('5 m')
  expect(heardIn(rows, HIGH)).toBe(heard)
})
