/*
 * Sends change receipts through the listener to a small page and reads back what a person would
 * see: the state attributes on elements and the recorded toasts. The effect is loaded once on the
 * real clock, and then each test runs on fake timers with a record id of its own. A test draws its
 * HTML, registers a view with `taskView` where one should read again, sends the change and moves
 * the clock. The durations sit close to the limits of the effect's waits, so a changed constant
 * there shows up here.
 */
import { changePagePerson } from '@quendal/auth/testing/clients'
import type { ToastOptions } from '@quendal/kit/notify'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { settings } from '@quendal/settings'
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { changeMarks, noteChangedFields, receiveReceipt, setChangeEffect, setChangeFallback } from '../listener'
import { genericEffect } from '../listener/generic-effect'
import type { ChangeReceipt } from '../receipts/receipt'
import { bindRecordTypes } from '../record-types'
import type { ReceiptSource } from '../registrations'
import { receiptWith, resetNews, taskView } from '../testing/news'
import {
  effectMisses,
  findRecordElements,
  pageWatchIsOn,
  presses,
  registerRunUndo,
  removalSubject,
  removalsSaid,
  runsSaid,
} from '.'

const page = document.body.appendChild(document.createElement('div'))
const address = location.href
let id = ''
let toasts: unknown[][] = []
let heard: ReturnType<typeof heardConsole>

// The listener loads the effect on first need. This waits for it before `beforeEach` installs fake
// timers, which would stop the polling.
beforeAll(() => vi.waitUntil(genericEffect, { timeout: 60_000 }))
beforeEach(() => {
  vi.useFakeTimers()
  // Announcements and remembered names are kept by record id in slots that outlive a test, so a
  // fresh id keeps one test's notes from silencing the next.
  id = crypto.randomUUID()
  toasts = recordToasts()
  heard = heardConsole()
})
afterEach(() => {
  history.replaceState(null, '', address)
  registerRunUndo(undefined)
  bindRecordTypes(undefined)
  resetNews()
})

/**
 * The async variant lets promises settle between timers. The effect mixes naps with awaited work,
 * so a synchronous advance would leave it stuck halfway.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const show = (html: string) => {
  page.innerHTML = `<main>${html}</main>`
}
function element(selector: string): HTMLElement {
  const found = page.querySelector<HTMLElement>(selector)
  if (!found) throw new Error(`The page has no ${selector}.`)
  return found
}
/** `<tag> <state>` of everything that is in a state. */
const states = () =>
  [...page.querySelectorAll<HTMLElement>('[data-orvek-changed]')].map(
    ({ localName, dataset }) => `${dataset.orvekTableColumnId ?? localName} ${dataset.orvekChanged}`,
  )
/**
 * The header's line break and spaces test how a column title is read. The name cell comes first
 * because the row's text is cut at the first tab or line break, which makes the record's name
 * "Call Ben" and not "Call Ben Monday".
 */
const table = () => `<table><tr><th data-orvek-table-column-id="due"> Due\n on</th></tr><tr data-row-id="${id}">
  <td data-orvek-table-column-id="name">Call Ben</td><td data-orvek-table-column-id="due">Monday</td></tr></table>`
const change = (fields: Partial<ChangeReceipt>, source?: ReceiptSource) =>
  receiveReceipt(receiptWith({ record_id: id, ...fields }), { source })
/**
 * A recorded toast is a list of kind, title and options, so the options are at index 2.
 */
const lastToast = () => toasts.at(-1)?.[2] as ToastOptions

// In each case only the element with the id `yes` may be found. An inner element with the same id
// gives way to the outer one, and `ab` is no match for `a`. In the last case nothing carries the
// id, so rows are found by links: the query is ignored, the second row's first link leads to `b`,
// `//[` is no valid address, and the last link has no row.
test.each([
  ['the outermost', '<p id="yes" data-task-id="a"><b data-record-id="a"></b></p><p data-task-id="ab"></p>', 'a'],
  ['no mention', '<nav><p data-row-id="a"></p></nav><a data-row-id="a"></a><p id="yes" data-item-id="a"></p>', 'a'],
  [
    'an id that reads as a selector',
    `<p data-row-id="b"></p><p id="yes" data-row-id='"],[data-row-id="b'></p>`,
    '"],[data-row-id="b',
  ],
  [
    'a row by its first link',
    '<li id="yes"><a href="/tasks/a?x"></a></li><li><a href="/b"></a><a href="/a"></a></li><li><a href="//["></a></li><a href="/a"></a>',
    'a',
  ],
])('finds %s', (_what, html, recordId) => {
  // The paragraph before `main` carries the id `a` and must not be found, since the search stays
  // inside the main area.
  page.innerHTML = `<p data-record-id="a"></p><main>${html}</main>`
  expect(findRecordElements(recordId).map((found) => found.id)).toEqual(['yes'])
})

