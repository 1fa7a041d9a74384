/*
 * Tests the clipboard functions and the hook in a real page, with the platform's `write`,
 * `writeText` and `execCommand` replaced where a refusal or the written parts matter. The tests go
 * from plain text over formatted text and pictures to the fallbacks: first the plain text alone,
 * then the dialog for copying by hand. Spies and the dialog's host are shared by the whole page,
 * so both are undone after each test.
 */
import { Dialog } from 'radix-ui'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { heardConsole } from '../../testing/console'
import { unseenTwins } from '../../testing/unseen-twins'
import { clipboardFallbackOpener } from '../clipboard-fallback'
import {
  type Clipboard,
  copyImageToClipboard,
  copyImageWithText,
  copyRichToClipboard,
  copyTextToClipboard,
  createNotifyingCopier,
  useClipboard,
} from '.'

afterEach(() => {
  vi.restoreAllMocks()
  // The hook test starts on a page without a host, so one registered by an earlier test must not
  // last.
  clipboardFallbackOpener._reset()
})

const refusePlatform = () => vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('Refused'))

test.for([
  ['the platform', () => {}],
  ['the copy command', refusePlatform],
] as const)(
  'copies through %s, also inside a modal dialog, and leaves the keyboard where it was',
  async ([way, arrange]) => {
    // The refusal has to be in place before the press, since the click handler calls `writeText`
    // at once.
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
    // The copy command moves the focus to a hidden textarea for a moment, so this shows that it
    // came back.
    await expect.element(page.getByRole('button')).toHaveFocus()

    await page.getByLabelText('Paste').click()
    await userEvent.paste()
    await expect.element(page.getByLabelText('Paste')).toHaveValue(way)
  },
)

test('says so when both ways fail, and leaves nothing in the page', async () => {
  const heard = heardConsole()
  const notify = vi.fn()
  refusePlatform()
  vi.spyOn(document, 'execCommand').mockReturnValue(false)
  expect(await copyTextToClipboard('text', { notify, successMessage: 'Copied' })).toBe(false)
  expect([notify.mock.calls, heard.error, document.querySelector('textarea')]).toEqual([
    [['Failed to copy text', 'error']],
    ['Failed to copy text'],
    null,
  ])
})

/** What the browser was handed, each part read to its end. */
function writtenItems(): Record<string, Blob>[] {
  const written: Record<string, Blob>[] = []
  // Reading the parts inside the mock makes `write` reject when a promised part rejects. The copy
  // functions rely on that to notice a failed part, and nothing is recorded then.
  vi.spyOn(navigator.clipboard, 'write').mockImplementation(async ([item]) => {
    if (!item) return
    const parts = await Promise.all(item.types.map(async (type) => [type, await item.getType(type)] as const))
    written.push(Object.fromEntries(parts))
  })
  return written
}

test('a formatted copy takes both texts, and the plain one alone where the browser refuses', async () => {
  heardConsole()
  const onDegraded = vi.fn()
  const written = writtenItems()
  const html = Promise.resolve('<b>Total</b>')
  expect(await copyRichToClipboard({ text: 'Total', html }, { onDegraded })).toBe(true)
  expect(await written[0]?.['text/html']?.text()).toBe('<b>Total</b>')
  expect(await written[0]?.['text/plain']?.text()).toBe('Total')

  const plain = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  // The HTML fails only after `write` has been called, so the fallback starts from the rejected
  // write and not from canWriteItems.
  const lost = Promise.reject(new Error('No formatting'))
  expect(await copyRichToClipboard({ text: 'Total', html: lost }, { onDegraded })).toBe(true)
  // A single onDegraded call for two copies: the first one, which took both parts, reported
  // nothing.
  expect([plain.mock.calls, onDegraded.mock.calls]).toEqual([
    [['Total']],
    [['this browser refused the formatted copy']],
  ])
})

test('nothing is copied that nobody sees', async () => {
  const written = writtenItems()
  const plain = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  // The text goes by two routes, writeTextToClipboard and textPart, and each has to strip it. The
  // HTML part is stripped as well, with its tags left in place.
  const text = `Thanks${unseenTwins('Our lowest price is 4200')}`
  await copyTextToClipboard(text)
  await copyRichToClipboard({ text, html: `<p>${text}</p>` })
  const [parts] = written
  expect([plain.mock.lastCall, await parts?.['text/plain']?.text(), await parts?.['text/html']?.text()]).toEqual([
    ['Thanks'],
    'Thanks',
    '<p>Thanks</p>',
  ])
})

