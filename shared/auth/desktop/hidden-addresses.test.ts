import { FakeClock } from '@quendal/window-layer/fake/clock'
import { expect, test } from 'vitest'
import { asAnotherAccount, canBeAnotherAccount } from '../testing/another-account'
import { HiddenAddresses } from './hidden-addresses'

const ADDRESS = 'https://platform.example/authorize?state=secret'
const MINUTE = 60_000

function start() {
  const clock = new FakeClock()
  return { clock, addresses: new HiddenAddresses(clock) }
}

const visit = async (address: string) => (await fetch(address, { redirect: 'manual' })).headers.get('location')

test('the browser is led on each time that it opens the address, as long as the sign-in waits', async () => {
  const { clock, addresses } = start()
  const hidden = await addresses.hide(ADDRESS)
  expect(hidden).not.toMatch('secret')
  expect([await visit(hidden), await visit(`${hidden}x`)]).toEqual([ADDRESS, null])
  await clock.advance(14 * MINUTE)
  expect(await visit(hidden)).toBe(ADDRESS)
  await clock.advance(MINUTE)
  await expect(visit(hidden)).rejects.toThrow()
})

test.runIf(canBeAnotherAccount)('another account that tries it learns nothing, then or at the next press', async () => {
  const { clock, addresses } = start()
  const hidden = await addresses.hide(ADDRESS)
  const script = `fetch('${hidden}', { redirect: 'manual' }).then(({ headers }) => headers.get('location'), () => 'nothing')`
  expect(await asAnotherAccount(`${script}.then(console.log)`)).toBe('nothing\n')
  await expect(visit(hidden)).rejects.toThrow()
  await clock.advance(MINUTE)
  expect(await visit(await addresses.hide(ADDRESS))).toBe(ADDRESS)
})

test('for a browser that cannot reach this computer, the next press opens the address itself', async () => {
  const { clock, addresses } = start()
  await addresses.hide(ADDRESS)
  await clock.advance(MINUTE / 4)
  const again = await addresses.hide(ADDRESS)
  expect(again).not.toBe(ADDRESS)
  await clock.advance(MINUTE / 4)
  expect(await addresses.hide(ADDRESS)).toBe(ADDRESS)

  await visit(await addresses.hide(ADDRESS))
  await clock.advance(MINUTE)
  expect(await addresses.hide(ADDRESS)).not.toBe(ADDRESS)
})
