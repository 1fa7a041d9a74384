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
