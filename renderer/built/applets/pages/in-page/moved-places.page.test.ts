import { expect, onTestFinished, test, vi } from 'vitest'
import { holdMovedPlaces } from './moved-places'

type Rows = readonly string[]

const item = (row: string, button: string) => `<li style="height: 40px">${button} ${row}</li>`

/** A page that draws everything anew, as many do that are written by hand. */
function showRows(rows: Rows, rowOf = (row: string) => item(row, '<button>Refund</button>')) {
  const list = document.body.appendChild(document.createElement('ul'))
  list.style.cssText = 'position: fixed; inset: 0; margin: 0; padding: 0; font: 16px/20px sans-serif'
  const beforeNews = holdMovedPlaces(document)
  onTestFinished(() => {
    list.remove()
    // Nothing of this test is held in the next.
    document.body.dispatchEvent(new WheelEvent('wheel', { bubbles: true }))
  })
  const pressed: string[] = []
  function draw(shown: Rows): void {
    list.innerHTML = shown.map(rowOf).join('')
    for (const [index, button] of list.querySelectorAll<HTMLElement>('button, input').entries()) {
      button.onclick = () => pressed.push(shown[index] ?? '')
    }
  }
  draw(rows)
  function press(): void {
    const [clientX, clientY] = [10, 50]
    const init = { bubbles: true, cancelable: true, detail: 1, clientX, clientY }
    for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click']) {
      document.elementFromPoint(clientX, clientY)?.dispatchEvent(new PointerEvent(type, init))
    }
  }
  return { pressed, draw, press, beforeNews }
}

/** Ticked where the row says so. */
const checkbox = (row: string) =>
  item(
    row.replace('✓', ''),
    `<input type="checkbox" ${row.endsWith('✓') ? 'checked' : ''} style="margin: 0; width: 20px; height: 20px">`,
  )
const withId = (row: string) => item(row, `<button data-id="${row.toLowerCase()}">Refund</button>`)
const inGrid = (row: string) =>
  `<b style="float: right">${row}</b><button style="display: block; height: 40px">Refund</button>`

test.for<[string, Rows, Rows, Rows, Parameters<typeof showRows>[1]?]>([
  ['moved below another', ['Ada', 'Ben'], ['Cleo', 'Ada', 'Ben'], []],
  ['moved up', ['Ada', 'Ben', 'Cleo'], ['Ben', 'Cleo'], []],
  ['moved away, and told apart by numbers', ['Order 2', 'Order 1'], ['Order 3', 'Order 2'], []],
  ['moved, and tell the time', ['Ada, 1 min', 'Ben, 3 min'], ['Cleo, 0 min', 'Ada, 2 min', 'Ben, 4 min'], []],
  ['moved with their checkboxes', ['Ada', 'Ben'], ['Cleo', 'Ada', 'Ben'], [], checkbox],
  ['been ticked by a colleague', ['Ada', 'Ben'], ['Ada', 'Ben✓'], [], checkbox],
  ['stayed, while a colleague ticked another', ['Ada', 'Ben'], ['Ada✓', 'Ben'], ['Ben'], checkbox],
  ['moved below another in a grid', ['Ada', 'Ben'], ['Cleo', 'Ada', 'Ben'], [], inGrid],
  ['given way to others', ['Ada', 'Ben'], ['Ada', 'Cleo'], [], withId],
  ['stayed, and count', ['Tea: 1', 'Rye: 1'], ['Tea: 1', 'Rye: 2'], ['Rye: 2']],
  ['stayed, and say how it goes', ['a.txt', 'Reading b.txt'], ['a.txt', 'Saving b.txt'], ['Saving b.txt']],
  ['stayed above a new one', ['Ada', 'Ben'], ['Ada', 'Ben', 'Cleo'], ['Ben']],
])('a press as rows have just %s', ([, before, after, taken, rowOf]) => {
  const { pressed, draw, press, beforeNews } = showRows(before, rowOf)
  beforeNews()
  draw(after)
  press()
  expect(pressed).toEqual(taken)
})

test.for([
  ['rows', (row: string) => `<li style="height: 40px">${row}</li>`],
  ['cards', (row: string) => `<div data-id="${row}" style="height: 40px">${row}</div>`],
] as const)(
  'of %s that are pressed themselves, none takes a press as it comes in the place of another',
  ([, rowOf]) => {
    const { draw, press, beforeNews } = showRows(['Ada', 'Ben'], rowOf)
    const taken: unknown[] = []
    const hear = ({ target }: Event) => taken.push((target as Element).textContent)
    document.querySelector('ul')?.addEventListener('click', hear)
    beforeNews()
    draw(['Cleo', 'Ada', 'Ben'])
    press()
    expect(taken).toEqual([])
  },
)

test('whoever does one row after the other loses no press to what comes of the last one', () => {
  const { pressed, draw, press, beforeNews } = showRows(['Ada', 'Ben', 'Cleo', 'Dan'])
  for (const left of [['Ada', 'Cleo', 'Dan'], ['Ada', 'Dan'], ['Ada']]) {
    press()
    beforeNews()
    draw(left)
  }
  expect(pressed).toEqual(['Ben', 'Cleo', 'Dan'])
})

test('a press in a full roster does not compare each of its buttons with all others', () => {
  const days = Array.from({ length: 400 }, (_, day) => `${day}`)
  const { pressed, press, beforeNews } = showRows(
    days,
    () => '<button style="width: 20px; height: 20px; padding: 0">+</button>',
  )
  const compared = vi.spyOn(Node.prototype, 'contains')
  onTestFinished(() => compared.mockRestore())
  beforeNews()
  press()
  expect(pressed).toHaveLength(1)
  expect(compared.mock.calls.length).toBeLessThan(days.length)
})
