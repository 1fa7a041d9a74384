/*
 * Measures in a real browser what many writing fields cost. The first benchmark counts mirrors,
 * overlays and redraws for 200 fields, the second compares typing in a short and a long text, and
 * the third looks for listeners, observers and timers left behind. Each `row` call gives a name,
 * the measured value and what is expected of it.
 */
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { watchLeftovers } from '@quendal/design-system/layers/testing/leftovers'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { Profiler } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ProTextarea } from '.'

/**
 * The second callback runs only after the first frame is through, so work put off to the next
 * frame is done by then.
 */
const twoFrames = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
/**
 * Leaves out the hidden measuring textareas, which would otherwise shift the index of the real
 * fields.
 */
const textareas = () => document.querySelectorAll('textarea:not([data-textarea-measure])')

benchmark('200 writing fields', async (row) => {
  pretendMouse()
  const draws: number[] = []
  await render(
    [...Array(200).keys()].map((number) => (
      <Profiler key={number} id="field" onRender={() => draws.push(number)}>
        <ProTextarea aria-label={`Note ${number}`} autoGrow defaultValue="A short note" />
      </Profiler>
    )),
  )
  await twoFrames()
  row('mirrors', document.querySelectorAll('[data-textarea-measure]').length, 1)
  row(
    'menus, dialogs, strips and tips in the page',
    document.querySelectorAll('[role=dialog], [role=tooltip], [data-voice-strip]').length,
    0,
  )

  const field = textareas()[7] as HTMLTextAreaElement
  field.focus()
  await twoFrames()
  const mirror = document.querySelector('[data-textarea-measure]') as HTMLTextAreaElement
  const written: string[] = []
  // The prototype's setter is kept, so that the replacement below can record each write and still
  // pass it on to the mirror.
  const { set } = Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value') ?? {}
  Object.defineProperty(mirror, 'value', {
    configurable: true,
    set(text) {
      written.push(text)
      set?.call(mirror, text)
    },
  })
  // Forgets the draws from mounting and focusing, so that only those caused by the letter are
  // counted.
  draws.length = 0
  await userEvent.keyboard('!')
  await twoFrames()
  // The set counts fields and not draws: one field drawn twice still gives 1.
  row('fields drawn again by a letter', new Set(draws).size, 1)
  // Writes of an empty text are left out of the count.
  row('measures of its text', written.filter(Boolean).length, 1)
})

benchmark('A letter in a long text', async (row) => {
  const line = 'Twelve boxes of paper were left at the door this morning.\n'
  const typing = async (lines: number) => {
    const { unmount } = await render(<ProTextarea aria-label="Note" autoGrow defaultValue={line.repeat(lines)} />)
    const field = textareas()[0] as HTMLTextAreaElement
    field.focus()
    const time = await timeOf(() => {
      // flushSync makes React finish the redraw inside the timed function, instead of some time
      // after it.
      flushSync(() => document.execCommand('insertText', false, 'a'))
      // Reading the box forces the layout, so its cost falls into the measured time as well.
      field.getBoundingClientRect()
    }, 15)
    await unmount()
    return time
  }
  // The short text has 300 lines and the long one 3,000. Each run mounts its own field and
  // unmounts it, so `textareas()[0]` is the one just drawn.
  const short = await typing(300)
  row('time in a text ten times as long', ratio(await typing(3000), short), 'about 10× at most')
})

benchmark('1,000 fields come and gone', async (row) => {
  const container = document.body.appendChild(document.createElement('div'))
  // Mounts and unmounts in one go without waiting for a frame, so work that a field puts off may
  // come due after it has gone.
  const draw = (count: number) => {
    const root = createRoot(container)
    flushSync(() =>
      root.render([...Array(count).keys()].map((key) => <ProTextarea key={key} rows={1} autoGrow expandable />)),
    )
    flushSync(() => root.unmount())
  }
  // What the page keeps for all of them is there afterwards.
  draw(1)
  await twoFrames()
  // Starts after the first field has come and gone, so what the page keeps for good is not counted
  // as left over.
  const left = watchLeftovers()
  draw(1000)
  // Gives delayed cleaning up time to run before the leftovers are counted.
  await left.pause(100)
  row('listeners, observers and timers left', left.listeners() + left.observers() + left.timers(), 0)
  container.remove()
  vi.restoreAllMocks()
})
