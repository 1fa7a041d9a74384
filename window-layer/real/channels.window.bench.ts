import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { realSide } from '../testing/real-side'
import { openWindow, testBridge } from '../testing/stage'

const ASKS = 1000

const { start, site } = realSide()

benchmark('Window layer: channels', async (row) => {
  const { layer } = await start()
  const { page } = openWindow(layer, { bridge: testBridge() })
  await page.load(site().address('/'))
  const answers: WeakRef<object>[] = []
  layer.channels.handle('ask', () => {
    const answer = {}
    answers.push(new WeakRef(answer))
    return answer
  })

  const asking = `(async () => { for (let n = 0; n < ${ASKS}; n++) await bridge.ask(n) })()`
  const asks = await timeOf(() => page.evaluate(asking))
  // Emptying a profile that was never used goes to the host and back, and does nothing there.
  const pipe = await timeOf(async () => {
    for (let sent = 0; sent < ASKS; sent++) await layer.profile('unused').empty()
  })
  row('an ask and its answer, against a round trip on the pipe', ratio(asks, pipe))
  row('… in milliseconds beyond the pipe', ((asks - pipe) / ASKS).toFixed(2), 'under 1')

  setFlagsFromString('--expose-gc')
  runInNewContext('gc')()
  row(`answers still held after ${answers.length} asks`, answers.filter((answer) => answer.deref()).length, 0)
})
