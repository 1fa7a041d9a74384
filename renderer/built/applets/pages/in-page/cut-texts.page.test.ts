import { expect, test } from 'vitest'
import { inert, inertBeginning, phrases } from '../testing/inert'
import { tellCutTextsAnew } from './cut-texts'

const LONG = 'It is a long note, of which the page shows no more than how it begins.'
const OPEN = [
  `<div>${LONG}</div>`,
  `<table><tr><td>${LONG}</table>`,
  `Tea <b title='${LONG}'>Tea</b>`,
  `See the prices of the tea of today: <b class>${LONG}</b>`,
]

/** The rows of a page that shortens them, as far as they stand beside each other. */
function rowsOf(notes: readonly string[], withEndedRows = (html: string) => html): number {
  const rows = notes.map((note) => `<div>${note.slice(0, 40)}…</div>`)
  return new DOMParser().parseFromString(withEndedRows(rows.join('')), 'text/html').body.children.length
}

const lists = OPEN.map((note) => [inert(note), 'Ann', "Bob's"])
const before = lists.map((rows) => rowsOf(rows))
const withEndedRows = tellCutTextsAnew(inertBeginning, phrases)

test('a row ends where its page ends it, also where that shortens its text', () => {
  expect(before.filter((count) => count === 3)).toEqual([])
  expect(lists.map((rows) => rowsOf(rows, withEndedRows))).toEqual(OPEN.map(() => 3))
})

test('what a page cuts is what it was, as many count its signs, and looks the same where it is put together again', () => {
  const note = inert(OPEN[0] ?? '')
  const lines: string[] = []
  for (let rest = note; rest; rest = rest.slice(lines.at(-1)?.length)) lines.push(rest.slice(0, 40))
  expect(lines.join('')).toBe(note)
  const marked = `<li>${note.slice(0, 20)}<mark>${note.slice(20, 24)}</mark>${note.slice(24)}</li>`
  expect(withEndedRows(marked)).toBe(marked)
})
