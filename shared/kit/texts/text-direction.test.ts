import { expect, test } from 'vitest'
import { inQuotes, sideBySide } from './text-direction'

/** What people see for the marks that keep a text apart. */
const marked = (text: string) => text.replaceAll('\u2068', '[').replaceAll('\u2069', ']')

test.for<[told: string, parts: Parameters<typeof sideBySide>[0], line: string]>([
  ['Arabic names', ['غرفة 12', 'غرفة 13'], '[غرفة 12] · [غرفة 13]'],
  ['an amount beside a Hebrew name', ['חדר 5', '-€500.00', ''], '[חדר 5] · [-€500.00]'],
  ['a name alone', ['غرفة 12', undefined, false], '[غرفة 12]'],
  ['Latin names', ['Room 12', 'AB-12/7'], 'Room 12 · AB-12/7'],
])('in one line, %s are read one after the other', ([, parts, line]) => expect(marked(sideBySide(parts))).toBe(line))

test('a name in quotation marks turns round nothing that follows it', () =>
  expect([`${inQuotes('منى')} (3)`, inQuotes('Mona')].map(marked)).toEqual(['“[منى]” (3)', '“Mona”']))
