import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { startPlatform } from '@quendal/local-platform/start'
import { benchmark, median, ratio } from '@quendal/testing/benchmark'
import { startDesktop, until } from '@quendal/testing/desktop'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { onTestFinished } from 'vitest'
import { buildCopy } from '../../tools/build/copy'
import { appLink } from '../testing/running-copy'

const RUNS = 5
const FIVE = ['northwind-home', 'northwind-team', 'harbor-portal', 'order-desk', 'field-notes']

benchmark('Desktop host: real windows', async (row) => {
  const [platform, desktop] = await Promise.all([startPlatform(), startDesktop()])
  onTestFinished(async () => void (await Promise.all([platform.stop(), desktop.stop()])))
  const folder = temporaryFolder()
  await buildCopy({ folder, settings: platform.settings, pages: { version: 'bench', sequence: 1 } })

  async function timeUntilShown(ids: readonly string[]): Promise<number> {
    const env = { ...desktop.env, COMPANY_APP_USER_DATA: temporaryFolder() }
    const start = performance.now()
    const copy = spawn(process.execPath, [folder, ...ids.map((id) => appLink(id))], { env, stdio: 'ignore' })
    await until('the windows', async () => (await desktop.windows()).length === ids.length || undefined)
    const time = performance.now() - start
    copy.kill()
    await once(copy, 'exit')
    await until('their end', async () => (await desktop.windows()).length === 0 || undefined)
    return time
  }

  const ratios: number[] = []
  while (ratios.length < RUNS) ratios.push((await timeUntilShown(FIVE)) / (await timeUntilShown(FIVE.slice(0, 1))))
  row('from launch until five windows are shown, against one', ratio(median(ratios), 1), 'at most 2.00×')
})
