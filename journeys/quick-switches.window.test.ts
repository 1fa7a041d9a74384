import { setTimeout as pause } from 'node:timers/promises'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { eventually, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { newComputer } = await prepareJourneys()

const APPS = ['Handbook', 'Field Notes', 'Order Desk', 'Northwind Home', 'Harbor Portal']
const QUICK_HAND_MS = 150
const A_MINUTE = 60_000 / QUICK_HAND_MS

test('quick switches: after a minute of them every window still comes forward, hears keys and closes', async () => {
  const computer = await newComputer()
  const { desktop, home } = computer
  computer.start()
  await computer.signIn(ada)
  for (const app of APPS) await computer.openApp(app, ada)

  const windows = await desktop.windows()
  for (let count = 0; count < A_MINUTE; count++) {
    await desktop.run('xdotool', 'windowactivate', windows[count % windows.length]?.id ?? '')
    await pause(QUICK_HAND_MS)
  }
  for (const app of APPS) {
    const window = computer.window(app)
    await eventually(() => window.attributes('data-signed-in-as')).toEqual([ada.email])
    await window.keys('ctrl+w')
  }
  await eventually(() => computer.titles()).toEqual([HOME])
  await computer.quit(home)
  expect(computer.recorded()).toEqual([])
})
