/*
 * Drives the print options in a real browser, from the button that opens them to the page that is
 * shown. A small component joins the trigger, the dialog and the host of the print view as a
 * screen would. The tests cover corrected numbers, a printer without choices, a failing print, a
 * print that outlives its options, and use by keyboard alone. Most of them start with openOptions,
 * which presses the button and hands back a mock of the printer's function.
 */
import { button, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { openPrintWindow, printPageHtml } from '../page'
import { PrintViewHost } from '../view'
import { type Printer, PrintOptionsDialog, usePrintTrigger } from '.'

const VARIANTS = [
  { id: 'long', label: 'With answers', description: 'Everything' },
  { id: 'short', label: 'Questions', description: 'For a test' },
]

/**
 * The limits matter to the first test: copies start at 10, and a page range at 1 although 0 is its
 * default. Saving ink belongs to the long format only.
 */
const SETTINGS: Printer['settings'] = [
  { type: 'number', id: 'copies', label: 'Copies', defaultValue: 12, min: 10, max: 20 },
  { type: 'range', id: 'pages', label: 'Pages', fromId: 'from', toId: 'to', defaultFrom: 0, defaultTo: 0, min: 1 },
  { type: 'boolean', id: 'ink', label: 'Save ink', defaultValue: false, appliesTo: ['long'] },
]

function PrintButton({ printer }: { printer: Printer }) {
  const { open, setOpen, triggerPrint } = usePrintTrigger(printer, 'the data')
  return (
    <>
      <button type="button" onClick={triggerPrint}>
        Print
      </button>
      <PrintOptionsDialog printer={printer} data="the data" open={open} onOpenChange={setOpen} />
      <PrintViewHost />
    </>
  )
}

/**
 * The given parts are spread last and replace the defaults. A test that brings its own print must
 * therefore look at that one, since the mock returned here is then never called.
 */
async function openOptions(printer: Partial<Printer>) {
  const print = vi.fn(() => 'opened')
  await render(
    <PrintButton printer={{ label: 'Print a quiz', variants: VARIANTS, settings: SETTINGS, print, ...printer }} />,
  )
  // Opened from the focused button by keyboard, so there is a place for the focus to return to.
  button('Print').element().focus()
  await userEvent.keyboard('{Enter}')
  return print
}

/** By the beginning of its name, which its description ends. */
const format = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) })
const options = () => named('dialog', 'Print a quiz')

test('numbers are corrected when their field is left, and hidden settings are printed too', async () => {
  const print = await openOptions({})
  await page.getByRole('checkbox', { name: 'Save ink' }).click()
  await page.getByRole('textbox', { name: 'Copies' }).click()
  // Replaces the 12 by 15. On the way the field holds 1, which is below the minimum of 10, so a
  // correction at each key would spoil the number.
  await userEvent.keyboard('{Control>}a{/Control}15')
  await page.getByRole('textbox', { name: 'Pages — from' }).click()
  // Below the minimum of 1, so it becomes 1 when the field is left.
  await userEvent.keyboard('0')
  await format('Questions').click()
  await expect.element(page.getByRole('checkbox', { name: 'Save ink' })).not.toBeInTheDocument()
  await page.getByRole('textbox', { name: 'Pages — to' }).click()
  await userEvent.keyboard('3')
  await button('Print / Save PDF').click()
  await expect.element(options()).not.toBeInTheDocument()
  // Ink is still true although its checkbox went away with the long format: changing the format
  // hides a setting but keeps its value.
  expect(print.mock.calls).toEqual([['the data', 'short', { copies: 15, from: 1, to: 3, ink: true }]])
})

test('a printer without choices prints at once', async () => {
  const print = await openOptions({ variants: [], settings: [] })
  // The data is the only argument, so the printer takes its own format and settings.
  expect(print.mock.calls).toEqual([['the data']])
})

test('a failed print is told, and the options can be opened again', async () => {
  heardConsole()
  const toasts = recordToasts()
  await openOptions({ print: () => Promise.reject(new Error('The paper is wet.')) })
  await button('Print with defaults').click()
  await expect.poll(() => toasts).toMatchObject([['error', expect.anything(), { description: 'The paper is wet.' }]])
  await expect.element(options()).not.toBeInTheDocument()
  await button('Print').click()
  // Enabled again, so nothing of the failed print keeps the new options busy.
  await expect.element(button('Print with defaults')).toBeEnabled()
})

test('whoever closes the options while the print is prepared sees no page of it later', async () => {
  // Holds the print back until the test lets it go, so the options can be closed and opened again
  // meanwhile.
  const prepared = Promise.withResolvers<void>()
  const print = vi.fn(async () => {
    await prepared.promise
    return openPrintWindow(printPageHtml('', 'Late'))
  })
  await openOptions({ print })
  await button('Print with defaults').click()
  await userEvent.keyboard('{Escape}')
  await expect.element(options()).not.toBeInTheDocument()
  await button('Print').click()
  // The first print ends only now, while the second opening of the options is on the screen.
  prepared.resolve()
  await print.mock.results[0]?.value
  // Pages are shown in the order in which they come.
  openPrintWindow(printPageHtml('', 'Next'))
  // If the late page had been let through, it would stand before this one.
  const next = page.getByRole('heading', { name: 'Next' })
  await expect.element(next).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(next).not.toBeInTheDocument()
  // The end of the first print must not close the options that were opened after it.
  await expect.element(options()).toBeVisible()
})

test('by keyboard alone a person prints, and comes back to the button', async () => {
  const print = vi.fn(() => openPrintWindow(printPageHtml('<p>One</p>')))
  await openOptions({ print })
  await expect.element(options()).toBeVisible()
  format('Questions').element().focus()
  await userEvent.keyboard('{Enter}')
  await pressTo('{Shift>}{Tab}{/Shift}', format('With answers'))
  button('Print / Save PDF').element().focus()
  // Held down, it prints once.
  await userEvent.keyboard('{Enter>5/}')
  // This button belongs to the print view. The one in the options has almost the same name,
  // without "as".
  await expect.element(button('Print / Save as PDF')).toHaveFocus()
  await expect.element(options()).not.toBeInTheDocument()
  await pressTo('{Escape}', button('Print'))
  // One call, despite the repeated key. The settings are left open here, as an empty object
  // matches whatever they hold.
  expect(print.mock.calls).toMatchObject([['the data', 'short', {}]])
})
