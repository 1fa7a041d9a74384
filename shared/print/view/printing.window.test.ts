// The way of a page to paper, through the system's own dialog.
import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { localSettings } from '@quendal/settings'
import type { ScreenWindow } from '@quendal/testing/desktop'
import type { Page } from '@quendal/window-layer/port'
import { inPage, realSide } from '@quendal/window-layer/testing/real-side'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { build } from 'vite'
import { beforeAll, expect, onTestFinished, test } from 'vitest'
import { CONTENT_POLICY } from '../../../main/built/built-form'
import { documentFonts } from '../../../tools/build/document-fonts'
import { pageConfigFor } from '../../../tools/build/target'
import type { PrintingPage } from './testing/printing-page/main'

/**
 * Exists only in the built page. Functions given to inPage run there, so they get their texts as
 * arguments instead of taking them from the test around them.
 */
declare const printing: PrintingPage

const { start, site, desktop } = realSide()
let folder: string

beforeAll(async () => {
  // Else the dialog would also list the printers of whoever runs the test.
  const settings = join(desktop().home, '.config/gtk-3.0')
  mkdirSync(settings, { recursive: true })
  writeFileSync(join(settings, 'settings.ini'), '[Settings]\ngtk-print-backends=file\n')
  // It goes with the desktop.
  folder = join(desktop().home, 'printing-page')
  const root = join(import.meta.dirname, 'testing/printing-page')
  // Built once; the tests load the result from this folder, and the last one loads it again after
  // its page process has been killed.
  await build(pageConfigFor({ outFolder: folder, settings: localSettings(1) }, { root, plugins: [documentFonts] }))
})

async function openPrintingPage() {
  const { layer, pageProcesses } = await start()
  layer.ownFiles.allow(folder, { contentPolicy: CONTENT_POLICY })
  const { page } = openWindow(layer)
  await page.loadFile(join(folder, 'index.html'))
  // The host registers in an effect, which may run after the file has loaded. A print begun before
  // that would find no host to show it.
  await expect.poll(() => inPage(page, () => Symbol.for('quendal.print.host') in window)).toBe(true)
  // SIGSTOP freezes the page in the middle of its work, and SIGKILL ends it even when it is
  // frozen.
  const signalPages = (signal: 'SIGSTOP' | 'SIGKILL') => {
    for (const id of pageProcesses()) process.kill(id, signal)
  }
  return { page, signalPages }
}

/**
 * The view gives this button the keyboard when it opens. Waiting for its text therefore also makes
 * sure that the next Return presses it.
 */
const viewOpens = (page: Page) =>
  expect.poll(() => inPage(page, () => document.activeElement?.textContent)).toBe('Print / Save as PDF')

/**
 * Presses "Print / Save as PDF", which has the keyboard, and chooses "Print to File", with what else is to be chosen in the
 * dialog. Ends once that has come to something.
 */
async function print(hasEnded: () => boolean, chooseMore?: (dialog: ScreenWindow) => Promise<void>): Promise<void> {
  await desktop().activate(await desktop().window('A window'))
  await desktop().press('Return')
  await desktop().window('Print')
  // One round of the poll. While the dialog stands, the round chooses the file and presses Print
  // again, since an earlier click may have met a list that was not filled yet. So chooseMore can
  // run more than once and must bear that. A closed dialog alone is not enough: hasEnded must
  // agree.
  const choose = async () => {
    const dialog = (await desktop().windows()).find(({ title }) => title === 'Print')
    if (dialog) {
      // The list of printers fills late.
      await desktop().click(dialog, { x: 80, y: 86 })
      await chooseMore?.(dialog)
      await desktop().press('alt+p')
    }
    return dialog === undefined && hasEnded()
  }
  await expect.poll(choose, { interval: 700 }).toBe(true)
}

/** The same. Answers the path of the file, which is there by then. */
async function printToFile(name: string, chooseMore?: (dialog: ScreenWindow) => Promise<void>): Promise<string> {
  // Nothing types this name into the dialog. It has to be the one that the dialog proposes from
  // the page's title, or the wait for the file never ends.
  const file = join(desktop().home, name)
  await print(() => existsSync(file), chooseMore)
  return file
}

/**
 * Throws when the program fails, as it may on a file that is only half written. Within expect.poll
 * that leads to another try, so the callers poll what they read.
 */
const run = (program: string, ...args: readonly string[]) => execFileSync(program, args, { encoding: 'utf8' })

test('a page goes to a file of its own name, without its scripts, and without a picture that never comes', async () => {
  const { page } = await openPrintingPage()
  // Neither the handler nor the script may replace the text, and the image's name shadows the
  // document's close. The map never arrives, so printing goes on only once Sheet has waited its
  // longest time and stopped the load.
  const html = `<img src="data:," onerror="document.body.textContent = 'taken over'" name="close">
    <script>document.body.textContent = 'taken over'</script>
    <img src="${site().address('/map.png', { fault: 'hang' })}"><p>Ten crates of tea</p>`
  await inPage(page, (content) => printing.printText(content, 'Orders 6/2026'), html)
  await viewOpens(page)
  const file = await printToFile('Orders 6 2026.pdf')
  await expect.poll(() => run('pdftotext', file, '-')).toContain('Ten crates of tea')
  // The dialog is gone, and the page has its title back.
  await expect.poll(() => inPage(page, () => document.title)).toBe('A page that prints others')
})