test('a record is named by its label, its element, what the page showed lately, or its type', async () => {
  const { unregister } = taskView()
  // The hidden text must not become the name. The 81 letters are one over the limit of 80, so 79
  // stay and the ellipsis takes the last place.
  show(`<p data-record-id="${id}"><i hidden>Menu</i><b> ${'n'.repeat(81)}\n</b></p>`)
  const receipt = receiptWith({ record_id: id, record_type: 'sales.order_line' })
  expect(removalSubject({ ...receipt, label: 'Given' }, element('p'))).toBe('Given')
  expect(removalSubject(receipt, element('p'))).toBe(`${'n'.repeat(79)}…`)
  element('p').ariaLabel = ' Order 7 '
  // Drawing the element started the 200 ms wait for a snapshot, which therefore reads the label
  // set in the meantime. After that the element can go and its name is still known.
  await pass(200)
  show('')
  expect(removalSubject(receipt)).toBe('Order 7')
  // A change of person empties the remembered names, so only the record type is left to name it.
  await changePagePerson('ben')
  expect(removalSubject(receipt)).toBe('Sales order line')
  show(`<p data-record-id="${id}">Order 8</p>`)
  await pass(200)
  show('')
  expect(removalSubject(receipt)).toBe('Order 8')
  // A remembered name counts while it is younger than 15 000 ms, so it has expired here.
  await pass(15_000)
  expect(removalSubject(receipt)).toBe('Sales order line')
  expect(pageWatchIsOn()).toBe(true)
  unregister()
  expect(pageWatchIsOn()).toBe(false)
})

