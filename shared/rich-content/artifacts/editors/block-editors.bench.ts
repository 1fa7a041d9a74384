/*
 * Measures how the time to parse and serialize a block grows with its length, once for well-formed
 * blocks of many rows and once for texts that repeat one scrap. Each measurement compares a text
 * with one about ten times as long, so a ratio near 10 means linear growth and one near 100 means
 * quadratic. In both parts a first run at the short length is thrown away, so that the compared
 * runs start on warmed-up code.
 */
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { isRefusal } from './'
import { type ControlModel, rowsAt } from './definition'
import { EDITORS } from './testing/all-editors'

const list = (count: number, separator: string, write: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => write(index)).join(separator)

/**
 * Each level doubles the leaves: depth 2 gives 4 actions below 3 questions.
 */
const node = (depth: number): string =>
  depth === 0 ? '{"action": "a"}' : `{"question": "q", "yes": ${node(depth - 1)}, "no": ${node(depth - 1)}}`

const delimited = (delimiter: string) => (rows: number) =>
  `a${delimiter}b\n${list(rows, '\n', (index) => `${index}${delimiter}b`)}`

/**
 * Keyed by editor type, because the name is also what the editor is looked up by.
 */
const TEXTS: Readonly<Record<string, (rows: number) => string>> = {
  chart: (rows) => `{"x": "x", "data": [${list(rows, ',\n', (index) => `{"x": "a", "y": ${index}}`)}]}`,
  table: (rows) => `|a|b|\n|-|-|\n${list(rows, '\n', (index) => `|${index}|b|`)}`,
  csv: delimited(','),
  tsv: delimited('\t'),
  questionnaire: (rows) => list(rows, '\n\n', (index) => `## Q${index + 1}: a\nType: b`),
  math_problem: (rows) =>
    `{"math_problem": {"solutions": [${list(rows, ',\n', () => '{"task": "a", "steps": [{"title": "b"}]}')}]}}`,
  comparison_table: (rows) =>
    `{"items": ["a"], "criteria": [${list(rows, ',\n', (index) => `{"name": "a", "values": [${index}]}`)}]}`,
  map: (rows) => `[${list(rows, ',\n', (index) => `{"label": "a", "lat": ${index}, "lng": 1}`)}]`,
  progress_tracker: (rows) => list(rows, '\n', () => '- [ ] a {high}'),
  // A tree grows by whole levels, so the depth is rounded: 2,048 rows give depth 11 and 2,048
  // leaves, but 20,480 give depth 14 and 16,384. The ratio here therefore compares about eight
  // times the nodes, not ten.
  decision_tree: (rows) => `{"root": ${node(Math.round(Math.log2(rows)))}}`,
  stats: (rows) => `[${list(rows, ',\n', (index) => `{"label": "a", "value": ${index}}`)}]`,
  tasks: (rows) => list(rows, '\n', () => '- [ ] a'),
}

/** Opens the fields, changes every value that is a text, and moves the last row to the top. */
function edit(type: string, text: string) {
  const editor = EDITORS.get(type)
  const model = editor?.parse(text)
  if (!editor || !model || isRefusal(model)) throw new Error(`The ${type} has no fields.`)
  // A block may have several lists, as a table has columns and then rows; the last one is taken.
  const key = editor.fields(model).findLast(({ kind }) => kind === 'rows')?.key ?? ''
  const changed = rowsAt(model, key).map(
    (row): ControlModel =>
      Object.fromEntries(Object.entries(row).map(([name, value]) => [name, value === 'a' ? 'changed' : value])),
  )
  editor.serialize({ ...model, [key]: changed }, text)
  // Starts again from the parsed text, not from the text just written. Rows 0, 1, 2 become 2, 0,
  // 1, so each row changes its place.
  editor.serialize({ ...model, [key]: [...changed.slice(-1), ...changed.slice(0, -1)] }, text)
}

benchmark('Blocks of many rows', async (row) => {
  for (const [type, write] of Object.entries(TEXTS)) {
    const time = (rows: number) => {
      const text = write(rows)
      return timeOf(() => edit(type, text), 5)
    }
    await time(2_048)
    const short = await time(2_048)
    row(`${type}: time for ten times the rows`, ratio(await time(20_480), short), 'about 10×')
  }
})

/** Each makes some pattern begin again and again, if one can. */
const HOSTILE = [
  ' ',
  '\\',
  '|',
  '"',
  '""',
  '[',
  '(1',
  '[category:',
  '**',
  '**a',
  '- [ ] ',
  '#',
  'Q1',
  '<br>',
  'graph ',
  '{"a":',
  '\r',
]

benchmark('Blocks of a hostile text', async (row) => {
  for (const editor of EDITORS.values()) {
    const time = (length: number) => {
      // Each scrap is repeated to about the wanted length, so '(1' comes 5,000 times in 10,000
      // characters. It then stands alone and inside the start of a diagram, a checklist, a table
      // and a question, which takes it past the first check of those parsers. That makes 85 texts
      // from 17 scraps.
      const texts = HOSTILE.flatMap((part) => {
        const text = part.repeat(length / part.length)
        return [text, `graph${text}x`, `- [ ] a${text}x`, `|a|\n|-|\n|${text}x|`, `# a\nType: ${text}x`]
      })
      return timeOf(() => {
        for (const text of texts) {
          const model = editor.parse(text)
          // A refused text has no model to write, so only its parsing is timed.
          if (!isRefusal(model)) editor.serialize(model, text)
        }
      }, 3)
    }
    await time(10_000)
    const short = await time(10_000)
    row(`${editor.type}: time for ten times the text`, ratio(await time(100_000), short), 'about 10× at most')
  }
})
