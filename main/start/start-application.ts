import { messageOf } from '@quendal/desktop-plumbing/message-of'
import { textOf } from '@quendal/kit/unknown-value'
import type { WindowLayer } from '@quendal/window-layer/port'
import { type PlatformAddresses, platformAddresses } from '../addresses'
import { type Brand, brandFile, dataFolder, readBrand } from '../brand'
import { passwordStoreSwitch } from '../built'
import { appImageSandboxProblem, linuxDownloadPage } from '../sandbox'
import { whicheverWay } from '../whichever-way'
import { type Application, wireApplication } from './application'
import { hookEvents } from './events'
import { reopenLostWindows } from './lost-windows'
import { type Machine, THIS_MACHINE } from './machine'
import { type Copy, makeServices, openRecords } from './make-services'
import { hookQuit } from './quit'
import { readySequence } from './ready'
import { warmProfiles } from './warm-profiles'

/** Ends when the first window has been asked for and the updater runs. Null: this copy does not run, and its process is ending. */
export async function startApplication(
  layer: WindowLayer,
  env: NodeJS.ProcessEnv,
  machine: Machine = THIS_MACHINE,
): Promise<Application | null> {
  const { app } = layer
  const pendingLinks: string[] = []
  const stopQueueing = app.on('link', (link) => pendingLinks.push(link))
  const giveUp = () => {
    app.exit(1)
    return null
  }

  passwordStoreSwitch(app)
  const { brand, brandError } = brandOf(layer, env)
  const folder = dataFolder(env, app.appDataFolder, brand)
  if (folder) app.setDataFolder(folder)
  let addresses: PlatformAddresses
  try {
    addresses = platformAddresses(env)
  } catch (error) {
    machine.echo(messageOf(error))
    return giveUp()
  }

  const noSandbox = appImageSandboxProblem({ ...machine, system: app.system, appImage: env.APPIMAGE })
  if (noSandbox) return offerDownload(layer, noSandbox, addresses.web).then(giveUp)
  if (!(await app.takeSingleInstanceLock())) {
    app.quit()
    return null
  }

  const copy: Copy = { layer, env, machine, brand, addresses }
  const records = openRecords(copy)
  if (env.COMPANY_APP_FORCE_ERROR) records.record({ what: 'forced', message: env.COMPANY_APP_FORCE_ERROR })
  if (brandError !== null) {
    // A stamped build never goes on as a general one.
    records.record({ what: 'brand-unreadable', message: brandError })
    return giveUp()
  }

  const application = wireApplication(makeServices(copy, records), env)
  hookEvents(application)
  hookQuit(application)
  reopenLostWindows(application)
  warmProfiles(application)

  await app.whenReady()
  stopQueueing()
  await readySequence(application, env, [...app.args, ...pendingLinks])
  return application
}

function brandOf({ app }: WindowLayer, env: NodeJS.ProcessEnv): { brand: Brand | null; brandError: string | null } {
  try {
    return { brand: readBrand(brandFile(app.resourcesFolder, env)), brandError: null }
  } catch (error) {
    return { brand: null, brandError: textOf(error) }
  }
}

/** No page is shown in such a run, so the engine may start without the sandbox that it could not have. */
async function offerDownload({ app, dialogs }: WindowLayer, detail: string, web: string): Promise<void> {
  app.addSwitch('no-sandbox')
  await app.whenReady()
  const buttons = { buttons: ['Download', 'Quit'], defaultButton: 0, cancelButton: 1 }
  const pressed = await dialogs.message({ type: 'error', message: 'My Orvek can’t run here', detail, ...buttons })
  if (pressed === 0) await whicheverWay(app.openExternal(linuxDownloadPage(web)))
}