describe('a removal', () => {
  beforeEach(() => show(table()))

  // Undo needs both a run id and a record that is not gone for good, so the second and third cases
  // lack it. A record that is gone has no archive to open either. A removal from elsewhere is
  // hidden without a notice.
  test.each([
    ['own-run', { run_id: 'r' }, ['Archived', 'Call Ben', 'Open Archived', 'Undo']],
    ['page-write', {}, ['Archived', 'Call Ben', 'Open Archived', undefined]],
    ['own-run', { run_id: 'r', gone: true }, ['Deleted', 'Call Ben', undefined, undefined]],
    ['elsewhere', { run_id: 'r' }, undefined],
  ] as const)('from %s with %j dims, hides and is announced as %j', async (source, fields, notice) => {
    registerRunUndo(async () => {})
    taskView()
    await change({ operation: 'deleted', ...fields }, source)
    // One millisecond before the row is hidden it must still be dimmed. The long wait after that
    // shows that the hidden state, unlike the others, never runs out.
    await pass(2499)
    expect(states()).toEqual(['tr gone'])
    await pass(60_000)
    expect(getComputedStyle(element('[data-row-id]')).display).toBe('none')
    const said = toasts[0] && [
      toasts[0][1],
      lastToast().description,
      lastToast().cancel?.label,
      lastToast().action?.label,
    ]
    expect(said).toEqual(notice)
  })

  test('whose re-read fails takes the dim off', async () => {
    taskView({ reread: () => Promise.reject(new Error(states().join())) })
    await change({ operation: 'deleted' })
    // The dim would run out by itself only after 5500 ms, so its absence at 3000 ms comes from the
    // failed read. The time is also past the 2500 ms at which a notice would have come.
    await pass(3000)
    expect({ states: states(), toasts }).toEqual({ states: [], toasts: [] })
  })

  test('whose page effect is late and then shows nothing is still shown', async () => {
    taskView()
    setChangeEffect(() => new Promise((resolve) => setTimeout(resolve, 1000)))
    // The page effect answers only when the fake clock moves. The 3500 ms cover its 1000 ms and
    // the 2500 ms before the row is hidden.
    void change({ operation: 'deleted' })
    await pass(3500)
    expect(states()).toEqual(['tr removed'])
  })

  const pressThatSays = (run: string, ms: number, ids?: string[]) => {
    // The effect asks who has announced the removal 2500 ms after the page has read again, so `ms`
    // counts from that question.
    const press = new Promise((resolve) => setTimeout(resolve, 2500 + ms)).then(() => {
      runsSaid().set(run, Date.now())
      presses().delete(press)
    })
    presses().set(press, { ids })
  }

  // The limits are tested from both sides. A note exactly 60 000 ms old is no longer recent. A
  // press on other records is waited for during 1000 ms, so 900 is in time and 1100 is not. One
  // that touches this record gets 5000 ms, so 4900 is in time. A notice that never reports being
  // shown counts as unsaid after 5000 ms.
  test.each<[string, (run: string) => unknown, number]>([
    ['a view said it', () => removalsSaid().set(id, { at: Date.now() }), 0],
    ['a view said it a minute ago', () => removalsSaid().set(id, { at: Date.now() - 60_000 }), 1],
    ["a view's notice never showed", () => removalsSaid().set(id, { at: Date.now(), shown: new Promise(() => {}) }), 1],
    ['some press says the run soon', (run) => pressThatSays(run, 900), 0],
    ['some press says the run late', (run) => pressThatSays(run, 1100), 1],
    ['a press on this record says it late', (run) => pressThatSays(run, 4900, [id]), 0],
  ])('is announced once at most: %s', async (_what, prepare, notices) => {
    const run_id = crypto.randomUUID()
    taskView()
    prepare(run_id)
    await change({ operation: 'deleted', run_id })
    await pass(10_000)
    expect(toasts).toHaveLength(notices)
  })

  test('leads to the archive of its kind', async () => {
    const open = vi.spyOn(window, 'open').mockReturnValue({} as Window)
    // The kind holds spaces and an ampersand, which would cut the query short if they were not
    // encoded.
    bindRecordTypes({ recordTypeForTable: () => null, archivedKindOf: (type) => `${type}s & more` })
    taskView()
    await change({ operation: 'deleted' })
    await pass(2500)
    lastToast().cancel?.onClick()
    expect(open.mock.calls[0]?.[0]).toBe(`${settings.web}/archive?kind=tasks%20%26%20more`)
  })

  test.each([
    ['succeeds', async () => ({ ok: true }), true],
    ['throws', () => Promise.reject(new Error('down')), false],
    ['is refused', async () => ({ ok: false }), false],
  ])('with an Undo that %s', async (_how, undo, isUndone) => {
    const run_id = crypto.randomUUID()
    registerRunUndo(undo)
    const { read } = taskView()
    await change({ operation: 'deleted', run_id, label: 'Call' })
    await pass(2500)
    await lastToast().action?.onClick()
    await pass(4000)
    // The first toast is the removal's own notice and is left out. A successful undo makes the
    // view read a second time and tints the row again, while a failed one leaves it hidden and
    // says so.
    expect({ states: states(), reads: read.length, toasts: toasts.slice(1) }).toEqual(
      isUndone
        ? { states: ['tr tint'], reads: 2, toasts: [] }
        : { states: ['tr removed'], reads: 1, toasts: [['error', 'Undo failed', { description: 'Call' }]] },
    )
    // `String` turns a missing entry into text, so the failing cases need no list in the storage.
    expect(String(localStorage.getItem('quendal.change-effect.undone-runs')).includes(run_id)).toBe(isUndone)
  })
})