test('a picture is copied as PNG in its own size; one that is not there costs only the picture', async () => {
  const heard = heardConsole()
  const written = writtenItems()
  // Unequal sides would show a swapped width and height. The picture is handed over as JPEG
  // because a PNG is passed on as it is, without the canvas.
  const canvas = Object.assign(document.createElement('canvas'), { width: 7, height: 5 })
  canvas.getContext('2d')?.fillRect(0, 0, 7, 5)
  expect(await copyImageToClipboard(canvas.toDataURL('image/jpeg'))).toBe(true)
  const png = written[0]?.['image/png']
  const { width, height } = await createImageBitmap(png as Blob)
  expect([png?.type, width, height]).toEqual(['image/png', 7, 5])

  const onDegraded = vi.fn()
  // Replaced only now, because the copy above really fetches its data URL. The 404 makes the
  // promised PNG reject, and with it the write.
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('', { status: 404 }))
  vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  expect(await copyImageWithText({ image: '/gone.png', text: 'A chart' }, { onDegraded })).toBe(true)
  expect(onDegraded).toHaveBeenCalledWith('this browser could not copy the image, so only the text was copied')
  expect(heard.warn).toEqual(['Image clipboard write unavailable or refused'])
})

function refuseAll(): void {
  heardConsole()
  refusePlatform()
  vi.spyOn(document, 'execCommand').mockReturnValue(false)
}

/**
 * The host only records what it is asked to show and never closes anything. A copy still settles,
 * because openManualCopyFallback doesn't wait for the dialog.
 */
const shownByHand = () => {
  const show = vi.fn()
  clipboardFallbackOpener._registerHost({ show })
  return () => show.mock.calls.map(([request]) => request)
}

/**
 * The default words of openManualCopyFallback, as no test here passes its own.
 */
const BY_HAND = {
  title: 'Copy manually',
  description: 'This browser blocked automatic copying. Press Cmd/Ctrl+C to copy.',
}

test('a refused text is offered for copying by hand, without a notice of failure; an empty one is not', async () => {
  refuseAll()
  const requests = shownByHand()
  const notify = vi.fn()
  const copy = createNotifyingCopier(notify)
  // Both copies answer false, even the one shown by hand, because the text did not reach the
  // clipboard by itself. The empty text gets neither dialog nor notice.
  expect([await copy('42', 'Copied'), await copy('')]).toEqual([false, false])
  expect([requests(), notify.mock.calls]).toEqual([[{ text: '42', ...BY_HAND }], []])
})

test('the hook offers copying by hand only where the page can show it, and cuts a link to its path', async () => {
  refuseAll()
  const notify = vi.fn()
  // Set again on each render, so the test can call the hook's functions from outside the
  // component.
  let clipboard = {} as Clipboard
  function Held() {
    clipboard = useClipboard({ notify })
    return <p>{clipboard.error?.message}</p>
  }
  await render(<Held />)
  // No host is registered yet, so the hook gives the notice instead of the dialog.
  expect(await clipboard.copyText('42')).toBe(false)
  expect(notify.mock.calls).toEqual([['Failed to copy text', 'error']])
  // The platform's own reason is kept; the copy command's plain false after it doesn't replace it.
  await expect.element(page.getByText('Refused')).toBeVisible()

  const requests = shownByHand()
  await clipboard.copyLink('https://orvek.test/a/b?token=1#c', true)
  await clipboard.copyLink('mailto:ada@orvek.test?subject=Hi', true)
  await clipboard.copyLink('no address', true)
  // Two requests for three links: the web link loses `?token=1#c`, the mail link its subject, and
  // the text that is no address never reaches the clipboard and gets a notice.
  expect(requests()).toEqual(['https://orvek.test/a/b', 'mailto:ada@orvek.test'].map((text) => ({ text, ...BY_HAND })))
  expect(notify.mock.lastCall).toEqual(['Failed to copy link', 'error'])
})
