import { setTimeout as pause } from 'node:timers/promises'
import { benchmark, timeOf } from '@quendal/testing/benchmark'
import { realSide } from '../testing/real-side'

const SHOWN_AFTER_MS = 600
const REPAINTS = 10
const FRAME_MS = 50
/** The engine waits 500 ms for a picture. */
const FREEZE_MS = 450

const { start, site } = realSide()

benchmark('Window layer: freezes of all windows while one repaints around a slow page', async (row) => {
  const { layer } = await start()
  const never = site().address('/', { fault: 'hang' })
  const slowPages = {
    'whose answer does not come': never,
    'whose styles do not come': site().address('/', { html: `<link rel="stylesheet" href="${never}">A page` }),
    'whose script runs for seconds': site().address('/', {
      html: '<script>for (const end = Date.now() + 5000; Date.now() < end; );</script>',
    }),
  }

  for (const plain of [false, true]) {
    for (const [what, address] of Object.entries(slowPages)) {
      // As an app's window: its process is started ahead, and its page begins to load before it is shown.
      layer.profile().warm()
      const window = layer.windows.create({ title: 'A window', contentSize: { width: 600, height: 400 } })
      const view = layer.windows.createView({ plain })
      const { page } = view
      window.addView(view)
      view.setBounds({ x: 0, y: 0, ...window.contentSize() })
      page.load(address).catch(() => {})
      await pause(SHOWN_AFTER_MS)
      window.show()
      let freezes = 0
      for (let repaint = 0; repaint < REPAINTS; repaint++) {
        window.setBackground(repaint % 2 ? '#000000' : '#ffffff')
        // Releasing a profile that was never used goes to the host and back, and does nothing there.
        const roundTrip = () => pause(FRAME_MS).then(() => layer.profile('unused').empty())
        if ((await timeOf(roundTrip, 1)) > FREEZE_MS) freezes++
      }
      row(`${plain ? 'a plain page' : 'a page'} ${what}`, freezes, 0)
      page.close()
      window.destroy()
    }
  }
})
