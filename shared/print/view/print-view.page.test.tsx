/*
 * Drives the print view in a browser, from openPrintWindow to the call that would open the
 * system's dialog. The helper show mounts the host, hands it a page and waits for the frame to
 * hold text; only then can recordPrints put a recorder in place of the frame's own print. The
 * tests then press the view's buttons or keys, and compare what was recorded or what the frame
 * still contains.
 */
import { button } from '@quendal/design-system/layers/testing/hands'
import { PRINT_PAPER_EVENT } from '@quendal/kit/print-paper'
import { noteShownImage } from '@quendal/rich-content/media/shown-images'
import { StrictMode } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { openPrintWindow, printPageHtml } from '../page'
import { elementsIn } from '../page/unclobbered'
import { PrintViewHost } from '.'

const frame = () => document.querySelector('iframe') as HTMLIFrameElement
const dialog = () => page.getByRole('dialog')

/** Shows the page, and answers what was printed: each with its title and the paper that was told. */
async function show(html: string, title: string) {
  // In development StrictMode runs effects, cleans them up and runs them again, so the host must
  // bear being registered twice, and a closed Sheet must be followed by a working one.
  await render(
    <StrictMode>
      <PrintViewHost />
    </StrictMode>,
  )
  expect(openPrintWindow(html, title)).toBe('opened')
  await expect.element(dialog()).toBeVisible()
  // The dialog can be visible while its frame is missing or still blank. A page without any text
  // would wait here until the poll gives up.
  await expect.poll(() => frame()?.contentDocument?.body?.textContent).toBeTruthy()
}

/**
 * Sheet.print tells the paper by an event on our window before it calls print in the frame, so the
 * recorder can pair the two. It reads the title during that call, while the borrowed one still
 * stands.
 */
function recordPrints() {
  const prints: unknown[] = []
  const shown = frame().contentWindow as Window
  let paper: unknown
  const hear = (event: Event) => {
    paper = JSON.parse((event as CustomEvent<string>).detail)
  }
  addEventListener(PRINT_PAPER_EVENT, hear)
  onTestFinished(() => removeEventListener(PRINT_PAPER_EVENT, hear))
  shown.print = () => void prints.push({ title: document.title, paper })
  return prints
}

test('a printed page is shown, and printed under its own name on its own paper', async () => {
  // The margin is read side by side: 1in gives 25.4 mm above and below, and 0 counts as a margin
  // of 0, not as a missing one. The size stays upright at 215.9 by 279.4, with landscape told
  // separately.
  const css = '@page { size: letter landscape; margin: 1in 0 }'
  await show(printPageHtml('<p>Ten crates</p>', 'Orders', css), 'Orders 6/2026')
  await expect.element(button('Print / Save as PDF')).toHaveFocus()
  const prints = recordPrints()
  const title = document.title
  await userEvent.keyboard('{Enter}')
  await expect
    .poll(() => prints)
    .toEqual([
      {
        title: 'Orders 6 2026',
        paper: {
          size: { width: 215.9, height: 279.4 },
          landscape: true,
          margins: { top: 25.4, right: 0, bottom: 25.4, left: 0 },
        },
      },
    ])
  // Polled, because the print is recorded before Sheet.print comes to its finally block, which
  // gives the title back.
  await expect.poll(() => document.title).toBe(title)
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog()).not.toBeInTheDocument()
})

test('after the system’s dialog the button rests, since the person may have cancelled it', async () => {
  await show(printPageHtml('<p>Ten crates</p>'), 'Orders')
  recordPrints()
  const print = button('Print / Save as PDF')
  const phases: (string | null)[] = []
  // An observer also catches a busy phase too short for polling. If the button claimed success
  // before it rests, a further entry would stand between 'busy' and null.
  const watch = new MutationObserver(() => phases.push(print.element().getAttribute('data-action')))
  watch.observe(print.element(), { attributeFilter: ['data-action'] })
  onTestFinished(() => watch.disconnect())
  await print.click()
  await expect.poll(() => phases).toEqual(['busy', null])
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog()).not.toBeInTheDocument()
})

/**
 * The image names shadow members of the document, such as readyState, which Sheet waits for. The
 * base and the refresh would lead the frame elsewhere, and the handler and the script would set a
 * mark on the parent window. The button's onclick has odd spaces but must still be recognised, and
 * its emptied div goes with it.
 */
const HOSTILE = `<base href="https://elsewhere.test/"><meta http-equiv="refresh" content="0; url=https://elsewhere.test/">
<img name="querySelectorAll"><img name="documentElement"><img name="styleSheets"><img name="readyState">
<img src="data:," onerror="parent.reached = 'handler'"><script>parent.reached = 'script'</script>
<iframe srcdoc="<script>top.reached = 'frame'</script>"></iframe>
<div><button onclick=" window.close( ); ">Away</button></div><p data-print-window-only>Turn it</p>
<a href="/tea" target="_top">Tea</a><p>The end</p>`

test('a hostile page is shown and printed, reaches nothing, and its links lead nowhere', async () => {
  await show(HOSTILE, 'Hostile')
  const prints = recordPrints()
  await button('Print / Save as PDF').click()
  await expect.poll(() => prints).toEqual([{ title: 'Hostile', paper: {} }])
  expect('reached' in window).toBe(false)
  const left = elementsIn(frame().contentDocument as Document, 'p, button, div')
  expect(left.map(({ textContent }) => textContent)).toEqual(['The end'])
  // The keyboard stays with the view, whose listeners hear Escape.
  await userEvent.keyboard('{Tab}{Tab}{Tab}')
  expect(document.activeElement).not.toBe(frame())
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog()).not.toBeInTheDocument()
})

test('a foreign picture that the person has not let through is printed as its description', async () => {
  const address = 'https://tracker.invalid/p.png?secret=42'
  // The second picture has a foreign address as only one of its two candidates, and that is enough
  // for its description to take its place.
  const html = printPageHtml(
    `<p><img src="${address}" alt="A chart"><img srcset="/a.png 1x, ${address} 2x" alt="It"></p>`,
  )
  await show(html, 'Held back')
  const shown = () => elementsIn(frame().contentDocument as Document, 'p').map(({ innerHTML }) => innerHTML)
  expect(shown()).toEqual(['A chartIt'])
  await button('Close').click()
  await expect.element(dialog()).not.toBeInTheDocument()
  // The same html now keeps the picture, so this is decided when a page is opened. The first view
  // had to be closed before, or the new page would wait behind it.
  noteShownImage(address)
  openPrintWindow(html, 'Shown')
  await expect.poll(() => shown().join()).toContain(address)
})

test('a second page waits until the first is closed', async () => {
  await show(printPageHtml('', 'One'), 'one')
  openPrintWindow(printPageHtml('', 'Two'), 'two')
  const heading = (name: string) => page.getByRole('heading', { name })
  await expect.element(heading('One')).toBeVisible()
  await button('Close').click()
  await expect.element(heading('Two')).toBeVisible()
  expect(heading('One').query()).toBeNull()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog()).not.toBeInTheDocument()
})
