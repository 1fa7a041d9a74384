import { wordsBefore } from '@quendal/kit/words-before'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ignoreSecondHalves } from './second-halves'

ignoreSecondHalves(document, wordsBefore)

/** A page that is drawn anew at each press, as many are that are written by hand. Answers the names that were pressed. */
async function pressTwice(rowsAfter: (pressed: readonly string[]) => readonly string[]): Promise<readonly string[]> {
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
        draw()
      }
    }
  }
  draw()
  await userEvent.dblClick(page.getByRole('button', { name: 'Press' }).first())
  return pressed
}

const ORDERS = ['Order 117', 'Order 118', 'Order 119']

test.for<[string, Parameters<typeof pressTwice>[0], readonly string[]]>([
  ['does one row that is then gone', (pressed) => ORDERS.slice(pressed.length), ['Order 117']],
  ['counts twice', ({ length }) => [`Tea: ${length}`, 'Rye: 0'], ['Tea: 0', 'Tea: 1']],
])('a double press %s', async ([, rowsAfter, pressed]) => {
  expect(await pressTwice(rowsAfter)).toEqual(pressed)
})
