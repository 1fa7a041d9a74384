import { setImmediate as nextTurn } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { type EndTurn, PortTurns, type SignInKind } from './port-turns'

let unusedPort = 1

/** Each asks for the port in this order. `log` tells who has had it, and who was refused. */
function askers(...kinds: SignInKind[]) {
  const turns = PortTurns.of(unusedPort++)
  const log: string[] = []
  const held: EndTurn[] = []
  const cancels = kinds.map((kind, index) => {
    const cancel = new AbortController()
    turns.take(kind, cancel.signal).then(
      (endTurn) => {
        log.push(`${index} has it`)
        held.push(endTurn)
      },
      (failure) => log.push(`${index}: ${failure.name}`),
    )
    return cancel
  })
  async function endTurns() {
    for (await nextTurn(); held.length > 0; await nextTurn()) held.pop()?.()
    return log
  }
  return { cancels, endTurns }
}

test.each<[SignInKind[], string[]]>([
  [
    ['quiet', 'quiet', 'quiet'],
    ['0 has it', '1 has it', '2 has it'],
  ],
  [
    ['quiet', 'quiet', 'browser'],
    ['0 has it', '2 has it', '1: PortBusyError'],
  ],
  [
    ['quiet', 'browser', 'browser'],
    ['0 has it', '1 has it', '2: PortBusyError'],
  ],
  [
    ['browser', 'quiet', 'browser'],
    ['0 has it', '1: PortBusyError', '2: PortBusyError'],
  ],
])('%j', async (kinds, log) => {
  expect(await askers(...kinds).endTurns()).toEqual(log)
})

test('whoever is called off gives up their place', async () => {
  const { cancels, endTurns } = askers('quiet', 'browser', 'quiet')
  cancels[1]?.abort()
  expect(await endTurns()).toEqual(['0 has it', '1: AbortError', '2 has it'])
})
