import { benchmark } from '@quendal/testing/benchmark'
import { launcherWorld } from './testing/launcher-world'

benchmark('macOS launchers', async (row) => {
  const { launchers, app, tools } = launcherWorld()
  await launchers.ensure(app())
  const first = tools.runs.length
  await launchers.ensure(app())
  row('tools run for a new launcher', first)
  row('tools run for an app opened again unchanged', tools.runs.length - first, 0)
})