test('several pages on one side can’t be chosen, since the engine would crash', async () => {
  const { page } = await openPrintingPage()
  // 150 short paragraphs fill several sheets, so that pages per side would make a difference if it
  // could be chosen.
  await inPage(page, (content) => printing.printText(content, 'Tides'), '<p>Ebb</p>'.repeat(150))
  await viewOpens(page)
  const file = await printToFile('Tides.pdf', async (dialog) => {
    await desktop().click(dialog, { x: 139, y: 17 })
    // The letter of "Pages per side", on the tab "Page Setup".
    await desktop().press('alt+s', 'Down')
    // Back to the tab with the printers, where a further round of choosing expects its list.
    await desktop().click(dialog, { x: 50, y: 17 })
  })
  await expect.poll(() => run('pdfinfo', file)).toMatch(/Pages: +[3-9]\n/)
  await expect.poll(() => inPage(page, () => document.title)).toBe('A page that prints others')
})

test('a PDF is written beside the page, with the fonts that lie there', async () => {
  const { page } = await openPrintingPage()
  // The signs, the Chinese characters and the Arabic name call for different scripts in one text,
  // and none of them may lead to a notice.
  const written = await inPage(page, (text) => printing.writePdf(text), '✓ done, ✗ not, 漢字, سمير')
  expect(written).toEqual({ notices: [], lastWord: 'written' })
})

test('cards fill sheets of their own size', async () => {
  const { page } = await openPrintingPage()
  const cards = ['Bollard', 'Ballast', 'Draught', 'Windward', 'Lee'].map((front) => ({ front, back: `${front}?` }))
  await inPage(page, (deck) => printing.printCards(deck, 'landscape-duplex'), { title: 'Harbour', cards })
  await viewOpens(page)
  const file = await printToFile('Harbour-flashcards.pdf')
  // Four cards fit on a side, so five cards take two sheets, each with fronts and backs: four
  // pages. 792 by 612 points are 11 by 8.5 inches, which is letter paper lying on its side.
  await expect.poll(() => run('pdfinfo', file)).toMatch(/Pages: +4\n(?:.*\n)*Page size: +792 x 612 pts/)
  const backs = run('pdftotext', '-f', '2', '-l', '2', '-raw', file, '-')
  // The backs swap places within each row, so that each lies behind its front once the sheet is
  // turned. Bollard and Ballast in the first row become Ballast? and Bollard?, and Draught and
  // Windward become Windward? and Draught?.
  expect(backs.trim().split(/\s+/)).toEqual(['Ballast?', 'Bollard?', 'Windward?', 'Draught?'])
})

test('whoever prints into a file that can’t be written is told', async () => {
  const folders = join(desktop().home, '.config/user-dirs.dirs')
  // Nobody can make a file there.
  writeFileSync(folders, 'XDG_DOCUMENTS_DIR="/proc"\n')
  onTestFinished(() => rmSync(folders))
  const { page } = await openPrintingPage()
  await inPage(page, (content) => printing.printText(content, 'Bill'), '<p>Ten crates of tea</p>')
  await viewOpens(page)
  // No file will appear to wait for, so the closing of the dialog is enough.
  await print(() => true)
  expect(await desktop().window('Layer Test')).toBeDefined()
})

test('whoever prints is told when the page ends before all of it is printed, and not after a dialog that was cancelled', async () => {
  const { page, signalPages } = await openPrintingPage()
  const begin = async () => {
    await inPage(page, (content) => printing.printText(content, 'Balance'), '<p>Ten crates of tea</p>')
    await viewOpens(page)
  }
  await begin()
  // The page is frozen while the dialog still stands and before Print is pressed, so it can't
  // finish its part. The kill that follows then meets a print that has begun and not ended.
  await print(
    () => true,
    async () => signalPages('SIGSTOP'),
  )
  signalPages('SIGKILL')
  // Return would soon be pressed again, and pass for the second half of this press.
  await desktop().answer(await desktop().window('Layer Test'), 'space')

  // The killed page has to be loaded anew, and its host must register again before the second half
  // can print.
  await page.loadFile(join(folder, 'index.html'))
  await expect.poll(() => inPage(page, () => Symbol.for('quendal.print.host') in window)).toBe(true)
  await begin()
  await desktop().activate(await desktop().window('A window'))
  await desktop().press('Return')
  await desktop().answer(await desktop().window('Print'), 'Escape')
  // Listens before the kill, since the event could otherwise pass unheard and the test would wait
  // for ever.
  const ended = new Promise((resolve) => page.once('process-ended', resolve))
  signalPages('SIGKILL')
  await ended
  await page.loadFile(join(folder, 'index.html'))
  // A message about a lost print would stand here as a second window, called 'Layer Test'. After a
  // cancelled dialog nothing was under way, so only the page's own window may be left.
  expect((await desktop().windows()).map(({ title }) => title)).toEqual(['A window'])
})
