/*
 * Measures what the listeners for presses and keys cost on large pages, as a share of the time
 * between two animation frames. The listeners are installed first, then made-up events are sent to
 * the last row of a long list and the last field of a long form.
 */
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import './held-keys'
import './outdated-presses'
import { watchPageUse } from './page-use'
import { pressOnce } from './press-once'

function draw(part: string, count: number): HTMLElement {
  const box = document.body.appendChild(document.createElement('div'))
  box.innerHTML = part.repeat(count)
  return box
}

function press(button: Element): void {
  // `pressOnce` reads the text of the whole body only at a click whose `detail` is 1, so without
  // it the costly part would go unmeasured.
  const init = { bubbles: true, cancelable: true, detail: 1 }
  for (const type of ['pointerdown', 'pointerup']) button.dispatchEvent(new PointerEvent(type, init))
  for (const type of ['mousedown', 'mouseup', 'click']) button.dispatchEvent(new MouseEvent(type, init))
}

function type(field: HTMLInputElement): void {
  field.focus()
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true, cancelable: true }))
  // A keydown sent by a script types nothing, so the letter is put in separately, into the field
  // focused above.
  document.execCommand('insertText', false, 'a')
}

benchmark('Presses and keys, against the time from one picture to the next', async (row) => {
  watchPageUse()
  pressOnce(document)
  const picture = await timeOf(() => new Promise(requestAnimationFrame), 30)

  const list = draw('<p>An order <button>Close</button></p>', 5000)
  const button = list.querySelector('p:last-child button') as Element
  row('a press in a list of 5,000 rows', ratio(await timeOf(() => press(button)), picture), 'at most 1×')
  // Gone before the form is drawn, or its 5,000 rows would weigh on the second measurement.
  list.remove()

  const form = draw('<label>A question <input value="An answer"></label>', 1000)
  const field = form.querySelector('label:last-child input') as HTMLInputElement
  row('a letter in a form of 1,000 fields', ratio(await timeOf(() => type(field)), picture), 'at most 1×')
  form.remove()
})
