import { messageOf } from '@quendal/kit/message-of'
import { textOf } from '@quendal/kit/unknown-value'
import { withinTime } from '@quendal/kit/within-time'
import type { WindowLayer } from '@quendal/window-layer/port'
import { type PlatformAddresses, platformAddresses } from '../addresses'
import { type Brand, brandFile, dataFolder, linkScheme, readBrand } from '../brand'
import { passwordStoreSwitch } from '../built'
import { recording } from '../errors'
import { parseAppLink } from '../pointer'
import { whicheverWay } from '../steps'
import { type Application, wireApplication } from './application'
import { beginLife } from './lifecycle'
import { type Machine, THIS_MACHINE } from './machine'
import { type Copy, makeServices, openRecords } from './make-services'
import { deleteLeftOfRemovedApps } from './removed-apps'
import { appImageSandboxProblem, linuxDownloadPage } from './sandbox'
import { finishEmptying } from './unfinished-emptying'

/**
 * Ends when the first window has been asked for and the updater runs. Returns null for a copy that may not run, whose
 * process is then ending.
 */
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
  try {
    if (!(await app.takeSingleInstanceLock())) {
      machine.echo('Handed to the running application.')
      app.quit()
      return null
    }
  } catch (error) {
    machine.echo(`company-app: could not start: ${messageOf(error)}`)
    return tellWhyNot(layer, brand, error).then(giveUp)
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
  deleteLeftOfRemovedApps(application)
  beginLife(application)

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

/** Without the lock there is no error ledger to write to, so the person is all who can be told. */
async function tellWhyNot({ app, dialogs }: WindowLayer, brand: Brand | null, error: unknown): Promise<void> {
  const isFromSystem = error instanceof Error && 'code' in error
  const detail = isFromSystem
    ? `It can’t write to its data folder, ${app.dataFolder()}. Check that the folder is yours and that the disk has room.`
    : 'It is already running, but doesn’t answer. Log out and in again to end it.'
  await app.whenReady()
  await dialogs.message({ type: 'error', message: `${brand?.name ?? app.name} can’t start`, detail })
}

/** No page is shown in such a run, so the engine may start without the sandbox that it could not have. */
async function offerDownload({ app, dialogs }: WindowLayer, detail: string, web: string): Promise<void> {
  app.addSwitch('no-sandbox')
  await app.whenReady()
  const buttons = { buttons: ['Download', 'Quit'], defaultButton: 0, cancelButton: 1 }
  const pressed = await dialogs.message({ type: 'error', message: `${app.name} can’t run here`, detail, ...buttons })
  if (pressed === 0) await whicheverWay(app.openExternal(linuxDownloadPage(web)))
}

/** `args` are the command line, and then the links that the system has sent so far. */
async function readySequence(application: Application, env: NodeJS.ProcessEnv, args: readonly string[]) {
  const { layer, brand, installed, firstScreen, opener, docking, menus, updates } = application
  const { app } = layer
  app.on('link', (link) => opener.openFromArgs([link]))
  updates.start()
  menus.start()
  if (app.packaged) void app.registerLinkScheme(linkScheme(brand))
  await finishEmptying(application)
  if (!brand) await settleAccount(application)
  docking.setDockIcons(installed.dockIcons())

  // A sign-in code alone brings up no window, since a copy that has only just started waits for none.
  opener.landCodes(args)
  if (opener.openLinks(args)) return
  const last = installed.last()
  if (!last) return greet(application, env)
  firstScreen.show()
  opener.open(last.pointer, { behindHome: true })
}

/** Finds out to whom the installed apps belong, before any of them opens. */
async function settleAccount({ installed, signIn, record, account, accountSwitch }: Application): Promise<void> {
  await recording(record, { what: 'person-not-read' }, async () => {
    const person = await signIn.person()
    if (person === null || installed.signedOut()) return
    account.set({ signedIn: true })
    await accountSwitch.settleAtStart(person)
  })
}

/** The program that something was copied in may have frozen, and no window of ours shows before it answers. */
const CLIPBOARD_PATIENCE_MS = 1000

/**
 * Begins with the first screen. On the very first start it looks for an app link on the clipboard, where a download
 * page leaves one.
 */
async function greet({ layer, installed, windows, firstScreen, opener }: Application, env: NodeJS.ProcessEnv) {
  // A clipboard that cannot be read counts as empty.
  const read = () => withinTime(layer.clock, CLIPBOARD_PATIENCE_MS, 'the clipboard', () => layer.clipboard.readText())
  const copied = async () => env.COMPANY_APP_CLIPBOARD ?? (await read().catch(() => ''))
  const pointer = installed.firstStart() ? parseAppLink(await copied()) : null
  if (windows.count() > 0) return
  if (pointer) opener.open(pointer)
  else firstScreen.show()
}
