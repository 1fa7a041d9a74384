import { setTimeout as pause } from 'node:timers/promises'
import { benchmark, median, ratio } from '@quendal/testing/benchmark'
import { descendantsOf } from '@quendal/testing/desktop'
import { megabytesWithDescendants, SETTLE_MS, timeUntilDrawn } from '@quendal/testing/launches'
import { type Computer, eventually, found, prepareJourneys } from './testing'
import { computerWithApps } from './testing/installed-apps'

const journeys = await prepareJourneys()

/** As long as a person takes to find a row in the open list. */
const LOOK_MS = 500

/** Opens the strip's list in the only window, and brings the keyboard to the app's row. */
async function walkStripTo(computer: Computer, name: string): Promise<void> {
  const current = await found('the window', async () => (await computer.titles())[0])
  const window = computer.window(current)
  await window.press('Switch app')
  await eventually(() => window.texts(':focus .name')).toEqual([current])
  const rows = await found('the row', async () => {
    const names = await window.texts('[role=option] .name')
    return names.includes(name) ? names : null
  })
  const steps = rows.indexOf(name) - rows.indexOf(current)
  await window.keys(...Array<string>(Math.abs(steps)).fill(steps > 0 ? 'Down' : 'Up'))
  await eventually(() => window.texts(':focus .name')).toEqual([name])
}

benchmark('The whole application: opening an installed app from the strip', async (row) => {
  const { computer, apps, reports } = await computerWithApps(journeys)
  const launch = await timeUntilDrawn(reports, 1, () => computer.start(apps[0]?.link ?? ''))

  const times: number[] = []
  for (const { name } of [...apps, ...apps, ...apps].slice(1)) {
    await walkStripTo(computer, name)
    await pause(LOOK_MS)
    times.push(await timeUntilDrawn(reports, 1, () => computer.desktop.press('Return')))
    await eventually(() => computer.titles()).toEqual([name])
  }

  const figure = (some: readonly number[]) => `${ratio(median(some), launch)}  ${median(some)} ms against ${launch}`
  row(
    'its first time in this run: from the press to the page drawn, against a launch',
    figure(times.slice(0, apps.length - 1)),
  )
  row('once more: from the press to the page drawn, against a launch', figure(times.slice(apps.length - 1)))
})

benchmark('The whole application: five apps opened and closed in turn, beside the home', async (row) => {
  const { computer, apps, reports } = await computerWithApps(journeys)
  await timeUntilDrawn(reports, 1, () => computer.start())
  for (const { name } of apps.slice(-1)) await computer.window(name).close()

  async function afterOpenings(openings: number) {
    for (let round = 0; round < openings / apps.length; round++) {
      for (const { name, link } of apps) {
        await timeUntilDrawn(reports, 1, () => computer.followLink(link))
        await computer.window(name).close()
      }
    }
    await pause(SETTLE_MS)
    const { id } = computer.copy
    return { megabytes: Math.round(megabytesWithDescendants(id)), processes: descendantsOf(id).length }
  }

  const five = await afterOpenings(5)
  const fifty = await afterOpenings(45)
  const both = `${fifty.megabytes} MB against ${five.megabytes}`
  row('memory after fifty openings, against after five', `${ratio(fifty.megabytes, five.megabytes)}  ${both}`)
  row('more processes after fifty than after five', fifty.processes - five.processes, 0)
})
