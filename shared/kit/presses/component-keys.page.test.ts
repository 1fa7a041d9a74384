import { expect, onTestFinished, test } from 'vitest'
import './held-keys'

/** Sends the keys to what stands in a web component, and answers which of them still do what the engine does at them. */
function keysTakenBy(html: string, keys: readonly KeyboardEventInit[]): readonly (string | undefined)[] {
  const component = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => component.remove())
  component.attachShadow({ mode: 'open' }).innerHTML = html
  const element = component.shadowRoot?.firstElementChild as HTMLElement
  element.focus()
  const isTaken = (init: KeyboardEventInit) =>
    element.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true, cancelable: true, composed: true, ...init }))
  return keys.filter(isTaken).map(({ key }) => key)
}

const HELD = [{ key: 'Enter' }, { key: 'Enter', repeat: true }]

test.for([
  ['a field of several lines', 'are held', '<textarea></textarea>', HELD, 'EnterEnter'],
  ['a button', 'are held', '<button>Pay</button>', HELD, 'Enter'],
] as const)('%s within a web component takes the keys that %s as any other does', ([, , html, keys, taken]) => {
  expect(keysTakenBy(html, keys).join('')).toBe(taken)
})
