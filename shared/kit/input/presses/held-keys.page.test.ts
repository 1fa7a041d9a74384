import { expect, onTestFinished, test } from 'vitest'
import './held-keys'

const CONTROLS = `<button>Save</button> <a href="#below">Below</a> <p>Words</p> <input> <textarea></textarea> <form><input></form>`

test.for([
  ['Enter', 'button', true],
  [' ', 'button', true],
  ['Enter', 'a', true],
  ['Enter', 'form input', true],
  ['Enter', 'input', false],
  ['Enter', 'textarea', false],
  [' ', 'p', false],
] as const)('"%s" that is held on <%s> is kept from pressing again: %s', ([key, selector, isKept]) => {
  const page = document.body.appendChild(document.createElement('div'))
  const component = document.body.appendChild(document.createElement('div')).attachShadow({ mode: 'open' })
  onTestFinished(() => {
    page.remove()
    component.host.remove()
  })
  for (const place of [page, component]) {
    place.innerHTML = CONTROLS
    const init = { key, bubbles: true, cancelable: true, composed: true }
    const goesOn = (repeat: boolean) =>
      place.querySelector(selector)?.dispatchEvent(new KeyboardEvent('keydown', { ...init, repeat }))
    expect([goesOn(false), goesOn(true)]).toEqual([true, !isKept])
  }
})
