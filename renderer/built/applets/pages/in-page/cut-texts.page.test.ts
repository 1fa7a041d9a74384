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
function rowsOf(notes: readonly string[]): number {
  const rows = notes.map((note) => `<div>${note.slice(0, 40)}…</div>`)
  return new DOMParser().parseFromString(rows.join(''), 'text/html').body.children.length
}

test('a row ends where its page ends it, also where that shortens its text', () => {
  const lists = OPEN.map((note) => [inert(note), 'Ann', "Bob's"])
  const allRows = OPEN.map(() => 3)
  expect(lists.map(rowsOf).filter((count) => count === 3)).toEqual([])
  tellCutTextsAnew(inertBeginning, phrases)
  expect(lists.map(rowsOf)).toEqual(allRows)
})

test('what such a text begins with stays as it is, where it ends by itself, and so does that of the page', () => {
  const [note, own] = [`<p>Dear <b>Ada</b>,<br>${LONG}`, `<div>${LONG}</div>`.replace('It', 'This')]
  expect([inert(note).slice(0, 40), own.slice(0, 40)]).toEqual([
    '<p>Dear <b>Ada</b>,<br>It is a long note',
    '<div>This is a long note, of which the p',
  ])
})
