/*
 * Checks full screen in a real browser, since focus, the top layer, scrolling and iframe loads are
 * what can go wrong. The tests open a view by its button and look at what the user would notice,
 * then close it and compare the page with what it was before. The later ones cover who may open
 * full screen: the block's options, the host or the document.
 */
import { Dialog, DialogContent, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { isModalLayerOpen } from '@quendal/design-system/layers'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { useRef } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { BlockMenuOptionsProvider } from '../menu/contexts'
import { KindFullScreen, KindFullScreenButton, useKindFullScreen, useKindFullScreenTitle } from './'

beforeEach(freshHost)

/**
 * The script posts its message on every load, so a second message would mean that the iframe was
 * loaded again.
 */
const FRAME = '<script>parent.postMessage("frame loaded")</script><input aria-label="Inside">'

function Chart({ title = 'Sales' }: { title?: string }) {
  useKindFullScreenTitle(title)
  return (
    <section>
      <header>
        <KindFullScreenButton />
        <DropdownMenu>
          <DropdownMenuTrigger>Series</DropdownMenuTrigger>
          <DropdownMenuContent>
            <DropdownMenuItem>Orders</DropdownMenuItem>
          </DropdownMenuContent>
        </DropdownMenu>
      </header>
      <input aria-label="Filter" />
    </section>
  )
}

/**
 * Names match by part and without regard to case, so without `exact` this would find "Exit full
 * screen" too.
 */
const open = page.getByRole('button', { name: 'Full screen', exact: true })
const exit = page.getByRole('button', { name: 'Exit full screen' })
/**
 * The overlay takes its accessible name from the frame's title, or else from the first title
 * offered inside.
 */
const layer = (name: string) => page.getByRole('dialog', { name })

test('by keys alone a view goes full screen and back; Escape first closes the menu inside', async () => {
  await render(
    <>
      <button type="button">Before</button>
      <KindFullScreen>
        <KindFullScreen>
          <Chart />
        </KindFullScreen>
      </KindFullScreen>
      <div style={{ height: 3000 }} />
    </>,
  )
  // React doesn't control this field. If the view were mounted anew on the way, "north" would be
  // lost, which the end of the test checks.
  await page.getByLabelText('Filter').fill('north')
  ;(open.element() as HTMLElement).focus()
  // Scrolled after the focus is set, since focusing may scroll by itself.
  window.scrollTo(0, 40)
  // The slot keeps the view's height while the layer is fixed, so the document must stay exactly
  // as tall.
  const heightBefore = document.documentElement.scrollHeight
  await userEvent.keyboard('{Enter}')
  await expect.element(layer('Sales')).toBeVisible()
  await expect.element(exit).toHaveFocus()
  // Enter held down repeats on the exit button, which has just got the focus, and would close the
  // view at once. A scripted event clicks nothing by itself, so the test looks at
  // `defaultPrevented`.
  const held = new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true, cancelable: true })
  exit.element().dispatchEvent(held)
  expect(held.defaultPrevented).toBe(true)
  expect({
    exits: exit.elements().length,
    modal: isModalLayerOpen(),
    height: document.documentElement.scrollHeight,
  }).toEqual({ exits: 1, modal: true, height: heightBefore })
  // `innerWidth` includes a scrollbar that takes up room, so the widths agree only while scrolling
  // is locked.
  const box = layer('Sales').element().getBoundingClientRect()
  expect([box.width, box.height]).toEqual([window.innerWidth, window.innerHeight])

  // Tab goes from the exit button to "Series", the next in the document, whatever order the styles
  // show.
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(page.getByRole('menuitem', { name: 'Orders' })).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
  await expect.element(exit).toBeVisible()
  // From "Series" the first Tab reaches the filter and the second goes round to the exit button,
  // not out to the page behind.
  await userEvent.keyboard('{Tab}{Tab}')
  await expect.element(exit).toHaveFocus()

  await userEvent.keyboard('{Escape}')
  await expect.element(open).toHaveFocus()
  await expect.element(page.getByLabelText('Filter')).toHaveValue('north')
  expect({ scroll: window.scrollY, modal: isModalLayerOpen(), lock: document.body.style.overflow }).toEqual({
    scroll: 40,
    modal: false,
    lock: '',
  })
})

