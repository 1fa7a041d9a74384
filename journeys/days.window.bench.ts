/*
 * Measures whether the application grows when it is used day after day without a quit. One
 * computer lives through five days and then forty-five more, and after each stretch it rests
 * before its memory, processes, open files and data folder are read. Each row compares the two
 * readings, and a ratio near one means that nothing piles up.
 */
import { globSync } from 'node:fs'
import { setTimeout as pause } from 'node:timers/promises'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { descendantsOf } from '@quendal/testing/desktop'
import { megabytesWithDescendants } from '@quendal/testing/launches'
import { appLink, type Computer, eventually, HOME, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { newComputer } = await prepareJourneys()

/** What a closed app keeps for ten minutes is gone after two seconds. */
const HASTE = 300
/** By then all that was open is at rest, and its garbage is collected. */
const LONG_NIGHT_MS = 10_000

/** Opens, edits, reloads, switches and asks, in both forms. In the end only the home is open. */
async function spendDay(computer: Computer): Promise<void> {
  const notes = await computer.openApp('Field Notes', ada)
  await notes.fill('Note', 'Call Birchwood')
  await notes.keys('ctrl+r')
  await notes.showsAppTo(ada)

  // Switching turns this window into the one for Order Desk, so the day ends without closing Field
  // Notes separately.
  await notes.press('Switch app')
  await notes.press('Order Desk')
  const orders = computer.window('Order Desk')
  await orders.showsAppTo(ada)
  await orders.keys('ctrl+j')
  await orders.fill('Message', 'What is left to do?')
  await orders.keys('Return')
  await orders.shows('I am a stand-in')

  await computer.followLink(appLink('handbook', 'built'))
  const handbook = computer.window('Handbook')
  await handbook.shows('Ask how we do things here.')
  await handbook.close()
  await orders.close()
  // Both readings must start from the same open windows, or a leftover one would look like growth.
  await eventually(() => computer.titles()).toEqual([HOME])
}

/**
 * A process that ends before its folder is read adds no open files. The number from du stands
 * before the path, so parseInt turns "5120 /folder" into 5120.
 */
async function stateOf({ copy, desktop, dataFolder }: Computer) {
  const ids = [copy.id, ...descendantsOf(copy.id).map(({ id }) => id)]
  return {
    megabytes: Math.round(megabytesWithDescendants(copy.id)),
    processes: ids.length,
    openFiles: ids.reduce((sum, id) => sum + globSync(`/proc/${id}/fd/*`).length, 0),
    kilobytes: Number.parseInt(await desktop.run('du', '-sk', dataFolder), 10),
  }
}

benchmark('The whole application: fifty ordinary days without a quit', async (row) => {
  const computer = await newComputer({ JOURNEY_HASTE: String(HASTE) })
  computer.start()
  await computer.signIn(ada)
  await computer.home.shows(ada.email)

  async function afterDays(days: number) {
    for (let day = 0; day < days; day++) await spendDay(computer)
    await pause(LONG_NIGHT_MS)
    return stateOf(computer)
  }
  const five = await afterDays(5)
  // These days follow the first five on the same computer, so this reading stands for fifty.
  const fifty = await afterDays(45)
  for (const [figure, what] of [
    ['megabytes', 'memory, in MB'],
    ['processes', 'processes'],
    ['openFiles', 'open files'],
    ['kilobytes', 'data folder, in KB'],
  ] as const) {
    const both = `${fifty[figure]} against ${five[figure]}`
    row(`${what}, after fifty days against after five`, `${ratio(fifty[figure], five[figure])}  ${both}`, 'about 1.00×')
  }
})
