/*
 * Double-clicks small lists in the browser and counts the clicks that get past `pressOnce`. That
 * listens on the window while the event is still on its way down, so a press it drops never
 * reaches the counting listener on the list. Between the halves a test may redraw or shorten the
 * list, which puts something else under the pointer.
 */
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { pressOnce } from './press-once'

pressOnce(document)

/** Presses twice, and answers how many of these presses the page hears. */
async function pressTwice(html: string, then?: (list: Element, presses: number) => void): Promise<number> {
  const list = document.body.appendChild(document.createElement('ul'))
  onTestFinished(() => list.remove())
  list.innerHTML = html
  // Else these could be the third and fourth press at the place of the test before.
  await userEvent.click(list)
  let presses = 0
  list.addEventListener('click', ({ target }) => {
    // The words of a box hand their press on to it.
    if (target instanceof HTMLLabelElement) return
    presses++
    // Runs within the first click, so the list has already changed when the second one comes.
    then?.(list, presses)
  })
  await userEvent.dblClick(page.getByText('Press').first())
  return presses
}

const rowsOf = (names: readonly string[], button = 'Press') =>
  names.map((name) => `<li>${name} <button>${button}</button></li>`).join('')

const ORDERS = ['Order 117', 'Order 118', 'Order 119']

// The last number is how many presses are heard. Closing Order 117 brings up the row of Order 118,
// whose text stood elsewhere at the first press, so the second is dropped. "Tea: 1" stood nowhere
// before, so that press is heard. "Yes" differs from "Press" in its words and is dropped.
test.for<[string, (presses: number) => string, number]>([
  ['closes one row', (presses) => rowsOf(ORDERS.slice(presses)), 1],
  [
    'closes one row that is pressed itself',
    (presses) => `<li><b>Press</b> ${ORDERS.slice(presses).join('<li><b>Press</b> ')}`,
    1,
  ],
  ['answers no question in the place of its button', (presses) => rowsOf(['Order 117'], presses ? 'Yes' : 'Press'), 1],
  ['counts twice', (presses) => rowsOf([`Tea: ${presses}`, 'Rye: 0']), 2],
  ['takes back the last two', (presses) => `<button>Press</button> ${ORDERS.slice(presses).join()}`, 2],
])('in a page that is drawn anew at each press, a double press %s', async ([, draw, heard]) => {
  const drawAnew = (list: Element, presses: number) => {
    list.innerHTML = draw(presses)
  }
  expect(await pressTwice(draw(0), drawAnew)).toBe(heard)
})

test('a double press closes one row of a list that keeps the others', async () => {
  // Here the rows stay the same elements, but the second press meets another button, in a row that
  // stood elsewhere.
  expect(await pressTwice(rowsOf(ORDERS), (list) => list.firstElementChild?.remove())).toBe(1)
})

test('a double press on the words of a box ticks it and takes that back', async () => {
  // Each half is counted once, by the click that the label passes on to its box.
  expect(await pressTwice('<input id="box" type="checkbox"> <label for="box">Press</label>')).toBe(2)
})
