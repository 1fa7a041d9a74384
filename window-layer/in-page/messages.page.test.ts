import { expect, onTestFinished, test, vi } from 'vitest'
import { watchMessages } from './messages'

test('a heading that gets the keyboard is said', () => {
  const heard: string[] = []
  watchMessages(document, (text) => heard.push(text))
  const heading = document.createElement('h2')
  heading.innerHTML = '<b>Order</b> 7'
  heading.tabIndex = -1
  document.body.append(heading)
  heading.focus()
  expect(heard).toEqual(['Order 7'])
})

test('news are said, and not that something is on its way', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const region = document.createElement('p')
  region.setAttribute('role', 'status')
  document.body.append(region)
  const heard: string[] = []
  watchMessages(document, (text) => heard.push(text))
  for (const text of [
    'Running',
    'Loading content…',
    'Loading',
    'Table arriving',
    'Updating…',
    'Loading failed.',
    'Saved',
  ]) {
    region.textContent = text
    // The page tells its observers of changes only now.
    await Promise.resolve()
    vi.runAllTimers()
  }
  expect(heard).toEqual(['Running', 'Loading failed.', 'Saved'])
})

test('a choice is said: what a list that closes now shows, and the tab that Enter opened', async () => {
  document.body.innerHTML = `<button role="combobox" aria-expanded="true"><span>No customer</span></button>
    <div role="tablist"><button role="tab" aria-selected="false">Bills</button></div>
    <div role="status"></div>`
  const [list, tab] = document.querySelectorAll('button')
  const status = document.querySelector('[role=status]')
  if (!list || !tab || !status) throw new Error('the page is not drawn')
  const heard: string[] = []
  watchMessages(document, (text) => heard.push(text))
  list.focus()
  list.ariaExpanded = 'false'
  list.innerHTML = '<span>Harbor & Pine</span>'
  await expect.poll(() => heard).toEqual(['Harbor & Pine'])

  tab.focus()
  tab.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  tab.ariaSelected = 'true'
  await expect.poll(() => heard.at(-1)).toBe('Bills, selected')

  status.innerHTML = '<strong>Lucca</strong><br>Olive oil <b>1 / 3<i role="img" aria-label="The tides"></i></b>'
  await expect.poll(() => heard.at(-1)).toBe('Lucca, Olive oil 1 / 3 The tides')
})

test('a message is said once, though its list, its line and its words came one after the other', async () => {
  const list = document.createElement('ol')
  list.setAttribute('role', 'log')
  const heard: string[] = []
  watchMessages(document, (text) => heard.push(text))
  document.body.append(list)
  for (const text of ['Hello Ada.', 'What is new?']) {
    await Promise.resolve()
    const line = document.createElement('li')
    list.append(line)
    await Promise.resolve()
    line.textContent = text
    await expect.poll(() => heard.at(-1)).toBe(text)
  }
  expect(heard).toEqual(['Hello Ada.', 'What is new?'])
})
