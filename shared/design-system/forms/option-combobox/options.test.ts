/*
 * Checks which groups and options remain for a query, and when a collapsed group unfolds. Each
 * case overrides a few fields of a blank search.
 */
import { expect, test } from 'vitest'
import { type OptionGroup, shownGroups } from './options'

const GROUPS: OptionGroup[] = [
  { options: ['cover', 'fill'] },
  { heading: 'Rare', options: ['a4', 'letter'], collapsed: true },
  { options: ['São Paulo'] },
]
/**
 * “wide” finds cover by its hint and a4 by a keyword, whatever the case.
 */
const texts = {
  getHint: (option: string) => (option === 'cover' ? 'Wide' : undefined),
  getKeywords: (option: string) => (option === 'a4' ? ['WIDER paper'] : undefined),
}

test.for([
  [{}, ['cover,fill', '…Rare', 'São Paulo']],
  [{ value: 'a4' }, ['cover,fill', 'a4,letter', 'São Paulo']],
  [{ unfolded: true }, ['cover,fill', 'a4,letter', 'São Paulo']],
  [{ query: 'sao' }, ['São Paulo']],
  [{ query: ' wide' }, ['cover', 'a4']],
  [{ query: 'none' }, []],
  [{ query: 'none', isFound: true }, ['cover,fill', 'a4,letter', 'São Paulo']],
] as const)('with %o the list shows %j', ([search, shown]) => {
  // Spread last, so each case wins over the defaults; a folded group is written as “…Rare”.
  const groups = shownGroups(GROUPS, { query: '', isFound: false, value: '', unfolded: false, ...texts, ...search })
  expect(groups.map(({ isFolded, heading, options }) => (isFolded ? `…${heading}` : options.join()))).toEqual(shown)
})