test('a view in a dialog can be used full screen, and Escape closes one after the other', async () => {
  await render(
    <Dialog defaultOpen modal>
      <DialogContent>
        <DialogHeader>
          <DialogTitle>Report</DialogTitle>
        </DialogHeader>
        <KindFullScreen>
          <Chart />
        </KindFullScreen>
      </DialogContent>
    </Dialog>,
  )
  ;(open.element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(exit).toHaveFocus()
  // The field and the menu must work although the modal dialog around holds the focus too.
  await page.getByLabelText('Filter').fill('north')
  await page.getByRole('button', { name: 'Series' }).click()
  await page.getByRole('menuitem', { name: 'Orders' }).click()
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
  // One Escape may close only the innermost layer: first the full screen, and the dialog with the
  // next.
  await userEvent.keyboard('{Escape}')
  await expect.element(exit).not.toBeInTheDocument()
  await expect.element(layer('Report')).toBeVisible()
  await expect.element(open).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(layer('Report')).not.toBeInTheDocument()
})

test('an iframe fills the window and is never loaded again', async () => {
  const loaded = vi.fn()
  // Other messages may reach the window, so only the frame's own text counts.
  const hear = ({ data }: MessageEvent) => data === 'frame loaded' && loaded()
  window.addEventListener('message', hear)
  try {
    await render(
      <KindFullScreen title="Page">
        <KindFullScreenButton />
        <iframe title="Content" srcDoc={FRAME} style={{ height: 100, maxHeight: 120 }} />
      </KindFullScreen>,
    )
    await expect.poll(() => loaded.mock.calls.length).toBe(1)
    const frame = page.getByTitle('Content').element() as HTMLIFrameElement
    // Kept as the raw attribute, since closing has to put back the very same text.
    const own = frame.getAttribute('style')
    await open.click()
    await expect.element(layer('Page')).toBeVisible()
    // The height is rounded, hence the tolerance. With a window of 800 and a top of 52.4 the frame
    // gets 748 pixels and ends at 800.4. Its own `maxHeight` of 120 has to be overridden for that.
    const { top, height } = frame.getBoundingClientRect()
    expect(Math.abs(top + height - window.innerHeight)).toBeLessThanOrEqual(1)
    await exit.click()
    await expect.element(open).toBeVisible()
    expect({ style: frame.getAttribute('style'), loads: loaded.mock.calls.length }).toEqual({ style: own, loads: 1 })
  } finally {
    window.removeEventListener('message', hear)
  }
})

test('a view without a header has a floating button; unmounted while open, it leaves the page as it was', async () => {
  function Opener() {
    const { active, open } = useKindFullScreen()
    return active ? (
      'On'
    ) : (
      <button type="button" onClick={open}>
        {'Enlarge'}
      </button>
    )
  }
  // The blank title is trimmed away and nothing inside offers another, so the layer has no name to
  // be found by.
  const { unmount } = await render(
    <KindFullScreen title=" ">
      <Opener />
    </KindFullScreen>,
  )
  // `Opener` doesn't claim the closing, so the overlay draws its floating button.
  await page.getByRole('button', { name: 'Enlarge' }).click()
  await expect.element(exit).toBeVisible()
  await unmount()
  expect({ modal: isModalLayerOpen(), lock: document.body.style.overflow }).toEqual({ modal: false, lock: '' })
})

test('where the presentation rules it out it can only be closed', async () => {
  const Ruled = ({ allowed }: { allowed: boolean }) => (
    <BlockMenuOptionsProvider value={{ full_screen: allowed }}>
      <KindFullScreen title="Plan">
        <KindFullScreenButton />
      </KindFullScreen>
    </BlockMenuOptionsProvider>
  )
  const { rerender } = await render(<Ruled allowed />)
  await open.click()
  await expect.element(exit).toBeVisible()
  // The options take away only the opening. A view that is already shown keeps its way out.
  await rerender(<Ruled allowed={false} />)
  await exit.click()
  await expect.element(exit).not.toBeInTheDocument()
  expect(open.elements()).toEqual([])
})

test('a host that shows views full screen itself is asked, and told which', async () => {
  const opened = vi.fn()
  // The ref keeps one host object across draws, as a new one each time would make the frame build
  // its state anew.
  registerKindHost({ app: { useKindFullScreenHost: () => useRef({ available: true, open: opened }).current } })
  const { container } = await render(
    <KindFullScreen title="Plan">
      <KindFullScreenButton />
    </KindFullScreen>,
  )
  await open.click()
  expect(opened).toHaveBeenCalledWith({ blockId: null })
  // A host with its own `open` gets the view without the overlay, so there is no slot.
  expect(container.querySelector('[data-kind-full-screen-slot]')).toBeNull()
})

test('a document that shows one block alone has no full screen', async () => {
  // Set before the first draw, which reads it. The attribute sits on the shared document and must
  // be removed even if the test fails.
  document.documentElement.setAttribute('data-island-presentation', '')
  try {
    await render(
      <KindFullScreen title="Plan">
        <KindFullScreenButton />
      </KindFullScreen>,
    )
    expect(open.elements()).toEqual([])
  } finally {
    document.documentElement.removeAttribute('data-island-presentation')
  }
})
