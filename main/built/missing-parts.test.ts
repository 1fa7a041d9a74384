import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { PART_PAUSE_MS, PART_WAIT_MS } from './missing-parts'
import { startComputer } from './testing/computer'
import { PART } from './testing/feed'

const ARRIVED = { status: 200, text: 'part v1' }
const NOT_ARRIVED = { status: 503, text: 'This part of the app has not arrived yet.' }
const IN_NEWER = { status: 404, text: "This part comes with the newer version of this app's page." }

/** Two pages drawn from the core, both in use. */
async function twoPages() {
  const computer = await startComputer()
  const [asking, other] = [await computer.open(), await computer.open({ app: 'other' })]
  for (const { acting } of [asking, other]) await acting().input('keyDown')
  computer.feed.requests.length = 0
  return { ...computer, asking, other, askForPart: () => asking.acting().requestFile(PART) }
}

test("a part arrives with the core's own release; only the page that asked hears of it, and none is redrawn", async () => {
  const { asking, other, feed, fake, open, askForPart } = await twoPages()
  const untouched = await open()
  expect(await askForPart()).toMatchObject(ARRIVED)
  feed.requests.length = 0
  expect(await other.acting().requestFile(PART)).toMatchObject(ARRIVED)
  expect({ askingHeard: asking.heard(), otherHeard: other.heard(), drawnFrom: untouched.drawnFrom() }).toEqual({
    askingHeard: [{ waiting: PART }, { arrived: PART }],
    otherHeard: [],
    drawnFrom: ['renderer-built'],
  })
  expect({ requests: feed.requests, timers: fake.clock.pendingTimers }).toEqual({ requests: [], timers: 0 })
})

test('files that are there, lie elsewhere, or are asked for by a stranger cost no sync', async () => {
  const { asking, feed, layer, fake, built, dataFolder } = await twoPages()
  const stranger = layer.windows.createView({}).page
  await stranger.loadFile(built.defaultBuiltPaths().page)
  expect(await asking.acting().requestFile('index.html')).toMatchObject({ text: 'page v1' })
  expect(await asking.acting().requestFile(join(dataFolder, 'pages/v1', PART))).toEqual({ error: -6 })
  expect(await asking.acting().requestFile(join(dataFolder, 'built/planner.json'))).toEqual({ error: -10 })
  expect(await fake.page(stranger).requestFile(PART)).toEqual({ error: -6 })
  expect({ requests: feed.requests, heard: asking.heard() }).toEqual({ requests: [], heard: [] })
})

test('a file that the release does not have either ends the wait, and is not waited for again', async () => {
  const { asking, feed, fake } = await twoPages()
  // As a picture in an answer, whose address is not a full one.
  const picture = () => asking.acting().requestFile('olives.png')
  expect(await picture()).toEqual({ error: -6 })
  expect(asking.heard()).toEqual([{ waiting: 'olives.png' }, { arrived: 'olives.png' }])
  feed.requests.length = 0
  expect(await picture()).toEqual({ error: -6 })
  expect({ heard: asking.heard().length, requests: feed.requests, timers: fake.clock.pendingTimers }).toEqual({
    heard: 2,
    requests: [],
    timers: 0,
  })
})

test('with a newer release in the feed the page is told of that, and never given one of its parts', async () => {
  const { asking, other, feed, askForPart } = await twoPages()
  await feed.publish('v2', 2)
  expect(await askForPart()).toMatchObject(IN_NEWER)
  expect({ asking: asking.heard(), other: other.heard() }).toEqual({
    asking: [{ waiting: PART }, { installed: 'v2' }],
    other: [{ installed: 'v2' }],
  })

  // The newer one is current by now, and this page has only been offered it.
  expect(await other.acting().requestFile(PART)).toMatchObject(IN_NEWER)
  expect({ asking: asking.heard().slice(2), other: other.heard().slice(1) }).toEqual({
    asking: [],
    other: [{ waiting: PART }, { installed: 'v2' }],
  })
})

test('a round that fails, also on the disk, is followed by another', async () => {
  const { fake, feed, dataFolder, askForPart } = await twoPages()
  const inTheWay = join(dataFolder, 'pages/current.json.writing')
  mkdirSync(inTheWay, { recursive: true })
  const answer = askForPart()
  // One timer limits the whole wait, the other ends the pause before the next round.
  await expect
    .poll(() => ({ requests: feed.requests, timers: fake.clock.pendingTimers }))
    .toEqual({ requests: ['manifest.json', 'v1.tar.gz'], timers: 2 })
  rmSync(inTheWay, { recursive: true })
  await fake.clock.advance(PART_PAUSE_MS)
  expect(await answer).toMatchObject(ARRIVED)
})

test('the wait ends on time, also in the middle of a sync', async () => {
  const { fake, feed, askForPart } = await twoPages()
  feed.hold()
  const answers: unknown[] = []
  void askForPart().then((answer) => answers.push(answer))
  await fake.clock.advance(PART_WAIT_MS - 1)
  expect(answers).toEqual([])
  await fake.clock.advance(1)
  await expect.poll(() => answers).toMatchObject([NOT_ARRIVED])
})

type Pages = Awaited<ReturnType<typeof twoPages>>

test.for<[string, (pages: Pages) => void]>([
  ['the page closes', ({ asking }) => asking.page.close()],
  ['the page is loaded again', ({ asking }) => asking.page.reload()],
  ['the application quits', ({ built }) => built.stopBuilt()],
])('the wait ends when %s', async ([, end]) => {
  const pages = await twoPages()
  const { fake, feed } = pages
  feed.served.clear()
  void pages.askForPart()
  await fake.clock.advance(PART_PAUSE_MS)
  end(pages)
  await fake.clock.advance(PART_PAUSE_MS)
  expect({ requests: feed.requests.length, timers: fake.clock.pendingTimers }).toEqual({ requests: 2, timers: 0 })
})
