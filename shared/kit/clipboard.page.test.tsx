/*
 * Runs copyTextToClipboard in a real page and looks at the clipboard, the notices and the focus
 * afterwards. The first test takes both ways of copying from a button inside an open modal dialog
 * and pastes the result back. The second closes both ways and checks the answer, the notice, the
 * logged error and the page. The spies sit on the page's own `navigator` and `document`, so they
 * are restored after each test.
 */
import { Dialog } from 'radix-ui'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { copyTextToClipboard } from './clipboard'
import { heardConsole } from './testing/console'

afterEach(() => vi.restoreAllMocks())

/**
 * With `writeText` rejecting, copyTextToClipboard has to go on to `execCommand`.
 */
const refusePlatform = () => vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('Refused'))

test.for([
  ['the platform', () => {}],
  ['the copy command', refusePlatform],
] as const)(
  'copies through %s, also inside a modal dialog, and leaves the keyboard where it was',
  async ([way, arrange]) => {
    arrange()
    const notify = vi.fn()
    await render(
      <Dialog.Root open>
        <Dialog.Content aria-describedby={undefined}>
          <Dialog.Title>Share</Dialog.Title>
          <button type="button" onClick={() => copyTextToClipboard(way, { notify, successMessage: 'Copied' })}>
            Copy
          </button>
          <input aria-label="Paste" />
        </Dialog.Content>
      </Dialog.Root>,
    )
    await page.getByRole('button').click()
    await expect.poll(() => notify.mock.calls).toEqual([['Copied', 'success']])
    await expect.element(page.getByRole('button')).toHaveFocus()

    await page.getByLabelText('Paste').click()
    await userEvent.paste()
    // Each case copies its own name, so text left on the clipboard by the other case can't pass
    // for this one's.
    await expect.element(page.getByLabelText('Paste')).toHaveValue(way)
  },
)

test('says so when both ways fail, and leaves nothing in the page', async () => {
  const heard = heardConsole()
  const notify = vi.fn()
  refusePlatform()
  // `execCommand` tells a refusal by returning false; copyThrough turns that into the error that
  // is logged.
  vi.spyOn(document, 'execCommand').mockReturnValue(false)
  expect(await copyTextToClipboard('text', { notify, successMessage: 'Copied' })).toBe(false)
  expect([notify.mock.calls, heard.error, document.querySelector('textarea')]).toEqual([
    [['Failed to copy text', 'error']],
    ['Failed to copy text'],
    null,
  ])
})
