/*
 * Runs `attachStoredCss` on real elements with an engine so simple that the text of the sheet
 * tells which classes were compiled, and in which order. Changes to the markup reach the
 * attachment through a `MutationObserver`, which reports later, so the tests poll instead of
 * looking at once.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { type AttachOptions, attachStoredCss, type StoredCssEngine } from '.'

const engine: StoredCssEngine = { build: (classes) => [...classes].map((name) => `.${name}{}`).join('') }

const stops: (() => void)[] = []
afterEach(() => {
  // `splice(0)` empties the list as it hands it over, so the next test does not stop these
  // attachments again.
  for (const stop of stops.splice(0)) stop()
})

function attach(markup: string, options: Partial<AttachOptions> = {}) {
  const root = document.createElement('div')
  root.innerHTML = markup
  document.body.append(root)
  const attachment = attachStoredCss(root, { engine, ...options })
  stops.push(attachment.stop, () => root.remove())
  // Looked up anew at each call, so that a poll sees sheets that came or went in the meantime.
  const sheets = () => [...document.querySelectorAll('style[data-orvek-stored-css-sheet]')]
  return { root, attachment, sheets, css: () => sheets().map(({ textContent }) => textContent) }
}

test('compiles what no sheet covers, also when it comes later', async () => {
  const load = vi.fn(async () => engine)
  const { root, css } = attach('<p class="a b"><svg class="a"></svg></p>', {
    engine: load,
    covered: () => new Set(['a']),
  })
  await expect.poll(css).toEqual(['.b{}'])
  root.insertAdjacentHTML('beforeend', '<i><b class="a c"></b></i>')
  await expect.poll(css).toEqual(['.b{}.c{}'])
  root.querySelector('p')?.classList.add('d')
  await expect.poll(css).toEqual(['.b{}.c{}.d{}'])
  // Three rebuilds needed classes, yet the engine was asked for once and then kept.
  expect(load).toHaveBeenCalledTimes(1)
})

test('an engine that nothing needs is never loaded', async () => {
  const load = vi.fn(async () => engine)
  const covered = new Set(['a'])
  // With the value `tree` the mark also covers what is inside, so `b` and the later `c` count as
  // static. Only the paragraph added outside it brings a class to `classes`, and that one is
  // covered.
  const { root, attachment } = attach('<p class="a" data-orvek-static-classes="tree"><i class="b"></i></p>', {
    engine: load,
    covered: () => covered,
  })
  root.querySelector('i')?.classList.add('c')
  root.append(document.createElement('p'))
  root.lastElementChild?.classList.add('a')
  await expect.poll(() => [...attachment.classes]).toEqual(['a'])
  expect(load).not.toHaveBeenCalled()
})

test('static classes are compiled where their marks do not hold', async () => {
  const { css } = attach('<p class="a" data-orvek-static-classes><i class="b"></i></p>', {
    staticMarksHold: () => false,
  })
  // A mark without a value holds for its own element alone. So `b` is an ordinary class and comes
  // first, and the static `a` is added after it.
  await expect.poll(css).toEqual(['.b{}.a{}'])
})

test('a stopped attachment leaves nothing behind, and an engine that comes too late compiles nothing', async () => {
  const { promise, resolve } = Promise.withResolvers<StoredCssEngine>()
  const { root, attachment, sheets } = attach('<p class="a"></p>', { engine: () => promise })
  expect(root.hasAttribute('data-orvek-stored-css')).toBe(true)
  attachment.stop()
  resolve(engine)
  // The attachment began to wait for this promise before the test did, so its own continuation has
  // already run when the checks below are made.
  await promise
  expect([root.hasAttribute('data-orvek-stored-css'), sheets(), attachment.compiledOnDemand.size]).toEqual([
    false,
    [],
    0,
  ])
})

test('an engine that cannot be had is told', async () => {
  const onError = vi.fn()
  // The rejection is a bare string, which must reach `onError` wrapped in an `Error`.
  attach('<p class="a"></p>', { engine: () => Promise.reject('offline'), onError })
  await expect.poll(() => onError.mock.calls).toEqual([[new Error('offline')]])
})
