import { expect, test } from 'vitest'
import { lengthenLayoutFences } from './layout-fences'

const lines = (text: string) => text.replaceAll(' / ', '\n')

test.for([
  [
    'three colons everywhere',
    ':::columns / :::column / A / ::: / :::column / B / ::: / ::: / After',
    '::::columns / :::column / A / ::: / :::column / B / ::: / :::: / After',
  ],
  [
    'tabs in a column',
    ':::columns / :::column / :::tabs / :::tab[One] / A / ::: / ::: / ::: / :::',
    '::::::columns / :::::column / ::::tabs / :::tab[One] / A / ::: / :::: / ::::: / ::::::',
  ],
  [
    'a last end that has not come',
    ':::tabs / :::tab[One] / A / ::: / After',
    '::::tabs / :::tab[One] / A / ::: / :::: / After',
  ],
  ['a column that goes on', ':::columns / :::column / A', '::::columns / :::column / A'],
] as const)('%s', ([, text, longer]) => {
  expect(lengthenLayoutFences(lines(text))).toBe(lines(longer))
})

test.for([
  '::::columns / :::column / A / ::: / ::::',
  ':::columns / :::column / A / :::column / B / :::',
  '``` / :::columns / :::column / ::: / ::: / ```',
])('%s stays', (text) => {
  expect(lengthenLayoutFences(lines(text))).toBe(lines(text))
})
