import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { CitationChip } from '@quendal/design-system/citation'
import { Command, CommandInput, CommandItem, CommandList } from '@quendal/design-system/command'
import { Button } from '@quendal/design-system/control-button'
import { GridCanvas, resolveGridCanvas } from '@quendal/design-system/grid-canvas'
import { IconButton } from '@quendal/design-system/icon-button'
import { sendPointer } from '@quendal/design-system/layers/testing/hands'
import { OrganizationChip } from '@quendal/design-system/organization-chip'
import { OverflowToolbar } from '@quendal/design-system/overflow-toolbar'
import { RelativeTime } from '@quendal/design-system/relative-time'
import { CopyGlyph } from '@quendal/icons/glyphs'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { Profiler, type ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { afterEach, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

const NUMBERS = [...Array(500).keys()]

/** 500 of a piece, and the number of the piece for each time one of them was drawn. */
function counted(draw: (number: number) => ReactNode) {
  const draws: number[] = []
  const pieces = NUMBERS.map((number) => (
    <Profiler key={number} id="piece" onRender={() => draws.push(number)}>
      {draw(number)}
    </Profiler>
  ))
  return { draws, pieces }
}

/** Calls back at each reading of the layout. */
function onLayoutRead(heard: () => void): void {
  const getters = [
    [HTMLElement.prototype, 'offsetHeight'],
    [HTMLElement.prototype, 'offsetWidth'],
    [Element.prototype, 'scrollWidth'],
    [Element.prototype, 'clientWidth'],
  ] as const
  for (const [owner, name] of getters) {
    const read = Object.getOwnPropertyDescriptor(owner, name)?.get
    vi.spyOn(owner as HTMLElement, name, 'get').mockImplementation(function (this: Element) {
      heard()
      return read?.call(this)
    })
  }
  const { getBoundingClientRect } = Element.prototype
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    heard()
    return getBoundingClientRect.call(this)
  })
}

const twoFrames = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))

function drawAndLayOut(pieces: ReactNode): void {
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  flushSync(() => root.render(pieces))
  container.getBoundingClientRect()
  root.unmount()
  container.remove()
}

afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

benchmark('500 control buttons with text', async (row) => {
  const ours = NUMBERS.map((number) => (
    <Button key={number} onClick={() => {}}>
      Save {number}
    </Button>
  ))
  const bare = NUMBERS.map((number) => (
    <button key={number} type="button" className="orvek-control orvek-control-button orvek-glyph-trim">
      Save {number}
    </button>
  ))
  row(
    'time against bare buttons',
    ratio(await timeOf(() => drawAndLayOut(ours), 9), await timeOf(() => drawAndLayOut(bare), 9)),
    'under 5×',
  )

  let reads = 0
  onLayoutRead(() => reads++)
  const { draws, pieces } = counted((number) => <Button>Save {number}</Button>)
  await render(pieces)
  row('draws', draws.length, 500)
  row('readings of the layout', reads, 0)
})