describe('a change', () => {
  // A field without a cell falls back to the whole row. A page write that names no fields shows
  // nothing, and neither does a change from elsewhere whose fields come only with the receipt.
  test.each([
    ['own-run', ['due'], ['due cell']],
    ['own-run', ['unshown'], ['tr tint']],
    ['page-write', ['due'], ['due cell']],
    ['page-write', [], []],
    ['elsewhere', ['due'], []],
  ] as const)('from %s of the fields %j shows as %j after the redraw, for 10.4 s', async (source, fields, shown) => {
    show(table())
    taskView()
    await change({ detail: { fields } }, source)
    await pass(500)
    expect(states()).toEqual([])
    // This stands for the view's redraw. The 500 ms before it show that the tint waits for new
    // content and does not light up the old value.
    element('td:last-child').textContent = 'Friday'
    await pass(20)
    expect(states()).toEqual(shown)
    // The wash has an alpha of 0.22. It lies on the cells even when the row has the state, so the
    // same cell can be checked in each case.
    const isWashed = getComputedStyle(element('td:last-child')).backgroundImage.includes('0.22')
    expect(isWashed).toBe(shown.length > 0)
    // The tint holds for 8000 ms and fades for 2000, and its state stays 400 ms longer.
    await pass(10_400)
    expect(states()).toEqual([])
  })

  test('made elsewhere tints the cells that a view found changed, and marks them by their titles', async () => {
    show(table())
    // The view itself reports the changed field while it reads again, which is what lets a change
    // from elsewhere reach the cell.
    taskView({ reread: () => noteChangedFields(id, ['due']) })
    await change({}, 'elsewhere')
    await pass(420)
    expect(states()).toEqual(['due cell'])
    expect(changeMarks()[0]?.receipt.detail?.fields).toEqual([{ key: 'due', label: 'Due on' }])
  })

  test('fades out before its state comes off', async () => {
    show(table())
    taskView()
    await change({})
    await pass(2020)
    const washAt = (ms: number) => {
      // CSS animations do not follow the fake clock, so their time is set by hand: 7900 is just
      // before the 8000 ms hold ends, and 10 000 is the end of the fade.
      for (const animation of element('[data-row-id]').getAnimations()) animation.currentTime = ms
      return getComputedStyle(element('td')).backgroundImage
    }
    expect(washAt(7900)).toContain('0.22')
    expect(washAt(10_000)).not.toMatch(/\/ 0\.\d/)
  })

  // Only the element that holds the focused text field is skipped; the other one with the same id
  // is tinted. A checkbox takes no typing, so its focus protects nothing.
  test.each([
    ['leaves alone the element in which the person types', 'text', ['li tint']],
    ['shows in the element whose box they have ticked', 'checkbox', ['p tint', 'li tint']],
  ])('%s', async (_what, type, tinted) => {
    show(`<p data-record-id="${id}"><input type="${type}"></p><li data-record-id="${id}"></li>`)
    element('input').focus()
    taskView()
    await change({})
    await pass(2020)
    expect(states()).toEqual(tinted)
  })

  test("on the record's own page tints what is drawn anew", async () => {
    // No element carries the id here. The address names the record, so what is redrawn on the page
    // stands for it.
    history.replaceState(null, '', `?task=${id}`)
    show('<section><h1>Call Ben</h1><p>Monday</p></section>')
    taskView()
    await change({})
    element('p').textContent = 'Friday'
    // Bare text added to the section must not tint the section as a whole.
    element('section').append('Saved')
    await pass(200)
    expect(states()).toEqual(['p tint'])
  })

  test('that no view reads again is pointed at', async () => {
    show(table())
    // No view is registered in this test, so there is no redraw to wait for, and the row is tinted
    // as it stands.
    setChangeFallback(() => true)
    void change({})
    await pass(500)
    expect(states()).toEqual(['tr tint'])
  })
})

describe('a new record', () => {
  test('slides in when it shows up', async () => {
    show('')
    taskView()
    await change({ operation: 'created', label: 'Call' })
    // The effect is still waiting for the record at 2900 ms. The next test shows that by 3000 ms
    // it has given up and sends a notice.
    await pass(2900)
    show(table())
    await pass(1000)
    expect({ states: states(), toasts }).toEqual({ states: ['tr new'], toasts: [] })
  })

  test('is announced by its label when it never does, and the miss is logged once', async () => {
    show('')
    // Misses are counted by record type and path, so a type that the other tests do not use starts
    // from its own count.
    taskView({ recordType: 'note' })
    // The third change has no label. It adds to the misses but sends no toast, which is why three
    // misses go with two notices and one warning.
    for (const fields of [{ label: 'Call' }, { label: 'Back', detail: { change: 'restored' } }, {}]) {
      await change({ record_type: 'note', operation: 'created', ...fields })
    }
    await pass(3000)
    expect(toasts).toEqual([
      ['info', 'Added', { id: `orvek-added-${id}`, description: 'Call', duration: 4000 }],
      ['info', 'Restored', expect.objectContaining({ description: 'Back' })],
    ])
    expect({ misses: effectMisses().get(`note ${location.pathname}`), warnings: heard.warn.length }).toEqual({
      misses: 3,
      warnings: 1,
    })
  })
})
