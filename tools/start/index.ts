// `./start [--watch] [app link]`: the local platform and the application, until that quits or Ctrl+C.
import { parseArgs } from 'node:util'
import { messageOf } from '@quendal/kit/message-of'
import { handToRunningCopy } from '@quendal/window-layer/core/app/instance-lock'
import { buildLocalCopy, localCopySettings } from '../build/local-copy'
import { dataFolderOf, openApplication } from './application'
import { bringPlatform } from './platform'
import { photograph, startVirtualScreen } from './virtual-screen'
import { watchSource } from './watch'

/** How to end what has been started, the newest first. */
const endings: (() => Promise<unknown>)[] = []
const report = (failure: unknown) => console.error(messageOf(failure))

const interrupted = new Promise<number>((resolve) => {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => resolve(0))
})

async function run(): Promise<number> {
  const { values, positionals: links } = parseArgs({ options: { watch: { type: 'boolean' } }, allowPositionals: true })
  // It opens the link on the display that it has, whatever this terminal has.
  if (await handToRunningCopy(dataFolderOf(process.env), links)) {
    console.log('Handed to the running application.')
    return 0
  }
  const settings = await localCopySettings()
  await Promise.all([buildLocalCopy(), bringPlatform(settings).then((stop) => endings.unshift(stop))])
  const screen = process.env.DISPLAY || process.env.WAYLAND_DISPLAY ? null : await startVirtualScreen()
  if (screen) endings.unshift(screen.stop)

  const open = () => {
    if (screen) photograph(screen).catch(report)
    return openApplication(settings, screen?.env ?? process.env, links)
  }
  let application = open()
  endings.unshift(() => application.quit())
  console.log('Ctrl+C ends everything.')
  if (!values.watch) return application.ended

  for (const nextChange = watchSource(); ; ) {
    await nextChange()
    if (!(await buildLocalCopy().catch(report))) continue
    await application.quit()
    application = open()
  }
}

const status = await Promise.race([interrupted, run()]).catch((failure) => {
  report(failure)
  return 1
})
for (const end of endings) await end().catch(report)
process.exit(status)
