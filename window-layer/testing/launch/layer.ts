// The application at its smallest: windows of a strip and a page, each in a profile of its own.
import { settings } from '@quendal/settings'
import { startWindowLayer } from '../../real'

const [hostFolder = '', dataFolder = '', count = '', address = ''] = process.argv.slice(2)
const layer = startWindowLayer({
  name: 'Benchmark',
  version: '1.0.0',
  packaged: true,
  folder: dataFolder,
  resourcesFolder: dataFolder,
  args: [],
  hostFolder,
  localTrust: settings.localTrust,
})
layer.app.setDataFolder(dataFolder)
const profiles = Array.from({ length: Number(count) }, (_, nth) => `persist:app-${nth}`)
for (const profile of [...profiles, 'strip']) layer.profile(profile).warm()
await layer.app.whenReady()

for (const profile of profiles) {
  const window = layer.windows.create({ title: 'Benchmark', contentSize: { width: 1280, height: 860 } })
  const view = layer.windows.createView({ profile })
  view.setBounds({ x: 0, y: 36, width: 1280, height: 824 })
  window.addView(view)
  void view.page.load(address)
  const strip = layer.windows.createView({ profile: 'strip', processGroup: 'strips', plain: true })
  strip.setBounds({ x: 0, y: 0, width: 1280, height: 36 })
  window.addView(strip)
  void strip.page.load('data:text/html,A strip')
  window.show()
}
