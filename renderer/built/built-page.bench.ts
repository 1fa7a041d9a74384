import { join } from 'node:path'
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const WHEN_NEEDED = {
  applets: /shared\/applets|built\/applets/,
  'charts and their library': /recharts|charts\/(?!points|colors)/,
  "a client's own portals": /built\/portal\/(?!portal-paths)/,
  'the organization picker': /organization-picker/,
  'the whole icon set': /lucide/,
  'dialogs and menus': /(?<!deferred-)dialog\.tsx|-menu\//,
}

benchmark('The built form: what a company page loads before it draws', async (row) => {
  const { modules, bytes } = await bundleOf(`import '${join(import.meta.dirname, 'main.tsx')}'`)
  for (const [what, files] of Object.entries(WHEN_NEEDED)) {
    row(`modules of ${what}`, modules.filter((file) => files.test(file)).length, 0)
  }
  row('kB of scripts', Math.round(bytes / 1000))
})
