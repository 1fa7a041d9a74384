import { FakeClock } from '@quendal/window-layer/fake/clock'
import { systemClock } from '@quendal/window-layer/port'
import { expect, test } from 'vitest'
import { asAnotherAccount, canBeAnotherAccount } from '../testing/another-account'
import { HiddenAddresses } from './hidden-addresses'

const ADDRESS = 'https://platform.example/authorize?state=secret'
const SECOND = 1000

function start() {
  const clock = new FakeClock()
  const addresses = new HiddenAddresses({ now: () => clock.now(), after: systemClock.after })
  return { clock, hide: () => addresses.hide(ADDRESS, 'failed') }
}

async function visit(address: string): Promise<string> {
  const response = await fetch(address, { redirect: 'manual' })
  return response.headers.get('location') ?? response.text()
}

test('the browser is led on each time that it opens the address', async () => {
  const hidden = await start().hide()
  expect(hidden).not.toMatch('secret')
  expect([await visit(hidden), await visit(`${hidden}x`), await visit(hidden)]).toEqual([ADDRESS, 'not found', ADDRESS])
})

test.runIf(canBeAnotherAccount)(
  'another account learns nothing there, and keeps nobody from it by asking',
  async () => {
    const { hide } = start()
    const hidden = await hide()
    const goes = (times: number) => `Promise.all(Array.from({ length: ${times} }, () =>
    fetch('${hidden}', { redirect: 'manual' }).then((response) => response.text()))).then((texts) => console.log(...new Set(texts)))`
    expect(await asAnotherAccount(goes(2))).toBe('failed\n')
    expect(await visit(hidden)).toBe(ADDRESS)
    const asking = asAnotherAccount(goes(500))
    expect(await visit(hidden)).toBe(ADDRESS)
    expect(await asking).toBe('failed\n')
    expect(await visit(hidden)).toBe(ADDRESS)
  },
)

test('for a browser that cannot reach this computer, a press after half a minute opens the address itself', async () => {
  const { clock, hide } = start()
  await hide()
  await clock.advance(15 * SECOND)
  expect(await hide()).not.toBe(ADDRESS)
  await clock.advance(15 * SECOND)
  expect(await hide()).toBe(ADDRESS)

  await visit(await hide())
  await clock.advance(60 * SECOND)
  expect(await hide()).not.toBe(ADDRESS)
})
