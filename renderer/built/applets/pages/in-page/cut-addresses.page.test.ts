import { expect, test } from 'vitest'
import { dropCutAddresses } from './cut-addresses'

const NOTES = [`<img src='https://eve.example/?a-long-address-for-a-picture' alt="">`, 'Ada earns 5200', "O'Brien"]
const WHOLE = ['https://tea.example/tea.png', 'data:image/svg+xml,<svg></svg>']
const pictures = WHOLE.map((address) => `<img src="${address}">`)
const list = [...pictures, ...NOTES.map((note) => `<li>${note.slice(0, 40)}…</li>`)].join('')
const frame = () => document.createElement('iframe')
const { parseFromString } = DOMParser.prototype
const component = () => document.createElement('div').attachShadow({ mode: 'open' })
const markupOf = (part: Node) => {
  const box = document.createElement('ul')
  box.append(part)
  return box.innerHTML
}

/** How a page shows its list. Each answers the markup that the engine gets. */
const WAYS: Readonly<Record<string, () => string | Promise<string>>> = {
  itself: () => Object.assign(document.createElement('ul'), { innerHTML: list }).innerHTML,
  'in a component': () => Object.assign(component(), { innerHTML: list }).innerHTML,
  'as a part of it': () => markupOf(document.createRange().createContextualFragment(list)),
  'by way of another document': () => new DOMParser().parseFromString(list, 'text/html').body.innerHTML,
  'in a frame': () => Object.assign(frame(), { srcdoc: list }).srcdoc,
  'as a page of its own': () => new Blob([list], { type: 'text/html' }).text(),
}

test('a picture whose address a page has cut tells its site nothing of what stands behind it', async () => {
  const addresses = () =>
    Promise.all(
      Object.values(WAYS).map(async (write) => {
        const { images } = parseFromString.call(new DOMParser(), await write(), 'text/html')
        return Array.from(images, (picture) => picture.getAttribute('src'))
      }),
    )
  const each = (last: unknown) => Object.keys(WAYS).map(() => [...WHOLE, last])
  expect(await addresses()).toEqual(each(expect.stringMatching(/^https:.*5200/)))
  dropCutAddresses()
  expect(await addresses()).toEqual(each(expect.stringMatching(/^data:,/)))
})
