/*
 * Runs the print window's code in a real engine, with an iframe in the place of the opened window,
 * so that writing, loading and layout are real while printing, closing and saving are only
 * recorded. Each test calls `playWindow` before it prints, since that is what `window.open` then
 * answers. Tests that count prints use fake timers to get past the waiting times at once.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import {
  fitTextScript,
  mathStylesheet,
  openPrintWindow,
  printPageHtml,
  registerPrintHost,
  reservePrintWindow,
  withMathStylesheet,
} from '.'

/** Plays the window that a browser opens; `null` plays a browser that opens none. */
function playWindow(refused?: null) {
  const frame = document.createElement('iframe')
  frame.style.width = '600px'
  document.body.append(frame)
  onTestFinished(() => frame.remove())
  const opened = frame.contentWindow as Window
  const print = vi.fn()
  const close = vi.fn()
  // Set on the frame's window itself, where they outlast the writing of a new page into its
  // document.
  Object.assign(opened, { print, close })
  vi.spyOn(window, 'open').mockReturnValue(refused === undefined ? opened : refused)
  return { opened, print, close, button: (name: string) => opened.document.querySelector<HTMLElement>(name) }
}

/**
 * The file names of links that were clicked, which is how a download shows here. The click is
 * replaced, so nothing is really saved.
 */
let saved: string[]
beforeEach(() => {
  saved = []
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download)
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * `querySelector` is left out, because `button` above calls it straight on the document.
 */
const HIDING = ['open', 'write', 'close', 'querySelectorAll', 'readyState', 'defaultView']
  .map((name) => `<img name="${name}">`)
  .join('')

test('the buttons of a page work in its window, also when names in it hide those of the document', () => {
  vi.useFakeTimers()
  const { print, close, button } = playWindow()
  const own = '<button id="own" onclick="return window.print()">Own</button>'
  expect(openPrintWindow(printPageHtml(HIDING + own))).toBe('opened')
  // Written twice, the second page meets the names of the first.
  openPrintWindow(printPageHtml(HIDING + own))
  button('.print-btn-primary')?.click()
  button('.print-btn-secondary')?.click()
  expect([print.mock.calls.length, close.mock.calls.length]).toEqual([1, 1])
  // With its `return` the handler is neither of the two that are known, so it stays as it was.
  expect(button('#own')?.getAttribute('onclick')).toBe('return window.print()')
  // Goes past the longest wait of 5000 ms: a page that is only opened must not print by itself.
  vi.advanceTimersByTime(10_000)
  expect(print).toHaveBeenCalledTimes(1)
})

// The third page loses its script before it is written, and the window prints once in its stead.
test.for([
  ['a reserved window', () => reservePrintWindow().write('<p>a</p>'), 1],
  ['one that is asked not to', () => reservePrintWindow().write('<p>a</p>', { autoPrint: false }), 0],
  ['a page that would print itself', () => openPrintWindow('<p>a</p><script>window.print()</script>'), 1],
] as const)('%s prints by itself this often: %#', async ([, print, times]) => {
  vi.useFakeTimers()
  const played = playWindow()
  expect(print()).toBe('opened')
  // Passes both the 250 ms after loading and the limit of 5000 ms, so a second print from the
  // other timer would be counted.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(played.print).toHaveBeenCalledTimes(times)
})

test('a reserved window says that it waits, and when it is closed before its page comes, the page is saved', () => {
  const { opened } = playWindow()
  const target = reservePrintWindow('Q3:  Sales / Costs')
  expect(opened.document.body.textContent).toContain('Preparing the document for print…')
  // `closed` can only be read, so it is defined anew instead of assigned.
  Object.defineProperty(opened, 'closed', { value: true })
  // `blocked` is settled when the window is reserved, and stays false although the window is gone
  // by now.
  expect([target.blocked, target.write('<p>a</p>'), saved]).toEqual([false, 'downloaded', ['q3-sales-costs.html']])
})

test('without a window the page is saved under its title, and never under none', () => {
  playWindow(null)
  expect(reservePrintWindow().blocked).toBe(true)
  // The title '/' leaves nothing for a file name, so the name falls back to 'print'.
  expect([openPrintWindow('a'), openPrintWindow('a', '/'), openPrintWindow('a', 'Two  Words')]).not.toContain('opened')
  expect(saved).toEqual(['print.html', 'print.html', 'two-words.html'])
})

test('a host gets every page; one that throws leaves it to the window', () => {
  const { error } = heardConsole()
  const { opened } = playWindow()
  const host = vi.fn().mockRejectedValueOnce(new Error('Late'))
  onTestFinished(registerPrintHost(host))
  // A host that fails later has still taken the page, so the outcome is 'opened'. Reserving with a
  // host opens no window and doesn't call the host yet.
  expect([openPrintWindow('<p>a</p>', 'A'), reservePrintWindow('B').blocked]).toEqual(['opened', false])
  expect([host.mock.calls, opened.document.body.textContent]).toEqual([[['<p>a</p>', { title: 'A' }]], ''])

  host.mockImplementationOnce(() => {
    throw new Error('Broken')
  })
  openPrintWindow('<p>b</p>')
  // The test never waits, so the message about the late failure above hasn't been logged at this
  // point.
  expect([opened.document.body.textContent, error]).toEqual([
    'b',
    [expect.stringContaining('the print window instead')],
  ])
})

test('a text shrinks until it fits, and then stays as it is', async () => {
  const { opened } = playWindow()
  const text = (id: string, words: string) =>
    `<div style="width: 200px; height: 60px; font: 24px/1.2 sans-serif"><p id="${id}" style="margin: 0">${words}</p></div>`
  // All start at 24px, which is 18pt. In a box 60px high the first fits at once, the second after
  // some steps, and the third not even at 6pt, where the shrinking stops.
  const html = text('short', 'Tea') + text('long', 'Tea and more '.repeat(12)) + text('endless', 'Tea '.repeat(999))
  openPrintWindow(printPageHtml(html + fitTextScript(['p']), '', '* { max-width: none }'))
  const sizes = () =>
    ['short', 'long', 'endless'].map((id) =>
      Number.parseFloat(opened.document.getElementById(id)?.style.fontSize ?? ''),
    )
  // The fitting starts from a timer, so its result is polled for. One run shrinks all texts before
  // it returns, so when the endless one is at 6 the others are done.
  await expect.poll(() => sizes()[2]).toBe(6)
  const [short, long = 0] = sizes()
  expect(short).toBe(18)
  expect(long > 6 && long < 18).toBe(true)
  // The fitting lets a text stand out by one pixel, hence 61 for a box of 60.
  expect(opened.document.getElementById('long')?.offsetHeight).toBeLessThanOrEqual(61)
})

test('only a page with formulas carries their styles and fonts, and once', () => {
  const page = printPageHtml('<span class="katex">x</span>')
  const styled = withMathStylesheet(page)
  expect(styled).toContain(`${mathStylesheet}\n</style>\n</head>`)
  expect(mathStylesheet).toMatch(/^\/\* KaTeX \d+\.\d+\.\d+ \*\/[\s\S]*url\("data:font\/woff2;base64,/)
  expect(mathStylesheet).not.toMatch(/url\((?!"data:)/)
  // The first line of the sheet marks a page that has it, so a second call changes nothing.
  expect(withMathStylesheet(styled)).toBe(styled)
  expect(withMathStylesheet('<p>katex</p>')).toBe('<p>katex</p>')
  // Without a `</head>` the sheet goes to the very front.
  expect(withMathStylesheet('<i class="katex">')).toMatch(/^<style data-orvek-math>/)
})
