import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { LOCAL_FOLDER } from '../project'
import { type Desktop, startDesktop, until } from '../testing/desktop'

const PICTURE_FILE = join(LOCAL_FOLDER, 'screen.png')

/** Time for a window that has just appeared to get its app. */
const SETTLE_MS = 2500

export async function startVirtualScreen(): Promise<Desktop> {
  const desktop = await startDesktop({ keyring: true, size: '1440x960' })
  // Tests have none, and people type days and amounts as in their own.
  desktop.env.LC_ALL = process.env.LC_ALL || process.env.LANG || desktop.env.LC_ALL
  const { DISPLAY, XAUTHORITY } = desktop.env
  console.log(
    `There is no display, so the application opens on a virtual one (DISPLAY=${DISPLAY} XAUTHORITY=${XAUTHORITY}).`,
  )
  return desktop
}

export async function photograph(desktop: Desktop): Promise<void> {
  await until('a window', async () => (await desktop.windows())[0])
  await pause(SETTLE_MS)
  writeFileSync(PICTURE_FILE, (await desktop.screenshot()).toPng())
  console.log(`A picture of the screen is in ${PICTURE_FILE}`)
}
