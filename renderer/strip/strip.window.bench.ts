import { setTimeout as pause } from 'node:timers/promises'
import { benchmark, ratio } from '@quendal/testing/benchmark'
import { megabytesOf } from '@quendal/testing/desktop'
import { Strip } from '../../main/strip'
import { realShell } from '../testing/real-shell'

const SETTLE_MS = 4000

const { start, files } = realShell()

benchmark('Strip: memory beside five open apps', async (row) => {
  const { layer, processes } = await start()
  const memory = async () => {
    await pause(SETTLE_MS)
    return processes().reduce((sum, { id }) => sum + megabytesOf(id), 0)
  }
  /** With a profile of its own, as each app has, and a page that is light for an app. */
  async function openApp(number: number) {
    const contentSize = { width: 1000, height: 680 }
    const window = layer.windows.create({ title: 'App', contentSize, page: { profile: `persist:app-${number}` } })
    await window.page.loadFile(files().page('problem'))
    window.show()
    return window
  }

  const windows = await Promise.all([1, 2, 3, 4, 5].map(openApp))
  const bare = await memory()
  for (const window of windows) new Strip({ layer, files: files() }, window)
  const withStrips = await memory()
  await openApp(6)
  row(
    'five strips against one further app page',
    ratio(withStrips - bare, (await memory()) - withStrips),
    'under 1.00×',
  )
})
