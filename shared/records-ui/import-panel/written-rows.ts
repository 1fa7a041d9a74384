/*
 * Turns a decided import job into the rows to send, together with a list of the cells emptied on
 * the way. Refused texts and unread dates are gathered first, then lookups by header are built for
 * dates, numbers, choices and links, and each cell passes through the first that applies. The work
 * is a generator that yields between groups of rows, so its runner can pause it. Lines are counted
 * in arranged rows until the very end, when they become lines of the source.
 */
import { ROWS_READ_PER_STEP, type Steps } from '@quendal/kit/run-in-slices'
import { fieldKind } from '@quendal/records/field-kinds'
import { isWrittenIn } from '../import-runs'
import { answerNumberReader, choiceSpeller, NUMBER_KINDS, numberText } from '../typed-values'
import { rowsToWrite } from './arrange-rows'
import { choicesOf, newCurrencyOf } from './column-kinds'
import type { ImportJob, NameIndexes } from './import-job'
import { type CellRefusal, judgeImportValue, spellingFor } from './judge-column'
import { DEFAULT_LINK_CHOICES, linkedCell } from './linked-names'
import { type ImportRow, NAME_HEADER } from './plan'

/** How the cells of columns of numbers are read, by header. */
function numberReaders(job: ImportJob): ReadonlyMap<string, (text: string) => unknown> {
  const { rows } = job.arranged
  const added = [...job.kinds].flatMap(([header, kind]) => {
    if (!NUMBER_KINDS.includes(kind)) return []
    // A missing cell counts as empty, so `cells` stays as long as `rows` and matches it index by
    // index.
    const cells = rows.map((row) => row[header] ?? '')
    const column = kind === 'currency' ? job.columns.find((one) => one.header === header) : undefined
    return [[header, answerNumberReader(cells, rows, column && newCurrencyOf(column, cells))] as const]
  })
  const mapped = job.verdicts.flatMap(({ header, field }) => {
    if (!NUMBER_KINDS.includes(fieldKind(field))) return []
    const spelling = spellingFor(field, header, rows)
    const read = (text: string) => {
      const { value, refusal } = judgeImportValue(field, text, {}, spelling)
      // A refused text reads as undefined, so numberText gets no value for it from this reader.
      return refusal === undefined ? value : undefined
    }
    return [[header, read] as const]
  })
  // Mapped columns come last, so their entry wins if a header stands in both lists.
  return new Map([...added, ...mapped])
}

/** How the cells of columns of choices are spelled, by header. */
function choiceSpellers(job: ImportJob): ReadonlyMap<string, (text: string) => string> {
  const added = [...job.kinds].flatMap(([header, kind]) => {
    if (kind !== 'select' && kind !== 'multi_select') return []
    const cells = job.arranged.rows.map((row) => row[header] ?? '')
    return [[header, choiceSpeller(choicesOf(kind, cells), kind === 'multi_select')] as const]
  })
  // The new choices are handed over with the field's own, so the speller knows both. Verdicts
  // without choices get no speller.
  const mapped = job.verdicts.flatMap(({ header, field, choices, newChoices }) =>
    choices ? [[header, choiceSpeller([...choices, ...newChoices], fieldKind(field) === 'multi_select')] as const] : [],
  )
  return new Map([...added, ...mapped])
}

interface WrittenRows {
  readonly rows: readonly ImportRow[]
  readonly setAside: readonly CellRefusal[]
}

/** The rows as they are sent, and the cells that were emptied in them. */
export function* writtenRows(job: ImportJob, names: NameIndexes): Steps<WrittenRows> {
  const { arranged, arrangement, leftOut, titleFromLink } = job
  const headers = job.columns.map(({ header }) => header).filter((header) => !leftOut.has(header))
  const isWritten = isWrittenIn(arrangement)
  const setAside: CellRefusal[] = []
  const refused = new Map<string, ReadonlySet<string>>()
  // Without setsAside, `refused` stays empty, and cellOf passes these cells on to the readers
  // instead of emptying them.
  if (job.setsAside) {
    for (const { header, refusals } of job.verdicts) {
      refused.set(header, new Set(refusals.map(({ raw }) => raw)))
      setAside.push(...refusals.filter(({ line }) => isWritten(line - 1)))
    }
  }
  const dates = new Map(job.dates.map((date) => [date.header, { ...date, unreadTexts: new Set(date.read.unread) }]))
  for (const { header, unread, unreadTexts, withTime } of dates.values()) {
    if (unread !== 'empty') continue
    const why = withTime ? 'not a date and time' : 'not a date'
    for (const [index, row] of arranged.rows.entries()) {
      const raw = row[header] ?? ''
      // Keeps a cell that the verdicts already set aside from being listed a second time as an
      // unread date.
      const isKnown = refused.get(header)?.has(raw.trim())
      if (unreadTexts.has(raw) && isWritten(index) && !isKnown) setAside.push({ header, line: index + 1, raw, why })
    }
  }
  const links = new Map(job.links.map((link) => [link.header, link.field]))
  const numbers = numberReaders(job)
  const spellers = choiceSpellers(job)

  function cellOf(header: string, text: string): string {
    // Comes before the readers, so a refused text is emptied whatever its column's kind. The match
    // is by trimmed text, not by line, so equal texts in the column are emptied together.
    if (refused.get(header)?.has(text.trim())) return ''
    const date = dates.get(header)
    // A text without a reading is emptied only under 'empty'; under another choice it goes out as
    // it stands.
    if (date) return date.read.readings.get(text) ?? (date.unread === 'empty' ? '' : text)
    const readNumber = numbers.get(header)
    if (readNumber) return numberText(text, readNumber)
    const spelled = spellers.get(header)
    if (spelled) return spelled(text)
    const field = links.get(header)
    const choices = job.linkChoices.get(field?.key ?? '') ?? DEFAULT_LINK_CHOICES
    return field ? linkedCell(text, field, names.get(header), choices) : text
  }
  const rows: ImportRow[] = []
  for (const { row } of rowsToWrite(arranged, arrangement)) {
    // Also yields before the first row, as the count is then 0.
    if (rows.length % ROWS_READ_PER_STEP === 0) yield
    const cells = headers.map((header) => [header, cellOf(header, row[header] ?? '')] as const)
    // The name is read from the row itself and not through cellOf, so it keeps the original words
    // even when that column is left out. Standing last, it wins over a column with the same
    // header.
    const name = titleFromLink === undefined ? [] : [[NAME_HEADER, (row[titleFromLink] ?? '').trim()] as const]
    rows.push(Object.fromEntries([...cells, ...name]))
  }
  const lineOf = (line: number) => arranged.lines[line - 1]?.[0] ?? line
  return { rows, setAside: setAside.map((cell) => ({ ...cell, line: lineOf(cell.line) })) }
}
