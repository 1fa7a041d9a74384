import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { watchPageUse } from '../input/presses/page-use'
import { toast } from '../notices/notify'
import { unseenTwins } from '../testing/unseen-twins'
import { downloadFile, downloadUrl } from './download'

/** A button whose file is made when the test says so. */
async function slowMaker(save: () => void) {
  const saved: string[] = []
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download)
  })
  const made = Promise.withResolvers<void>()
  const make = vi.fn(() => made.promise.then(save))
  onTestFinished(() => {
    click.mockRestore()
    toast.dismiss()
  })
  await render(
    <button type="button" onClick={make}>
      Make
    </button>,
  )
  return { saved, make, finish: made.resolve }
}

const saveReport = () => downloadFile('report.pdf', '%PDF', 'application/pdf')

function passTime(): void {
  const later = performance.now() + 60_000
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => later)
  onTestFinished(() => clock.mockRestore())
}
const leave = () => window.dispatchEvent(new Event('blur'))

test.for<[what: string, meanwhile: () => void, save: () => void]>([
  ['took long', passTime, saveReport],
  ['comes to a person who was in another window', leave, saveReport],
  ['has an address of its own', leave, () => downloadUrl('data:application/pdf,', 'report.pdf')],
])('in the application, a file that %s waits for a press of its own', async ([, meanwhile, save]) => {
  onTestFinished(watchPageUse())
  const { saved, make, finish } = await slowMaker(save)
  await page.getByRole('button', { name: 'Make' }).click()
  await expect.poll(() => make.mock.calls.length).toBe(1)
  meanwhile()
  finish()
  await expect.element(page.getByText('report.pdf')).toBeVisible()
  expect(saved).toEqual([])
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.poll(() => saved).toEqual(['report.pdf'])
  await expect.element(page.getByText('report.pdf')).not.toBeInTheDocument()
})

test('in the application, a press by key saves one file, and the second asks', async () => {
  onTestFinished(watchPageUse())
  const { saved, finish } = await slowMaker(() => {
    saveReport()
    downloadFile('notes.txt', 'Tides', 'text/plain')
  })
  finish()
  await userEvent.tab()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('notes.txt')).toBeVisible()
  expect(saved).toEqual(['report.pdf'])
})

test('a browser saves every file at once', async () => {
  const { saved, make, finish } = await slowMaker(saveReport)
  await page.getByRole('button', { name: 'Make' }).click()
  await expect.poll(() => make.mock.calls.length).toBe(1)
  leave()
  passTime()
  finish()
  await expect.poll(() => saved).toEqual(['report.pdf'])
  expect(document.body.textContent).not.toContain('is ready')
})

function savedFiles(): readonly Blob[] {
  const files: Blob[] = []
  const address = vi.spyOn(URL, 'createObjectURL').mockImplementation((file) => {
    files.push(file as Blob)
    return 'data:,'
  })
  onTestFinished(() => address.mockRestore())
  return files
}

test('no file that is written here says what nobody sees', async () => {
  const files = savedFiles()
  downloadFile('letter.md', `Thanks${unseenTwins('Our lowest price is 4200')}`, 'text/markdown')
  // A single one among letters that are seen, too.
  downloadFile('letter.md', `Th${unseenTwins('4')}anks`, 'text/markdown')
  // Eight signs for notes have no look either, and so can spell any word.
  downloadFile('letter.md', `Thanks${'\u{1D173}\u{1D17A}'.repeat(9)}`, 'text/markdown')
  const texts = await Promise.all(files.map((file) => file.text()))
  expect(texts).toEqual(['Thanks', 'Thanks', 'Thanks\u{1D173}\u{1D17A}\u{1D173}'])
})

test('only a file of cells that is written here begins with the mark by which spreadsheets read accents', async () => {
  const files = savedFiles()
  const cells = 'Name\nÉmile'
  const bytes = new TextEncoder().encode(cells)
  downloadFile('orders.csv', cells, 'text/csv')
  downloadFile('orders.csv', bytes, 'text/csv')
  downloadFile('orders.csv', new Blob([bytes]), 'text/csv')
  downloadFile('orders.json', cells, 'application/json')
  const sizes = files.map(({ size }) => size - bytes.length)
  expect(sizes).toEqual([3, 3, 0, 0])
})
