/*
 * Measures what overlays cost the page: what they add at rest, how often they draw again, and what
 * many openings leave behind. Content is drawn through `stage`, which commits at once, so that the
 * counters can be read on the very next line. `watchLeftovers` starts before the work that is
 * judged, and its counts are read afterwards, either as they are or as a difference between two
 * readings.
 */
import { AlertDialog, AlertDialogContent, AlertDialogTitle } from '@quendal/design-system/alert-dialog'
import { ContextMenu, ContextMenuContent, ContextMenuTrigger } from '@quendal/design-system/context-menu'
import { Dialog, DialogContent } from '@quendal/design-system/dialog'
import { Drawer, DrawerContent } from '@quendal/design-system/drawer'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { ItemMenu } from '@quendal/design-system/item-menu'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { Select, SelectContent, SelectItem, SelectTrigger } from '@quendal/design-system/select'
import { Sheet, SheetContent } from '@quendal/design-system/sheet'
import { acquireTitleTooltips } from '@quendal/design-system/title-tooltips'
import { Tooltip, TooltipContent, TooltipTrigger } from '@quendal/design-system/tooltip'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { Profiler, type ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, vi } from 'vitest'
import { pretendMouse } from '../input-mode/testing/pretend-pointer'
import { placeTip, tipViewport } from '../tip-placement'
import { sendPointer } from './testing/hands'
import { watchLeftovers } from './testing/leftovers'

const MENU = { sections: [{ items: [{ id: 'open', label: 'Open' }] }] }
const TRIGGER = <button type="button">Open</button>

/**
 * `upTo(3)` is [0, 1, 2].
 */
const upTo = (count: number) => [...Array(count).keys()]
const nextFrame = () => new Promise(requestAnimationFrame)
/** Sooner than a timer, which the engine slows down when one follows another. */
const nextTask = () =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    // Closing one port closes the channel, so no open port outlives the wait.
    port1.onmessage = () => resolve(port1.close())
    port2.postMessage(null)
  })

function stage() {
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  // Unmounting comes first, so that React runs the cleanups of its effects while the container is
  // still on the page.
  onTestFinished(() => {
    root.unmount()
    container.remove()
  })
  // `flushSync` has the DOM up to date on return. A plain `render` would only schedule the work,
  // and counts read right after it would miss it.
  return { container, draw: (content: ReactNode) => flushSync(() => root.render(content)) }
}

benchmark('500 idle item menus', async (row) => {
  const { container, draw } = stage()
  const config = vi.fn(() => MENU)
  // Holds ids, not draws, so a menu that draws three times while opening counts once. First mounts
  // are left out.
  const redrawn = new Set<string>()
  const left = watchLeftovers()
  draw(
    upTo(500).map((key) => (
      <Profiler key={key} id={String(key)} onRender={(id, phase) => phase === 'mount' || redrawn.add(id)}>
        <ItemMenu config={config}>{TRIGGER}</ItemMenu>
      </Profiler>
    )),
  )
  // Every menu has one button as its trigger; those 500 are taken off, and the rest is what the
  // menus add.
  row('elements beside the triggers', left.elements() - 500, 0)
  row('timers and observers', left.timers() + left.observers(), 0)
  row('calls of a config', config.mock.calls.length, 0)

  sendPointer(container.children[7] ?? container, 'pointerdown')
  await expect.poll(() => document.querySelector('[role=menuitem]')).not.toBeNull()
  row('menus after one is opened', document.querySelectorAll('[role=menu]').length, 1)
  // The opened menu draws again itself and is taken off: one id in the set gives 0.
  row('other triggers drawn again', redrawn.size - 1, 0)
})

benchmark('500 titled buttons', async (row) => {
  const { container, draw } = stage()
  const drawButtons = (count: number) =>
    draw(upTo(count).map((key) => <button key={key} type="button" title="Rename" className="m-px size-4" />))
  const place = () => {
    // A button from the middle of the list, which is there with 500 buttons as with 5,000.
    const trigger = container.children[250] ?? container
    const { x, y } = trigger.getBoundingClientRect()
    placeTip({ trigger, pointer: { x, y }, size: { width: 80, height: 24 }, gap: 6, viewport: tipViewport() })
  }
  drawButtons(500)
  // Started once the buttons stand, so that only what the tooltips add is counted.
  const left = watchLeftovers()
  const release = acquireTitleTooltips()
  const listeners = left.listeners()
  // Both are held at once here: the second must share the listeners of the first, and they may go
  // only with the last release.
  const releaseSecond = acquireTitleTooltips()
  row('listeners of the page', listeners)
  row('more with a second provider', left.listeners() - listeners, 0)
  release()
  releaseSecond()
  row('left when both are gone', left.listeners(), 0)

  const reads = vi.spyOn(Element.prototype, 'getBoundingClientRect')
  place()
  // The first read is the one `place` makes itself to find the pointer. If the boxes read are
  // trigger, trigger, tip, then two remain, both different, and the row shows 2 - 2 = 0.
  const [, ...read] = reads.mock.contexts
  // Taken off before the timing, which the spy would slow down.
  reads.mockRestore()
  row('boxes that one placing reads twice', read.length - new Set(read).size, 0)

  const few = await timeOf(() => upTo(20).forEach(place))
  drawButtons(5000)
  row('time for 5,000 targets against 500', ratio(await timeOf(() => upTo(20).forEach(place)), few), 'about 10×')
})

/**
 * Draws the same tree for both values of `open`, so the root stays mounted and only what opens in
 * it comes and goes.
 */
