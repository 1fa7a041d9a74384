import { linkScheme } from '../brand'
import { recording } from '../errors'
import { parseAppLink } from '../pointer'
import type { Application } from './application'

/** `args` are the command line, and then the links that the system handed over before now. */
export async function readySequence(application: Application, env: NodeJS.ProcessEnv, args: readonly string[]) {
  const { layer, brand, installed, firstScreen, opener, docking, menus, updates } = application
  const { app } = layer
  app.on('link', (link) => opener.openFromArgs([link]))
  updates.start()
  menus.start()
  if (app.packaged) void app.registerLinkScheme(linkScheme(brand))
  if (!brand) await settleAccount(application)
  docking.setDockIcons(installed.dockIcons())

  // No sign-in waits in a copy that has only just started, so a code brings up no window.
  opener.landCodes(args)
  if (opener.openLinks(args)) return
  const last = installed.last()
  if (!last) return greet(application, env)
  firstScreen.show()
  opener.open(last.pointer, { behindHome: true })
}

/** Whose the installed apps are is settled before any of them opens. */
async function settleAccount({ installed, signIn, record, accountSwitch, noteSignedIn }: Application): Promise<void> {
  noteSignedIn(false)
  await recording(record, { what: 'person-not-read' }, async () => {
    const person = await signIn.person()
    if (person === null || installed.signedOut()) return
    noteSignedIn(true)
    await accountSwitch.settleAtStart(person)
  })
}

/** A download page leaves the app's link on the clipboard, for the very first start to find. */
async function greet({ layer, installed, windows, firstScreen, opener }: Application, env: NodeJS.ProcessEnv) {
  // A clipboard that cannot be read holds no link.
  const copied = async () => env.COMPANY_APP_CLIPBOARD ?? (await layer.clipboard.readText().catch(() => ''))
  const pointer = installed.firstStart() ? parseAppLink(await copied()) : null
  if (windows.count() > 0) return
  if (pointer) opener.open(pointer)
  else firstScreen.show()
}
