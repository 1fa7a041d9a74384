import { expect, test } from 'vitest'
import { nameAsSeen, withIdsWhereAlike } from './name-as-seen'

test('names are one in whatever case and form they are written', () => {
  expect(new Set(['Café Rio', ' CAFÉ RIO', 'Cafe\u0301 Rio'].map(nameAsSeen)).size).toBe(1)
})

test('of things whose words look the same, each has its id before them, whole where it begins like another', () => {
  const [one, other, third] = ['1', '2', '3'].map((end) => `a1b2c3d4-0000-4000-8000-00000000000${end}`) as [
    string,
    string,
    string,
  ]
  const words = {
    [one]: 'Lyon',
    [other]: 'lyon',
    [third]: '',
    'e5f6a7b8-0000-4000-8000-000000000001': '',
    short: 'Porto',
  }
  expect([...withIdsWhereAlike(new Map(Object.entries(words))).values()]).toEqual([
    `#${one} · Lyon`,
    `#${other} · lyon`,
    '#a1b2c3d4',
    '#e5f6a7b8',
    'Porto',
  ])
})