const OVERLAYS: Record<string, (open: boolean) => ReactNode> = {
  dialog: (open) => (
    <Dialog open={open} modal>
      <DialogContent />
    </Dialog>
  ),
  'floating window': (open) => (
    <Dialog open={open}>
      <DialogContent />
    </Dialog>
  ),
  'alert dialog': (open) => (
    <AlertDialog open={open}>
      <AlertDialogContent>
        <AlertDialogTitle>Delete?</AlertDialogTitle>
      </AlertDialogContent>
    </AlertDialog>
  ),
  sheet: (open) => (
    <Sheet open={open}>
      <SheetContent />
    </Sheet>
  ),
  drawer: (open) => (
    <Drawer open={open}>
      <DrawerContent />
    </Drawer>
  ),
  popover: (open) => (
    <Popover open={open}>
      <PopoverTrigger />
      <PopoverContent />
    </Popover>
  ),
  'dropdown menu': (open) => (
    <DropdownMenu open={open}>
      <DropdownMenuTrigger />
      <DropdownMenuContent />
    </DropdownMenu>
  ),
  'context menu': (open) => (
    <ContextMenu open={open}>
      <ContextMenuTrigger />
      <ContextMenuContent />
    </ContextMenu>
  ),
  'item menu': (open) => (
    <ItemMenu open={open} config={MENU}>
      {TRIGGER}
    </ItemMenu>
  ),
  select: (open) => (
    <Select open={open}>
      <SelectTrigger />
      <SelectContent>
        <SelectItem value="a">A</SelectItem>
      </SelectContent>
    </Select>
  ),
  tooltip: (open) => (
    <Tooltip open={open}>
      <TooltipTrigger />
      <TooltipContent>Rename</TooltipContent>
    </Tooltip>
  ),
}

// A thousand cycles of every overlay take up to twenty minutes on a busy machine, so each stops when its time is up
// and says how far it got. What one cycle leaves behind shows after a few as well.
const MOST_CYCLES = 1000
/**
 * Holds even when the time is up, so that a slow machine still repeats often enough for a leak to
 * show.
 */
const FEWEST_CYCLES = 20
const CYCLES_TIME_MS = 4000

for (const [name, overlay] of Object.entries(OVERLAYS)) {
  benchmark(`Openings and closings: ${name}`, async (row) => {
    pretendMouse()
    // With its motion a closing would wait, and painting would take most of the time.
    const still = document.head.appendChild(document.createElement('style'))
    still.textContent = '* { animation: none !important } html { opacity: 0 }'
    onTestFinished(() => still.remove())
    const { draw } = stage()
    const left = watchLeftovers()
    const counts = () => [left.listeners(), left.timers(), left.observers(), left.elements()]
    async function openAndClose(most: number) {
      const end = performance.now() + CYCLES_TIME_MS
      let cycles = 0
      // At 300 ms a cycle the time is up after 14, yet the loop goes on to 20. At 2 ms it ends at
      // 1,000 cycles, after about two seconds.
      for (; cycles < most && (cycles < FEWEST_CYCLES || performance.now() < end); cycles++) {
        for (const open of [true, false]) {
          draw(overlay(open))
          // Ends the current task, so that opening and closing do not run into one and pending
          // microtasks get their turn.
          await nextTask()
        }
      }
      // What is let go only some time after a closing should not count as left behind.
      await left.pause(600)
      return cycles
    }
    // The first opening leaves what is kept for the page's life.
    await openAndClose(1)
    // Read after the first cycle, so that what is set up once does not look like a leak.
    const before = counts()
    const cycles = await openAndClose(MOST_CYCLES)
    // Compared kind by kind, in the order of `counts`: from 12, 0, 1, 40 to 12, 0, 1, 43 gives 0,
    // 0, 0, 3.
    const more = counts().map((count, index) => count - (before[index] ?? 0))
    row(`listeners, timers, observers, elements left after ${cycles} cycles`, more.join(', '), '0, 0, 0, 0')
  })
}

benchmark('Menu panels', async (row) => {
  const { draw } = stage()
  const drawn = vi.fn()
  const menu = (key: number, rows: number) => (
    <DropdownMenu key={key} open modal={false}>
      <DropdownMenuTrigger />
      <DropdownMenuContent maxHeight="sm">
        {upTo(rows).map((index) => (
          <DropdownMenuItem key={index}>Folder</DropdownMenuItem>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
  await new Promise((resolve) => setTimeout(resolve, 600))
  // `measureCssLength` appends a probe to the body whenever it measures, so calls of `append` tell
  // how often that happened. Five panels measuring for themselves would make at least five.
  const probes = vi.spyOn(document.body, 'append')
  draw(upTo(5).map((key) => menu(key, 1)))
  row('clearances measured for five panels that open together', probes.mock.calls.length, 2)
  probes.mockRestore()

  // Another kind of element at the root, so React takes the five panels down before this menu
  // stands alone.
  draw(
    <Profiler id="menu" onRender={drawn}>
      {menu(0, 500)}
    </Profiler>,
  )
  await expect.poll(() => document.querySelector('[data-menu-scroll-edge]')).not.toBeNull()
  // Lets the draws that follow the opening pass, so that clearing the mock leaves only those
  // caused by scrolling.
  for (const _ of upTo(30)) await nextFrame()
  drawn.mockClear()
  for (const _ of upTo(50)) {
    // Fifty steps of 20 pixels go down 1,000 in all. A menu that drew on every scroll would show
    // about 50 draws.
    document.querySelector('[role=menu]')?.scrollBy(0, 20)
    await nextFrame()
  }
  row('draws in 50 scrolls, during which one edge appears', drawn.mock.calls.length, 1)
})