benchmark('500 relative times, 5 of which change at the next tick', async (row) => {
  vi.useFakeTimers({ now: Date.UTC(2030, 0, 1), toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  const { draws, pieces } = counted((number) => (
    <RelativeTime value={Date.now() - (number < 5 ? 290_000 : 7_300_000)} />
  ))
  await render(pieces)
  row('timers', vi.getTimerCount(), 1)
  draws.length = 0
  vi.advanceTimersByTime(30_000)
  await twoFrames()
  row('drawn again at the tick', draws.length, 5)
})

benchmark('500 chat clamps', async (row) => {
  const observe = vi.spyOn(ResizeObserver.prototype, 'observe')
  const writes = new MutationObserver(() => {})
  let [reads, readsAfterWrite] = [0, 0]
  onLayoutRead(() => {
    if (writes.takeRecords().length > 0 && reads > 0) readsAfterWrite++
    reads++
  })
  writes.observe(document.body, { attributes: true, subtree: true })
  await render(
    NUMBERS.map((number) => (
      <ChatClamp key={number} maxHeight={40}>
        <p style={{ height: 100 }} />
      </ChatClamp>
    )),
  )
  await twoFrames()
  writes.disconnect()
  row('size observers', new Set(observe.mock.contexts).size, 1)
  row('readings that follow a write, and so force a layout', readsAfterWrite, 'at most 1')
  reads = 0
  document.querySelector('p')?.style.setProperty('height', '200px')
  await twoFrames()
  row('clamps measured when one answer grows', reads, 1)
})

benchmark('A letter typed into a command list of 500, which hides 10 rows', async (row) => {
  const { draws, pieces } = counted((number) => (
    <CommandItem>{number < 490 ? `Alpha ${number}` : `Other ${number}`}</CommandItem>
  ))
  await render(
    <Command filter={(value, search) => Number(value.includes(search))}>
      <CommandInput autoFocus />
      <CommandList>{pieces}</CommandList>
    </Command>,
  )
  await twoFrames()
  draws.length = 0
  await userEvent.keyboard('l')
  await twoFrames()
  row('rows drawn again that stay as they were', draws.filter((number) => number < 490).length, 0)
  row('rows left', document.querySelectorAll('[role=option]').length, 490)
})

benchmark('500 citations and 500 icon buttons', async (row) => {
  const { container } = await render(
    NUMBERS.map((number) => (
      <p key={number}>
        <CitationChip number={number} label="Report" excerpt="In a card" />
        <IconButton icon={CopyGlyph} tooltip="In a tip" />
      </p>
    )),
  )
  row('cards and tips mounted', container.ownerDocument.body.textContent.match(/In a (card|tip)/g)?.length ?? 0, 0)
})

benchmark("500 organizations' chips that can be changed", async (row) => {
  const organizations = NUMBERS.map((number) => ({ id: `${number}`, name: `Organization ${number}` }))
  const { draws, pieces } = counted((number) => (
    <OrganizationChip organization={organizations[number]} choices={{ organizations }} onPick={() => {}} />
  ))
  const { container } = await render(pieces)
  row('lists of organizations mounted', document.querySelectorAll('[role=listbox]').length, 0)
  draws.length = 0
  await userEvent.click(container.querySelector('button') as Element)
  while (!document.querySelector('[role=listbox]')) await twoFrames()
  row('other chips drawn again when one opens', draws.filter((number) => number > 0).length, 0)
})

const tiles = (count: number, rowsApart: number) =>
  Array.from({ length: count }, (_, index) => ({
    id: `${index}`,
    lg: { x: (index % 4) * 3, y: Math.floor(index / 4) * rowsApart, w: 3, h: 1 },
  }))

benchmark('A tile dragged over a grid of 200', async (row) => {
  const renderItem = vi.fn((id: string) => id)
  let draws = 0
  const { container } = await render(
    <Profiler id="grid" onRender={() => draws++}>
      <GridCanvas editable items={tiles(200, 1)} renderItem={renderItem} />
    </Profiler>,
  )
  const tile = container.querySelector('[data-grid-item]') as HTMLElement
  sendPointer(tile, 'pointerdown', { clientX: 0, clientY: 0 })
  sendPointer(tile, 'pointermove', { clientX: 5, clientY: 0 })
  await twoFrames()
  renderItem.mockClear()
  draws = 0
  // 100 px pass less than two of the columns.
  for (let moved = 6; moved <= 100; moved++) {
    sendPointer(tile, 'pointermove', { clientX: moved, clientY: 0 })
    await new Promise(requestAnimationFrame)
  }
  row('draws in 95 moves', draws, 'at most 2')
  row('contents of tiles drawn again', renderItem.mock.calls.length, 0)
  sendPointer(tile, 'pointerup')
  const layOut = (rowsApart: number) => timeOf(() => resolveGridCanvas(tiles(200, rowsApart)), 9)
  row('time of a layout with ten times the rows', ratio(await layOut(10_000), await layOut(1000)), 'about 1×')
})

benchmark('A toolbar of 20 actions', async (row) => {
  const actions = NUMBERS.slice(0, 20).map((number) => ({ id: `${number}`, label: `Action ${number}` }))
  const { container } = await render(
    <div style={{ width: 900 }}>
      <OverflowToolbar actions={actions} renderOverflowMenu={({ trigger }) => trigger} />
    </div>,
  )
  await twoFrames()
  let reads = 0
  onLayoutRead(() => reads++)
  container.querySelector('div')?.style.setProperty('width', '500px')
  await twoFrames()
  row('widths read when it becomes narrower', reads, 'one for each action, the button for more, and the row')
  reads = 0
  await twoFrames()
  row('widths read by itself afterwards', reads, 0)
})
