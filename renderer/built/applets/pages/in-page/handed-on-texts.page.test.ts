import { JOINERS } from '@quendal/kit/unseen-text'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { inert } from '../testing/inert'
import { handOnAsWritten } from './handed-on-texts'

/** What other programs are given. */
const { getData } = DataTransfer.prototype
handOnAsWritten(document, JOINERS)

const CODE = '<input name="q"> <button onclick="find()">Find</button>'

/** What a key of the clipboard takes along of an element that shows a row's text. */
async function taken(element: HTMLElement, key: string): Promise<string | undefined> {
  let text: string | undefined
  const note = ({ clipboardData }: ClipboardEvent) => {
    if (clipboardData) text = getData.call(clipboardData, 'text/plain')
  }
  document.body.append(element)
  addEventListener(key, note as EventListener)
  onTestFinished(() => {
    element.remove()
    removeEventListener(key, note as EventListener)
  })
  if (element instanceof HTMLTextAreaElement) element.select()
  else getSelection()?.selectAllChildren(element)
  await userEvent[key as 'copy' | 'cut']()
  return text
}

test('code that somebody copies out of a row is what was written there', async () => {
  const shown = Object.assign(document.createElement('pre'), { textContent: inert(CODE) })
  expect(shown.textContent).not.toBe(CODE)
  expect(await taken(shown, 'copy')).toBe(CODE)
})

test('so is what they cut out of a field, and that is gone there', async () => {
  const field = Object.assign(document.createElement('textarea'), { value: inert(CODE) })
  expect(await taken(field, 'cut')).toBe(CODE)
  expect(field.value).toBe('')
})

const PLAN =
  '<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"><path class="wall" id="w" d="M0 0h9" /></svg>'

test.for<[string, (plan: string) => string]>([
  ['an address', (plan) => `data:image/svg+xml,${encodeURIComponent(plan)}`],
  ['letters and digits', (plan) => `data:image/svg+xml;base64,${btoa(plan)}`],
  ['a file', (plan) => URL.createObjectURL(new Blob([plan], { type: 'image/svg+xml' }))],
])('a drawing that a row has is shown as a picture, also where the page makes %s of it', async ([, addressOf]) => {
  const picture = Object.assign(new Image(), { src: addressOf(inert(PLAN)) })
  await picture.decode()
  expect(picture.width).toBe(20)
})

test('what a page encodes for itself is what it was told again, and runs nothing', () => {
  const told = inert(CODE)
  expect([decodeURIComponent(encodeURIComponent(told)), atob(btoa(told))]).toEqual([told, told])
})

const asParameter = (name: string) => new URLSearchParams(`name=${encodeURIComponent(name)}`)

test.for<[string, (name: string) => string | null | undefined]>([
  ['with its quotes', (name) => decodeURIComponent(encodeURIComponent(name).replaceAll("'", '%27'))],
  ['behind other words', (name) => decodeURIComponent(`/customers/${encodeURIComponent(name)}`).slice(11)],
  ['as bytes', (name) => decodeURIComponent(escape(atob(btoa(unescape(encodeURIComponent(name))))))],
  ['as a parameter', (name) => asParameter(name).get('name')],
  ['as one of several parameters', (name) => Object.fromEntries(asParameter(name)).name],
])('nor does a row’s text run that the page has encoded %s', ([, encodeAndDecode]) => {
  const told = inert("<img src='no' onerror='pay()'>")
  expect(encodeAndDecode(told)).toBe(told)
})

test('a card that is dragged to another place of its page runs nothing there, and is what was written elsewhere', () => {
  const card = Object.assign(document.createElement('li'), { innerHTML: inert('<img src="no" onerror="pay()">') })
  const drag = new DataTransfer()
  drag.setData('text/html', card.innerHTML)
  expect(drag.getData('text/html')).toBe(card.innerHTML)
  expect(getData.call(drag, 'text/html')).toBe('<img src="no" onerror="pay()">')
})

test('a link that a page makes of an address in a text leads where that says', async () => {
  const text = "It's at https://tea.example/data-sheets"
  const html = inert(text).replace(/https:\S+/, '<a href="$&">$&</a>')
  const shown = document.body.appendChild(Object.assign(document.createElement('p'), { innerHTML: html }))
  const { promise, resolve } = Promise.withResolvers<string | null | undefined>()
  shown.onclick = (event) => {
    event.preventDefault()
    resolve(shown.querySelector('a')?.getAttribute('href'))
  }
  shown.querySelector('a')?.click()
  shown.remove()
  expect(inert(text)).not.toBe(text)
  expect(await promise).toBe('https://tea.example/data-sheets')
})

test('a page can read the XML of a row', () => {
  const bill = '<bill><line id="7" name="Tea"/></bill>'
  const read = new DOMParser().parseFromString(inert(bill), 'application/xml')
  expect(read.documentElement.outerHTML).toBe(bill)
})
