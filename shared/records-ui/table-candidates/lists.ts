import {
  areAlike,
  candidateFromRecords,
  counted,
  hasDistinctNames,
  type ListSplit,
  type Place,
  recordsOfPairs,
  rowsOf,
  type TableCandidate,
} from './candidate'
import { plainCellText } from './plain-cell-text'

export interface ListItem {
  readonly text: string
  readonly subItems: readonly string[]
}

const PAIR = /^ *(?:\*\*|__)?(?! )([^:*_|]{1,40})(?:(?:\*\*|__):|:(?:\*\*|__)?) +(\S.*)$/s

/** A name and what is said of it: "Price: 5". */
export function pairOf(line: string): readonly [name: string, value: string] | undefined {
  const [, name, value] = PAIR.exec(line) ?? []
  return name?.trim() && value ? [plainCellText(name), plainCellText(value)] : undefined
}

const DELIMITERS = [
  [' — ', 'dash'],
  [' – ', 'dash'],
  [' - ', 'hyphen'],
  [': ', 'colon'],
  [' | ', 'bar'],
  ['\t', 'tab'],
] as const

function cutAtFirst(text: string, delimiter: string): string[] {
  const at = text.indexOf(delimiter)
  return [text.slice(0, at), text.slice(at + delimiter.length)]
}

function splitOf(delimiter: string, label: string, cuts: readonly (readonly string[])[]): ListSplit[] {
  const longest = cuts.reduce((most, parts) => Math.max(most, parts.length), 0)
  const details = Array.from({ length: longest - 1 }, (_, index) => (longest === 2 ? 'Detail' : `Detail ${index + 1}`))
  const headers = ['Item', ...details]
  const rows = rowsOf(headers, cuts, (parts) => parts.map(plainCellText))
  return rows ? [{ delimiter, label, headers, rows }] : []
}

/** The ways to cut each item of a list into columns. */
export function listSplitOffers(texts: readonly string[]): ListSplit[] {
  const offers = new Map<string, ListSplit[]>()
  for (const [delimiter, word] of DELIMITERS) {
    const label = `Split at the ${word}`
    if (offers.has(label) || !texts.every((text) => text.includes(delimiter))) continue
    offers.set(
      label,
      splitOf(
        delimiter,
        label,
        texts.map((text) => cutAtFirst(text, delimiter)),
      ),
    )
  }
  if (texts.every((text) => text.includes(', '))) {
    const cuts = texts.map((text) => text.split(', '))
    offers.set(',', splitOf(', ', 'Split at each comma', cuts))
  }
  return [...offers.values()].flat()
}

export function candidateFromList(items: readonly ListItem[], place: Place): TableCandidate | undefined {
  if (items.length === 0) return undefined
  const subPairs = items.map(({ subItems }) => subItems.map(pairOf))
  if (subPairs.every((pairs) => pairs.length > 0 && pairs.every((pair) => pair !== undefined))) {
    const records = items.map(({ text }, index) => {
      const name = plainCellText(text).replace(/:$/, '')
      return [['Name', name] as const, ...(subPairs[index] ?? []).filter((pair) => pair !== undefined)]
    })
    const candidate = records.every(hasDistinctNames) ? candidateFromRecords(records, place, 'a list') : undefined
    if (candidate) return candidate
  }
  if (items.length < 2) return undefined

  const texts = items.map(({ text }) => text)
  const hasDetails = items.some(({ subItems }) => subItems.length > 0)
  const pairs = texts.map(pairOf)
  if (!hasDetails && pairs.every((pair) => pair !== undefined)) {
    const records = recordsOfPairs(pairs)
    const candidate = areAlike(records) ? candidateFromRecords(records, place, 'a list') : undefined
    if (candidate) return candidate
  }
  const headers = hasDetails ? ['Item', 'Details'] : ['Item']
  const rows = rowsOf(headers, items, ({ text, subItems }) => [
    plainCellText(text),
    subItems.map(plainCellText).join('; '),
  ])
  if (!rows || rows.length === 0) return undefined
  const splits = hasDetails ? [] : listSplitOffers(texts)
  return { kind: 'list', headers, rows, splits, said: `${counted(rows.length, 'item')} from a list`, ...place }
}
