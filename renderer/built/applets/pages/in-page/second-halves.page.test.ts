import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { holdMovedPlaces } from './moved-places'

holdMovedPlaces(document)

type RowsAfter = (pressed: readonly string[]) => readonly string[]

/**
 * A page that is drawn anew at each press, as many are that are written by hand, or uses its buttons for the rows that are left.
 * Answers the names that were pressed.
 */
async function pressTwice(rowsAfter: RowsAfter, keepsButtons = false): Promise<readonly string[]> {
  const list = document.body.appendChild(document.createElement('ul'))
  onTestFinished(() => list.remove())
  const pressed: string[] = []
  function draw(): void {
    list.innerHTML = rowsAfter(pressed)
      .map((row) => `<li>${row} <button>Press</button></li>`)
      .join('')
    for (const button of list.querySelectorAll('button')) {
      button.onclick = () => {
        pressed.push(button.parentElement?.firstChild?.textContent?.trim() ?? '')
        if (keepsButtons) rename()
        else draw()
      }
    }
  }
  function rename(): void {
    const rows = rowsAfter(pressed)
    for (const [index, item] of [...list.children].entries()) {
      if (rows[index]) item.firstChild?.replaceWith(`${rows[index]} `)
      else item.remove()
    }
  }
  draw()
  // Else these could be the third and fourth press at the place of the test before.
  await userEvent.click(list)
  await userEvent.dblClick(page.getByRole('button', { name: 'Press' }).first())
  return pressed
}

const ORDERS = ['Order 117', 'Order 118', 'Order 119']

test.for<[string, RowsAfter, readonly string[], boolean?]>([
  ['does one row that is then gone', ({ length }) => ORDERS.slice(length), ['Order 117']],
  ['does one row whose button is then that of the next', ({ length }) => ORDERS.slice(length), ['Order 117'], true],
  ['leafs twice', ({ length }) => [['May', 'June', 'July'][length] ?? ''], ['May', 'June']],
  ['counts twice', ({ length }) => [`Tea: ${length}`, 'Rye: 0'], ['Tea: 0', 'Tea: 1']],
  ['counts twice beside another that is alike', ({ length }) => [`${length}`, '0'], ['0', '1']],
])('a double press %s', async ([, rowsAfter, pressed, keepsButtons]) => {
  expect(await pressTwice(rowsAfter, keepsButtons)).toEqual(pressed)
})
