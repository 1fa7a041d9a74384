import { Textarea as ControlTextarea } from '@quendal/design-system/control-textarea'
import { measureTextareaHeight } from '@quendal/design-system/measure-textarea'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Textarea, TextareaWithPrefix } from '.'

const text = () => page.getByRole('textbox').element() as HTMLTextAreaElement
const lines = (count: number) => Array.from({ length: count }, (_, index) => `Line ${index}`).join('\n')
/** How much of the text is cut off. The borders take two pixels of the padding. */
const hidden = () => Math.max(0, text().scrollHeight - text().clientHeight - 2)

test('an uncontrolled text grows as it is typed, and when its room gets narrower', async () => {
  const field = (width: number) => (
    <div style={{ width }}>
      <ControlTextarea aria-label="Note" autoGrow rows={1} />
    </div>
  )
  const { rerender } = await render(field(400))
  await expect.poll(() => text().style.height).not.toBe('')
  const before = text().offsetHeight
  await page.getByRole('textbox').fill('A note that says what the customer asked for on the phone today.')
  await userEvent.keyboard('{Enter}Second line')
  expect(text().offsetHeight).toBeGreaterThan(before)
  expect(hidden()).toBe(0)
  await rerender(field(90))
  await expect.poll(hidden).toBe(0)
})

test('the height stays between its bounds, and scrolls only at the upper one', async () => {
  const field = (value: string) => (
    <Textarea aria-label="Note" autoGrow minHeight={80} maxHeight={200} value={value} readOnly />
  )
  const { rerender } = await render(field(''))
  const shown = () => [text().style.height, text().style.overflowY]
  await expect.poll(shown).toEqual(['80px', 'hidden'])
  await rerender(field(lines(40)))
  expect(shown()).toEqual(['200px', 'auto'])
  await rerender(field(lines(1)))
  expect(shown()).toEqual(['80px', 'hidden'])
})

test('one mirror measures each text once for each width, and is made again when the page has lost it', async () => {
  const mirrors = () => document.querySelectorAll('[data-textarea-measure]')
  await render(<ControlTextarea aria-label="Note" defaultValue={lines(3)} />)
  const height = measureTextareaHeight(text())
  const written = vi.spyOn(mirrors()[0] as HTMLTextAreaElement, 'value', 'set')
  expect([measureTextareaHeight(text()), written.mock.calls.length]).toEqual([height, 0])
  expect(measureTextareaHeight(text(), { widthPx: 40 })).toBeGreaterThan(height)
  expect(written.mock.calls).toEqual([[lines(3)], ['']])
  mirrors()[0]?.remove()
  expect([measureTextareaHeight(text()), mirrors().length]).toEqual([height, 1])
})

test('in a text of many pages, only the lines that an edit has changed are measured', async () => {
  const pages = lines(2000)
  await render(
    <>
      <ControlTextarea aria-label="Note" defaultValue={pages} />
      <ControlTextarea aria-label="Same" />
    </>,
  )
  const [note, same] = page.getByRole('textbox').elements() as [HTMLTextAreaElement, HTMLTextAreaElement]
  measureTextareaHeight(note)
  const mirror = document.querySelector('[data-textarea-measure]') as HTMLTextAreaElement
  const written = vi.spyOn(mirror, 'value', 'set')
  const wide = 'A long line '.repeat(50)
  for (const edited of [
    `${pages}\n`,
    `${pages}\n${wide}`,
    `\n${pages}`,
    pages.replace('\n', wide),
    pages.slice(0, -300),
  ]) {
    note.value = edited
    written.mockClear()
    const height = measureTextareaHeight(note)
    const longest = Math.max(...written.mock.calls.map(([text]) => text.length))
    same.value = edited
    expect([height, longest < 1000]).toEqual([measureTextareaHeight(same), true])
  }
})

test('a field that asks for room asks through its wrapper, and has none otherwise', async () => {
  const { container } = await render(
    <>
      <Textarea aria-label="Alone" value={null} readOnly />
      <Textarea aria-label="Filling" className="flex-1" />
      <TextareaWithPrefix aria-label="Quoted" prefix="To" fill />
    </>,
  )
  const [alone, filling, quoted] = container.children
  expect([alone?.tagName, filling?.className, quoted?.firstElementChild?.textContent]).toEqual([
    'TEXTAREA',
    'h-full min-h-0',
    'To',
  ])
})
