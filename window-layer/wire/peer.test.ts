import { expect, test } from 'vitest'
import { Peer } from './peer'

interface Table {
  double(number: number): number
  fail(content: null): void
}

function connected() {
  const problems: string[] = []
  const handlers = { double: (number: number) => number * 2, fail: () => Promise.reject(new Error('no')) }
  const peerOf = (other: () => Peer<Table, Table>) =>
    new Peer<Table, Table>(
      (line) => queueMicrotask(() => other().receive(line)),
      handlers,
      (problem) => problems.push(problem),
    )
  const here: Peer<Table, Table> = peerOf(() => there)
  const there: Peer<Table, Table> = peerOf(() => here)
  return { here, there, problems }
}

test.for(['', 'secret', '{"name":', 'null', '7', '[]', '{"name":"unknown"}', '{"name":"constructor"}', '{"name":{}}'])(
  'the line %j is reported without its text, and harms no other',
  async (line) => {
    const { here, there, problems } = connected()
    const answer = here.ask('double', 2)
    here.receive(line)
    there.receive(line)
    expect(await answer).toBe(4)
    expect(problems).toEqual(Array(2).fill(`dropped a line of ${line.length} characters that is no message`))
  },
)

test('a failure rejects an ask, and is reported for a tell', async () => {
  const { here, problems } = connected()
  here.tell('fail', null)
  await expect(here.ask('fail', null)).rejects.toThrow('no')
  expect({ problems, pendingAsks: here.pendingAsks }).toEqual({ problems: ['fail failed: no'], pendingAsks: 0 })
})

test('at the end, open asks and later ones reject', async () => {
  const { here } = connected()
  const open = here.ask('double', 1)
  here.end(new Error('gone'))
  for (const ask of [open, here.ask('double', 1)]) await expect(ask).rejects.toThrow('gone')
})
