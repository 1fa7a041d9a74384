import { expect, test } from 'vitest'
import { answer } from './answers'
import type { EngineAnswer } from './requests'

test('services stand on the sides that their lines name', async () => {
  const source = [
    'architecture-beta',
    'service server(server)[Server]',
    'service db(database)[Database]',
    'service disk(disk)[Disk]',
    'server:R -- L:db',
    'server:B -- T:disk',
  ].join('\n')
  const told: EngineAnswer[] = []
  await answer({ source, drawAs: 'drawing', config: { layout: 'dagre' } }, (one) => told.push(one))
  const last = told.at(-1)
  const svg = last?.at === 'drawn' ? last.svg : ''
  const placeOf = (id: string) => {
    const [, x, y] = new RegExp(`"service:${id}" transform="translate\\(([\\d.]+),([\\d.]+)`).exec(svg) ?? []
    return { x: Number(x), y: Number(y) }
  }
  const [server, database, disk] = ['server', 'db', 'disk'].map(placeOf)
  expect(database?.x).toBeGreaterThan((server?.x ?? 0) + 50)
  expect(database?.y).toBeCloseTo(server?.y ?? 0, 0)
  expect(disk?.y).toBeGreaterThan((server?.y ?? 0) + 50)
})
