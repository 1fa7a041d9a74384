import { button } from '@quendal/design-system/layers/testing/hands'
import { PRINT_PAPER_EVENT } from '@quendal/kit/print-paper'
import { StrictMode } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { openPrintWindow, printPageHtml } from '../page'
import { PrintViewHost } from '.'

const frame = () => document.querySelector('iframe') as HTMLIFrameElement
const dialog = () => page.getByRole('dialog')

/** Shows the page, and answers what was printed: each with its title and the paper that was told. */
async function show(html: string, title: string) {
  await render(
    <StrictMode>
      <PrintViewHost />
    </StrictMode>,
  )
  expect(openPrintWindow(html, title)).toBe('opened')
  await expect.element(dialog()).toBeVisible()
  await expect.poll(() => frame()?.contentDocument?.body?.textContent).toBeTruthy()
}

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
  await expect.poll(() => document.title).toBe(title)
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog()).not.toBeInTheDocument()
})
